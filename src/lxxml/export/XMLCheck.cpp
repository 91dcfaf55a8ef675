/*
 * Checks a job by making its delivery files in a temporary folder and letting a DataCheck look
 * through them. Start() clears the earlier result, calls run() and then shows a fault, the list of
 * findings or a message that nothing was found. After the check, run() adds to its findings what
 * the files can't tell: faults from their making, doubts about the data, and photos and drawings
 * left out. The order matters there, as doubts are matched against the findings that exist at that
 * moment. One DataCheck is made on first need and kept, with its signals passed on as this class's
 * own.
 */
#include "XMLCheck.h"

#include "CreateUnit.h"
#include "Database.h"
#include "DeliveryDocuments.h"
#include "DiscPrompts.h"
#include "DocumentValues.h"
#include "ExportJob.h"
#include "Messages.h"
#include "PhotoDoubts.h"
#include "PicInfo3.h"
#include "ProgressWindow.h"
#include "Standards.h"
#include "mdlCreateObject.h"

#include <QDir>
#include <QHash>
#include <QTemporaryDir>

#include <algorithm>

using LXXMLC8::DataCheck;

static const QString title = "提出データチェック";
static const QString cancelled = "データチェックは中断されました。";

bool XMLCheck::CreateDataCheck() {
    // The early return also keeps the signals from being connected twice, which would deliver each
    // of them twice.
    if (m_check) return true;
    m_check = mdlCreateObject::CreateDataCheck();
    if (!m_check) return false;
    connect(m_check.get(), &DataCheck::Jump, this, &XMLCheck::Jump);
    connect(m_check.get(), &DataCheck::StartDataCheck, this, &XMLCheck::StartDataCheck);
    connect(m_check.get(), &DataCheck::ListHide, this, &XMLCheck::ListHide);
    connect(m_check.get(), &DataCheck::ListShow, this, &XMLCheck::ListShow);
    return true;
}

void XMLCheck::ResetDataCheck() {
    if (m_check) m_check->ResetDataCheck();
}

void XMLCheck::ShowCheckList(QWidget* owner) {
    if (CreateDataCheck()) m_check->ShowCheckList(owner);
}

void XMLCheck::HideCheckList() {
    if (m_check) m_check->HideCheckList();
}

void XMLCheck::Start(const QString& databaseFile, QWidget* owner) {
    if (!CreateDataCheck()) return;
    m_check->HideCheckList();
    m_check->ResetDataCheck(); // what an earlier run found says nothing about this one
    // An interrupted check comes back as a fault too, so its text is shown as a warning and no
    // list opens.
    const QString fault = run(databaseFile, owner);
    if (!fault.isEmpty()) return Messages::warn(owner, fault, title);
    if (m_check->ErrorLogsCount() > 0) return ShowCheckList(owner);
    Messages::inform(owner,
                     "提出データチェックの設定に従ってデータのチェックを完了しました。\n"
                     "チェックした項目に問題点は見つかりませんでした。",
                     title);
}

// Callers may still change the record that is returned: addDoubts() raises it to a warning and
// sets its text.
static ErrLogs::Record addNotice(const QString& text, ErrLogs& findings, int photo = 0) {
    const auto finding = findings.Add();
    finding->ErrType = ElementRule::Notice;
    finding->ErrMessage = text;
    finding->SrcID1 = int(LXXMLC8::CheckList::Photos);
    finding->SrcID2 = photo;
    return finding;
}

// What the making of the files has told: pictures that aren't there, or had to change.
static QList<PhotoDoubt> takeFaults(const ErrLogs& faults, ErrLogs& findings) {
    QList<PhotoDoubt> doubts;
    for (const ErrLogs::Record& fault : faults) {
        const QString& text = fault->ErrMessage;
        // A fault without a photo must not become a doubt, because addDoubts() takes photo 0 for
        // the record's period. Notices stay out as well, since each doubt ends as a warning.
        if (fault->ErrType == ElementRule::Notice || fault->SrcID2 == 0)
            addNotice(text, findings, fault->SrcID2);
        else // the check calls it a file, whatever is in it
            doubts.append(
                {fault->SrcID2, text, text.sliced(std::max<qsizetype>(text.indexOf("ファイル"), 0))});
    }
    return doubts;
}

