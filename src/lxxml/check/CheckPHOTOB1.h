// Checks a delivery of building works: its list of photos, the names in it, and whether the pictures lie
// where the list has them.
#pragma once

#include "CheckRun.h"

#include <QHash>

class CheckPHOTOB1 {
public:
    // The folder that holds the lists.
    CheckPHOTOB1(const QString& folder, CheckRun& run) : m_folder(folder), m_run(run) {}

    // False when a list is missing, or the user gave up.
    bool Check();

private:
    struct Photo {
        QString name; // below the folder, as the list has it
        int number;   // in the file's name, by which lists know it
        int line;
    };

    bool isThere(const QString& name, const QString& path, CheckList list);
    QStringList readText(const QString& path, CheckList list); // judges its encoding
    void readList(const QString& path);
    void readLine(const QString& text, int line);
    void judgeName(const QString& name, const Photo& photo);
    bool checkPictures();
    bool mayBeElsewhere() const;
    void judgeDisc(const QString& folder);
    void add(const Photo& photo, const QString& message);

    const QString m_folder;
    CheckRun& m_run;
    QString m_listName;
    QList<Photo> m_photos;
    QHash<QString, qsizetype>
        m_missing;               // not found yet: their places in the list, by names in capital letters
    QStringList m_otherEncoding; // texts of photos
    qsizetype m_first = -1, m_last = -1; // that were found
};
