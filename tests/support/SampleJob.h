// A job for tests, in a temporary folder: its database and small photos drawn by code.
//
//   SampleJob job;
//   const int folder = job.addFolder("土工");
//   const int photo = job.addPhoto(folder, "着工前");
#pragma once

#include "Database.h"

#include <QSize>
#include <QTemporaryDir>

class SampleJob {
public:
    SampleJob(); // an empty job

    QString folder() const;
    QString databaseFile() const;
    // The connection, opened again after close(). Close it before a program opens the job alone.
    const Database& database();
    void close();

    int addFolder(const QString& name, int parent = 0);
    // With its file in PHOTO/PIC. More columns may be given by name.
    int addPhoto(int folder, const QString& title = {}, const QList<std::pair<QString, QVariant>>& more = {});
    // Many photos in one go, each with a drawing, a note of every kind and a table of management values.
    void addPhotos(int folder, int count);
    int addDrawing(int photo, const QString& title = {}); // with its file in PHOTO/DRA
    // One line of tPicInfoFolderNote, tPicInfoShootNote, tPicInfoManageNote or tPicInfoNote.
    void addNote(const QString& table, int photo, const QString& text);
    void addManagementValues(int photo, const QList<QStringList>& rows); // item, design, measured
    // Four photos a page.
    int addAlbum(const QString& name, const QList<int>& photos);

    // A bit of everything: three folders, seven photos with what hangs on them, two albums, a works record.
    void fill();

    // Makes the database what an older version would have left: format 5, 6 or 7. Albums go into the older
    // storage.
    void stripToFormat(int format);
    void dropColumn(const QString& table, const QString& column);

    static void writeJpeg(const QString& path, QSize size = {64, 48}, int picture = 0);

private:
    QTemporaryDir m_place;
    Database m_database;
};