// The item of the record's form at which the period of the works or the engagement begins, by the number that
// findings give it.
static int beginOfPeriod(const StandardSettings& codes) {
    constexpr int ofBuildingWorks = 15;
    const DeliveryDocuments documents = DeliveryDocuments::of(codes);
    const QByteArray column = codes.IndexD != 0 ? "GyomuBegin" : "KojiBegin";
    // Searches depth first and returns the first element of that column with an item number above
    // 0; 0 means not found. The lambda gets itself as an argument because it can't name itself in
    // its own body.
    const auto itemIn = [&](const auto& self, const DocumentElement& group) -> int {
        for (const DocumentElement& element : group.children) {
            if (column == element.source.column && element.rule.item > 0) return element.rule.item;
            if (const int item = self(self, element)) return item;
        }
        return 0;
    };
    // The index file goes first, so its number wins where both files have the column.
    for (const DocumentFile& file : {documents.index, documents.photo})
        if (const DocumentElement* root = file ? DocumentTable::root(file) : nullptr)
            if (const int item = itemIn(itemIn, *root)) return item;
    return ofBuildingWorks;
}

// One finding in place of one for each photo.
static void addToRecord(const PhotoDoubt& doubt, int item, ErrLogs& findings) {
    // Positions count from 1. Going down keeps a removal from shifting entries not yet seen: if 2
    // and 3 both match, going up would remove 2, move 3 into its place and skip it.
    for (int position = findings.Count(); position > 0; --position)
        if (findings.Item(position)->ErrMessage == doubt.finding) findings.Remove(position);
    const auto finding = findings.Add();
    finding->ErrType = ElementRule::Warning;
    finding->ErrMessage = doubt.text;
    finding->SrcID1 = int(LXXMLC8::CheckList::Index);
    finding->SrcID2 = item;
}

// A doubt takes the place of the check's own finding.
static void addDoubts(const QList<PhotoDoubt>& doubts, const StandardSettings& codes, ErrLogs& findings) {
    // Finds a finding by photo and exact text. Records of the other lists stay out, as their
    // SrcID2 isn't a photo number. Of two equal findings the later one is kept here.
    QHash<std::pair<int, QString>, ErrLogs::Record> told;
    for (const ErrLogs::Record& finding : findings)
        if (finding->SrcID1 == int(LXXMLC8::CheckList::Photos))
            told[{finding->SrcID2, finding->ErrMessage}] = finding;
    for (const PhotoDoubt& doubt : doubts) {
        if (doubt.photo == 0) {
            addToRecord(doubt, beginOfPeriod(codes), findings);
            continue;
        }
        ErrLogs::Record finding = told.value({doubt.photo, doubt.finding});
        // With no finding to replace, the doubt gets a record of its own, which the next lines
        // turn from a notice into a warning.
        if (!finding) finding = addNotice({}, findings, doubt.photo);
        finding->ErrType = ElementRule::Warning;
        finding->ErrMessage = doubt.text;
    }
}

// What the files of a medium can't show: which photos and drawings aren't in them.
static void addLeftOut(const Database& job, ErrLogs& findings) {
    for (const auto& [text, photos] : leftOutOf(job))
        addNotice(text, findings, photos);
    for (const auto& [photo, drawing] : drawingsLeftOutOf(job))
        addNotice(QString("参考図 '%1' は、提出データに含まれません。").arg(drawing), findings, photo);
}

