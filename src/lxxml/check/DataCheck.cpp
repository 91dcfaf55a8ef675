/*
 * Starts a check in a fresh CheckUnit and serves the findings of the latest one. Both ways to
 * start, over the files of a job or over a medium, meet in run(), which copies the settings into
 * the unit. The counts and the list window read from m_unit, so they're empty until a run has
 * begun and after a reset. The window is built on first demand and belongs to one run.
 */
#include "DataCheck.h"

#include "DeliveryDocuments.h"
#include "MediaWindows.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "StandardVersion.h"
#include "basMoveForm.h"
#include "frmCheckSettings.h"
#include "frmDataCheckReport.h"

#include <algorithm>

DataCheck::~DataCheck() {
    // The pointer is null if the list's parent window has already destroyed it.
    delete m_list;
}

void DataCheck::Start(Progress& progress) {
    run(false, nullptr, progress);
    // A complete run implies that m_unit is still the unit of this run, which tellOfOwnRules()
    // writes into.
    if (m_isComplete) tellOfOwnRules();
}

// They were chosen for one job, and hold for all: what the orderer asks for may pass here.
void DataCheck::tellOfOwnRules() {
    const DeliveryDocuments documents = DeliveryDocuments::of(
        {.IndexC = StandardTypeIndexC, .IndexD = StandardTypeIndexD, .Photo = StandardTypePhoto});
    const DocumentFile &index = documents.index, &photo = documents.photo;
    const auto isOwn = [this](CheckGroup group, int code) {
        return !CheckSettings(group, code, Rules).isStandard();
    };
    QStringList own;
    // An index without a table has no settings of its own. The photo file's settings for the
    // works' data count then, if that file tells them.
    if (DocumentTable::root(index)
            ? isOwn(CheckSettings::groupOf(index.kind, index.code), index.code)
            : documents.photoTellsWorks && isOwn(CheckGroup::WorksOfPhotos, photo.code))
        own << (index.kind == DocumentKind::Engagement ? "業務情報" : "工事情報");
    if (DocumentTable::root(photo) && isOwn(CheckGroup::Photo, photo.code)) own << "写真情報";
    if (!own.isEmpty())
        m_unit->add(ElementRule::Warning,
                    QString("%1のデータチェック設定が、適用している要領・基準(案)に準拠していません。"
                            "必須項目の記入漏れなどは、見つからないことがあります。")
                        .arg(own.join("・")),
                    CheckList::Photos, 0, {});
}

void DataCheck::StartonChkWizard(QWidget* owner, const QString& mediaDir, Progress& progress) {
    StandardVersion medium;
    medium.GetVersion(mediaDir);
    // The paths found on the medium replace the public ones, and stay for a later Start().
    PathIndex = medium.RootFile;
    PathPhoto = medium.PhotoFile;
    MediaWindows windows(owner, MediaWindows::Work::Check);
    run(true, &windows, progress);
}

void DataCheck::run(bool isMedium, MediaPrompts* prompts, Progress& progress) {
    m_isComplete = false;
    delete m_list;                                   // it shows the findings of the run before
    const auto unit = std::make_shared<CheckUnit>(); // windows work meanwhile and may reset the check
    unit->StandardTypeIndexC = StandardTypeIndexC;
    unit->StandardTypeIndexD = StandardTypeIndexD;
    unit->StandardTypePhoto = StandardTypePhoto;
    unit->PathIndex = PathIndex;
    unit->PathPhoto = PathPhoto;
    unit->Rules = Rules;
    unit->CheckWizard = isMedium;
    unit->Prompts = prompts;
    m_unit = unit;
    const bool isComplete = unit->CheckStart(progress);
    // A reset or another start during CheckStart() replaces m_unit. The local pointer keeps the
    // old unit alive, but its result must not mark the newer state as complete.
    m_isComplete = isComplete && m_unit == unit;
}

void DataCheck::ShowCheckSetting(EditType type, int standard, QWidget* owner) {
    if (type == Photos)
        frmCheckSettings::showForPhotos(standard, owner);
    else
        frmCheckSettings::showForIndex(type == WorksIndex ? standard : 0, type == WorksIndex ? 0 : standard,
                                       owner);
}

void DataCheck::ResetDataCheck() {
    m_unit.reset();
    m_isComplete = false;
}

int DataCheck::count(CheckList list) const {
    if (!m_unit) return 0;
    return int(std::ranges::count_if(*m_unit->ErrorLogs,
                                     [list](const auto& log) { return log->SrcID1 == int(list); }));
}

void DataCheck::ShowCheckList(QWidget* owner, List list) {
    if (!m_unit) {
        if (Messages::ask(owner, "まだデータチェックが行われていません。データチェックを開始しますか?",
                          "データチェック", QMessageBox::Yes, QMessageBox::Information))
            emit StartDataCheck();
        // The signal only asks for a check. This call shows no list, even if the check ends before
        // the signal returns.
        return;
    }
    if (!m_list) {
        const PointerHourglass hourglass;
        m_list = new frmDataCheckReport(ErrorLogs(), PicInfos(), m_unit->CheckWizard);
        connect(m_list, &frmDataCheckReport::Jump, this, &DataCheck::Jump);
        connect(m_list, &frmDataCheckReport::ListHide, this, &DataCheck::ListHide);
    }
    // Without its flags setParent() would turn the window into a widget inside the owner.
    if (m_list->parentWidget() != owner) m_list->setParent(owner, m_list->windowFlags());
    // The photo list wins as soon as it has one finding; otherwise the index list opens, even an
    // empty one.
    if (list == FullestList) list = m_list->PicErrorsCount() > 0 ? PhotoList : IndexList;
    m_list->SetListType(list);
    basMoveForm::BringForward(m_list);
    emit ListShow();
}

void DataCheck::HideCheckList() {
    if (m_list) m_list->hide();
}

bool DataCheck::ListVisible() const {
    return m_list && m_list->isVisible();
}
