/*
 * Opens a job read-only, writes one document from it through DocumentWalk and gathers what went
 * wrong as messages. CreateXMLDoc() has to succeed first; SaveXMLDoc() then works on the open job
 * for each medium. Failures end here as log entries and a false result.
 */
#include "DocumentWriter.h"

#include "Failure.h"
#include "Standards.h"

#include <QFileInfo>
#include <QSaveFile>

#include <cerrno>

bool DocumentWriter::CreateXMLDoc() {
    // An earlier job is let go first, so after a false result nothing is open and SaveXMLDoc()
    // refuses.
    m_job.close();
    if (!DocumentTable::root(m_kind, StandardType) || !QFileInfo::exists(DatabaseFile)) return false;
    try {
        m_job = Database::open(DatabaseFile, Database::Mode::ReadOnly);
        const bool isSupplement =
            m_kind == DocumentKind::WorksSupplement || m_kind == DocumentKind::EngagementSupplement;
        // The other kinds may be written without the job's record; the supplements may not.
        if (!isSupplement || m_job.number("SELECT EXISTS (SELECT 1 FROM tManageInfo)")) return true;
        log(m_kind == DocumentKind::WorksSupplement ? "工事情報が入力されていません。"
                                                    : "業務情報が入力されていません。");
    } catch (const Failure& failure) {
        log(failure.description());
    }
    m_job.close();
    return false;
}

bool DocumentWriter::SaveXMLDoc(const QString& fileName, Progress& progress) {
    if (!m_job.isOpen()) return false;
    // Writes beside the target and replaces it on commit(); each return before that leaves an
    // existing file as it was.
    QSaveFile target(fileName);
    try {
        if (!target.open(QIODevice::WriteOnly)) throw Failure(Failure::AccessDenied, target.errorString());
        if (!write(target, progress)) return false;
        // What is still in memory may find the disk full: commit() alone wouldn't notice.
        if (!target.flush() || !target.commit())
            throw Failure::fromErrno(target.error() == QFileDevice::ResourceError ? ENOSPC : EIO, {});
        return true;
    } catch (const Failure& failure) {
        log(QString("'%1' を作成できませんでした。%2").arg(file().name, failure.description()));
        return false;
    }
}

DocumentContents DocumentWriter::contents() const {
    DocumentContents contents;
    const Standards::Index* standard =
        m_kind == DocumentKind::Works ? Standards::works(StandardType) : Standards::services(StandardType);
    if (standard) contents.standardName = QString::fromUtf16(standard->name);
    contents.mediaNumber = MediaNo;
    contents.mediaCount = NeedMediaCount;
    return contents;
}

bool DocumentWriter::write(QIODevice& target, Progress& progress) {
    // Needs a name of its own: the walk keeps a reference to it.
    const DocumentContents parts = contents();
    const DocumentFile names = file();
    DocumentWalk walk(m_job, parts, target);
    walk.oddDate = [this](const QString& item, const QString& text) {
        log(QString("%1の '%2' は日付ではありません。").arg(item, text));
    };
    // CreateXMLDoc() has checked that this root exists, so StandardType must not change in
    // between.
    return walk.write(*DocumentTable::root(m_kind, StandardType),
                      {names.version, names.dtd, ExportStyleSheet ? names.styleSheet : QString()}, progress);
}

// A document is written once for each medium; what is odd about it is told once.
void DocumentWriter::log(const QString& message, int serialNumber) {
    // Compared by text alone: the same message with another serial number isn't added.
    if (m_logged.contains(message)) return;
    m_logged.insert(message);
    const auto finding = m_errors.Add();
    finding->ErrMessage = message;
    finding->SrcID2 = serialNumber;
}