// The check of building works looks at photos alone. These are what the record's form asks for, by its
// numbers.
static void addOpenItems(const Database& job, ErrLogs& findings) {
    // The number is the item that the finding points to. 15 is also what beginOfPeriod() falls
    // back on, so a missing beginning and a doubtful period can meet at one item.
    constexpr std::tuple<int, const char*, const char*> required[] = {{13, "KojiName", "工事名称"},
                                                                      {15, "KojiBegin", "工期開始日"},
                                                                      {16, "KojiEnd", "工期終了日"},
                                                                      {21, "CompName", "請負者名"}};
    for (const auto& [number, column, name] : required) {
        // Blanks count as empty: a CompName of spaces alone gives "請負者名を記入して下さい。" at item 21. The
        // column names stand in the SQL text itself and come from the table above.
        if (!job.text(QString("SELECT %1 FROM tManageInfo").arg(column)).trimmed().isEmpty()) continue;
        const auto finding = findings.Add();
        finding->ErrType = ElementRule::Warning;
        finding->ErrMessage = QString("%1を記入して下さい。").arg(name);
        finding->SrcID1 = int(LXXMLC8::CheckList::Index);
        finding->SrcID2 = number;
    }
}

// The list of building works, which is checked, has only the photos' names.
static void addPhotoTexts(const Database& job, int standard, const PicInfo3s& photos) {
    // The first column is the photo's number under this standard, and as text it is the key into
    // photos. Rows without a record there are skipped.
    for (Query photo(job, QString("SELECT %1, PicFileTitle, Place, ShootDate FROM tPicInfo")
                              .arg(Standards::photoNumber(standard)));
         photo.next();) {
        const auto record = photos.Item(QString::number(photo.number(0)));
        if (!record) continue;
        record->PicFileTitle = photo.text(1);
        record->Place = photo.text(2);
        record->ShootDate = DocumentValues::date(photo.text(3), TextForm::HyphenDate);
    }
}

// Returns what went wrong, or an empty text when the check ran to its end, whether or not it found
// something.
QString XMLCheck::run(const QString& databaseFile, QWidget* owner) {
    if (!CreateDataCheck()) return "データチェックをおこなえませんでした。";
    ProgressWindow window(owner, title, "データチェックは完了していません。\nデータチェックを中断しますか?",
                          "データチェック");
    // The folder is deleted with this object, so everything that reads the made files has to
    // finish before run() returns.
    const QTemporaryDir folder(QDir::tempPath() + "/dtchk-XXXXXX");
    if (!folder.isValid()) return "作業フォルダを作成できませんでした。";

    CreateUnit unit;
    unit.DatabaseFile = databaseFile;
    unit.DataCheck = true;
    unit.SaveFolder = folder.path();
    DiscPrompts nobody;
    const bool isMade = unit.Export(window, nobody);
    // Asked before isMade, so that a run the user broke off is reported as such and not as a
    // failure with reasons.
    if (window.isCancelled()) return cancelled;
    if (!isMade) {
        QStringList reasons{"データチェックをおこなえませんでした。"};
        for (const auto& finding : unit.ErrorLogs())
            reasons << finding->ErrMessage;
        return reasons.join(u'\n');
    }

    const StandardSettings& codes = unit.Standards();
    m_check->StandardTypeIndexC = codes.IndexC;
    m_check->StandardTypeIndexD = codes.IndexD;
    m_check->StandardTypePhoto = codes.Photo;
    m_check->PathPhoto = folder.filePath(unit.PathPhoto());
    // Where the standard has no index path, the check gets the photo path for both.
    m_check->PathIndex = unit.PathIndex().isEmpty() ? m_check->PathPhoto : folder.filePath(unit.PathIndex());
    m_check->Start(window);
    if (m_check->Canceled()) return cancelled;
    if (const auto findings = m_check->ErrorLogs()) {
        const Database job = Database::open(databaseFile, Database::Mode::ReadOnly);
        // takeFaults() adds its notices while the arguments are evaluated, so they are already
        // among the findings when addDoubts() collects them.
        addDoubts(takeFaults(unit.ErrorLogs(), *findings) + doubtsAbout(job), codes, *findings);
        // Added after the doubts, so that no doubt can replace one of these notices.
        addLeftOut(job, *findings);
        if (DeliveryDocuments::of(codes).isBuildingWorks) {
            addOpenItems(job, *findings);
            addPhotoTexts(job, codes.Photo, *m_check->PicInfos());
        }
    }
    return {};
}
