// Writes a document by its table: the elements that the standard has, with the texts that the job holds.
#pragma once

#include "Database.h"
#include "DocumentTable.h"
#include "Progress.h"

#include <array>
#include <functional>
#include <map>

class QIODevice;

struct DocumentHead {
    QString version;
    QString dtd;
    QString styleSheet; // empty: no line for it
};

// What a document holds besides the job's own texts.
struct DocumentContents {
    QString standardName;
    int mediaNumber = 1;
    int mediaCount = 1;
    // The photos in their order, and the medium of each; without numbers all lie on mediaNumber.
    QList<int> photos;
    QList<int> photoMedia;
    bool hasIndex = true; // a photo file without one beside it tells of the works itself
    QString mediaInfo;    // a note about the media
    QString jobFolder;    // given for a check: names of files carry their full path as a comment
};

class DocumentWalk {
public:
    DocumentWalk(const Database& job, const DocumentContents& contents, QIODevice& target);

    // Throws Failure. False when the user gave up, which is asked before each photo.
    bool write(const DocumentElement& root, const DocumentHead& head, Progress& progress);

    // Dates that are none, for the log: what they are of, and their text.
    std::function<void(const QString&, const QString&)> oddDate;

private:
    struct Record {
        const Query* row = nullptr; // null: the job has no such record
        int id = 0;                 // by which other tables know it
        int photo = 0;              // its number among the photos, from 1
        int drawing = 0;            // and among the drawings of its photo; 0: it is none
    };

    // True when an element with a text was written.
    bool element(const DocumentElement& element, const Record& record, int depth);
    bool group(const DocumentElement& element, const Record& record, int depth);
    bool records(const DocumentElement& element, const Record& record, int depth);
    bool pairs(const DocumentElement& element, int depth);
    std::array<QStringList, 2> addresses() const;
    bool sewageReserve(const DocumentElement& element, const Record& record, int depth);
    bool photos(const DocumentElement& element, Progress& progress);

    QString text(const DocumentElement& element, const Record& record);
    QString converted(const DocumentElement& element, const QString& text) const;
    QString joined(const DocumentElement& element, const Record& record);

    void line(int depth, const DocumentElement& element, const QString& text, const QString& comment = {});
    void open(int depth, const DocumentElement& element);
    void close(int depth, const DocumentElement& element);
    void flush(bool all);

    // The records of the element's table, those that hang on the given one.
    Query& query(const DocumentElement& element, const Record& record);

    const Database m_job;
    const DocumentContents& m_contents;
    QIODevice& m_target;
    QByteArray m_lines;
    QString m_photoFile;                               // of the photo being written
    std::map<const DocumentElement*, Query> m_queries; // prepared once
};
