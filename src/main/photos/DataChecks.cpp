#include "DataChecks.h"

#include "CommandHandlers.h"
#include "ErrLogs.h"
#include "JobFolders.h"
#include "LendJob.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "Standards.h"
#include "mdlCreateObject.h"
#include "mdlLXConst.h"

#include <QPointer>
#include <QWidget>

#include <algorithm>

using LXXMLC8::DataCheck;
using LXXMLX8::XMLCheck;

DataChecks::DataChecks(CommandContext& context) : QObject(&context), m_context(context) {
    for (const auto change : {&JobSession::opened, &JobSession::closed, &JobSession::standardChanged})
        connect(&context.session, change, this, &DataChecks::forget);
    connect(&context.session, &JobSession::photoNumbersChanged, this, &DataChecks::followNumbers);
}

bool DataChecks::canCheck() {
    if (!m_context.session.isOpen()) {
        Messages::warn(m_context.window, "データが開かれていません。");
        return false;
    }
    if (m_check) return true;
    m_check = mdlCreateObject::CreateXMLCheck();
    if (!m_check) return false;
    // Once the list has done with the key or click: editing the record may end with another job, or none.
    connect(m_check.get(), &XMLCheck::Jump, this, &DataChecks::jump, Qt::QueuedConnection);
    connect(m_check.get(), &XMLCheck::StartDataCheck, this, &DataChecks::RunDataCheck);
    connect(m_check.get(), &XMLCheck::ListShow, this, &DataChecks::showWhetherListed);
    connect(m_check.get(), &XMLCheck::ListHide, this, &DataChecks::showWhetherListed);
    return true;
}

// The findings of another job, or by other rules, would mislead.
void DataChecks::forget() {
    m_check.reset();
    m_photos.clear();
    m_context.photos->setFindings(nullptr);
    showWhetherListed();
}

void DataChecks::RunDataCheck() {
    if (!canCheck()) return;
    lendJob(m_context, m_check.get(), [this](XMLCheck& check, const JobSession::HandOver& job) {
        check.Start(job.file(), m_context.window);
    });
    if (!m_check) return; // the job didn't come back
    m_folderLeftOut = 0;
    markPhotos();
    showWhetherListed();
}

void DataChecks::ToggleCheckList() {
    if (canCheck()) {
        if (m_check->ListVisible()) {
            m_check->HideCheckList();
            m_context.window->activateWindow();
        } else if (m_check->DataChecked()) {
            m_check->ShowCheckList(m_context.window);
        } else if (Messages::ask(
                       m_context.window,
                       "まだデータチェックが行なわれていません。今すぐデータチェックを開始しますか?",
                       "データチェック", QMessageBox::Yes, QMessageBox::Warning)) {
            RunDataCheck();
        }
    }
    showWhetherListed();
}

void DataChecks::showWhetherListed() {
    m_context.atbMain->setPressed("TOOL_CHKLIST", m_check && m_check->ListVisible());
}

// The ids of the photos that are delivered, by their numbers. Of several with one number the first counts.
static QHash<int, int> deliveredPhotos(const ProjectDatabase& job) {
    QHash<int, int> photos;
    Query photo(job.GetConnection(),
                QString("SELECT %1, PicInfoID FROM tPicInfo "
                        "WHERE FlagsXMLExport <> 0 AND FolderID > 0 ORDER BY PicInfoID DESC")
                    .arg(Standards::photoNumber(job.GetStandardSettings().Photo)));
    while (photo.next())
        photos[photo.number(0)] = photo.number(1);
    return photos;
}

// The photo list knows photos by their ids.
void DataChecks::markPhotos() {
    const auto marks = std::make_shared<ErrLogs>();
    const auto findings = m_check->ErrorLogs();
    m_photos.clear();
    if (findings && m_context.session.isOpen()) {
        m_photos = deliveredPhotos(m_context.session.database());
        for (const auto& finding : *findings) {
            if (finding->SrcID1 != int(LXXMLC8::CheckList::Photos)) continue;
            const auto mark = marks->Add();
            *mark = *finding;
            mark->SrcID2 = m_photos.value(finding->SrcID2);
        }
    }
    m_context.photos->setFindings(marks);
}

// The list still tells the old serial numbers, which other photos may have by now.
void DataChecks::followNumbers(const QHash<int, int>& numbers) {
    for (int& photo : m_photos)
        photo = numbers.value(photo, photo);
}

void DataChecks::jump(DataCheck::List list, int item) {
    if (m_context.session.isBusy() || !m_context.session.isOpen()) return;
    const QPointer<QWidget> report = m_context.window->findChild<QWidget*>("frmDataCheckReport");
    if (list != DataCheck::PhotoList) {
        ShowManageInfo(m_context, item);
        if (report && report->isVisible()) report->activateWindow(); // for the next finding
    } else if (item < 0) {
        showLeftOut(item, report);
    } else if (const int photo = m_photos.value(item)) {
        ShowPhotos(m_context, {photo}, report);
    }
}

// They may lie in several folders: each time those of the next one are selected.
void DataChecks::showLeftOut(int which, QWidget* report) {
    const Database& job = m_context.session.database().RequireConnection();
    QHash<int, QList<int>> photos; // by their folder
    for (Query photo(job, QString("SELECT FolderID2, PicInfoID FROM tPicInfo WHERE %1 ORDER BY ViewNo")
                              .arg(which == DataCheck::ImportFolder ? "FlagsXMLExport <> 0 AND FolderID = 0"
                                                                    : "FlagsXMLExport = 0 AND FolderID > 0"));
         photo.next();)
        photos[photo.number(0)] << photo.number(1);
    QList<int> folders = JobFolders::GetFolderTreeIDs(job, mdlLXConst::WholeJob);
    std::ranges::rotate(folders, folders.begin() + folders.indexOf(m_folderLeftOut) + 1);
    const auto next = std::ranges::find_if(folders, [&](int folder) { return photos.contains(folder); });
    if (next == folders.end()) return; // it was mended
    m_folderLeftOut = *next;
    ShowPhotos(m_context, photos[*next], report);
}
