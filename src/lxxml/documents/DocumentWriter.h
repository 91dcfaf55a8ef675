// One file of a delivery medium, made from a job. The export engine names the writer by the document; all of
// them are this class.
#pragma once

#include "DocumentTable.h"
#include "DocumentWalk.h"
#include "ErrLogs.h"

#include <QSet>

class DocumentWriter {
public:
    QString DatabaseFile;
    int StandardType = 0; // the code by which the document is chosen
    bool ExportStyleSheet = false;
    bool DataCheck = false; // the file is made for a check only: it tells where the job's files lie
    int MediaNo = 1;
    int NeedMediaCount = 1;

    explicit DocumentWriter(DocumentKind kind) : m_kind(kind) {}
    virtual ~DocumentWriter() = default;
    DocumentWriter(const DocumentWriter&) = delete;
    DocumentWriter& operator=(const DocumentWriter&) = delete;

    // Opens the job; false when there is nothing to write from.
    virtual bool CreateXMLDoc();
    // The file has its name only when it is complete. Any number of times, for the media one by one.
    // False also when the user gave up.
    bool SaveXMLDoc(const QString& fileName, Progress& progress);

    const ErrLogs& ErrorLogs() const { return m_errors; }

protected:
    virtual DocumentFile file() const { return DocumentTable::file(m_kind, StandardType); }
    virtual DocumentContents contents() const;
    bool write(QIODevice& target, Progress& progress);
    void log(const QString& message, int serialNumber = 0); // of the photo that it is about

    const DocumentKind m_kind;
    Database m_job;

private:
    ErrLogs m_errors;
    QSet<QString> m_logged;
};

struct CreateINDEX_C03 : DocumentWriter {
    CreateINDEX_C03() : DocumentWriter(DocumentKind::Works) {}
};

struct CreateINDEX_D03 : DocumentWriter {
    CreateINDEX_D03() : DocumentWriter(DocumentKind::Engagement) {}
};

// The supplements need the job's record.
struct CreateINDEX_CJ01 : DocumentWriter {
    CreateINDEX_CJ01() : DocumentWriter(DocumentKind::WorksSupplement) {}
};

struct CreateINDEX_DJ01 : DocumentWriter {
    CreateINDEX_DJ01() : DocumentWriter(DocumentKind::EngagementSupplement) {}
};
