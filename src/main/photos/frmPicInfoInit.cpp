/*
 * Shows one row per item of the photo record, each with a check box that turns on its editors, and
 * writes the ticked items into many records at once. The constructor builds the rows through the
 * make functions and addItem; from then on updateFields derives which fields and whether OK are
 * enabled. accept converts the texts, asks with the counts from noticeOfCounts and hands the
 * result of changes() to run. The id of a scope button is the index into m_photos, the dialog's
 * own copy of the photo numbers, which a session signal keeps current while the dialog is open.
 */
#include "frmPicInfoInit.h"

#include "DateField.h"
#include "Failure.h"
#include "Icons.h"
#include "JobProgressWindow.h"
#include "JobSession.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "PhotoInput.h"
#include "TextBox.h"
#include "WordPicker.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlStringConvMsg.h"

#include <QApplication>
#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QLocale>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

#include <algorithm>

using namespace BatchChange;

namespace {

struct PrintChoice {
    const char* text;
    Printing printing;
};
constexpr int firstLimited = 2; // only for these choices it matters whether a photo is printed now
// The position in this table is the index in cboPrint, the number shown before the text and the
// way back in changes(), so a row put in the middle renumbers those after it. The first flag is
// for the album, the second for the thumbnails: row 2, album only, is {true, false}.
constexpr PrintChoice printChoices[] = {
    {"印刷する", {true, true}},
    {"印刷しない", {false, false}},
    {"アルバムのみ印刷する", {true, false}},
    {"サムネイルのみ印刷する", {false, true}},
    {"代表写真のみすべて印刷する", {true, true, Printing::Representative}},
    {"代表写真のみアルバム印刷する", {true, false, Printing::Representative}},
    {"代表写真のみサムネイル印刷する", {false, true, Printing::Representative}},
    {"提出頻度写真のみすべて印刷する", {true, true, Printing::ForSubmission}},
    {"提出頻度写真のみアルバム印刷する", {true, false, Printing::ForSubmission}},
    {"提出頻度写真のみサムネイル印刷する", {false, true, Printing::ForSubmission}},
};

constexpr int lineGap = 3; // with large letters, too, the dialog has to fit a laptop's screen

// The id is what checkedId() gives back later, so callers pass an enumerator or an index and cast
// it back. The group doesn't own the button; its parent comes from the layout it is put in.
QRadioButton* addChoice(QButtonGroup* group, int id, const QString& caption) {
    auto* button = new QRadioButton(caption);
    group->addButton(button, id);
    return button;
}

// The widgets get their parent only when the row is set on a widget. The stretch at the end keeps
// them together on the left.
QLayout* inRow(std::initializer_list<QWidget*> widgets) {
    auto* row = new QHBoxLayout;
    for (QWidget* widget : widgets)
        row->addWidget(widget);
    row->addStretch();
    return row;
}

} // namespace

frmPicInfoInit::frmPicInfoInit(JobSession& session, const Photos& photos, Scope scope, QWidget* owner)
    : QDialog(owner),
      m_session(session),
      m_photos(photos),
      optScope(new QButtonGroup(this)),
      m_items(new QGridLayout),
      optDate(new QButtonGroup(this)),
      optKanri(new QButtonGroup(this)),
      optExport(new QButtonGroup(this)),
      cboFlags(new QComboBox),
      cboPresentFlags(new QComboBox),
      cmdOK(new QPushButton("OK")) {
    setWindowTitle("写真情報の一括変更");
    auto* imgIcon = new QLabel;
    imgIcon->setPixmap(Icons::get("photo-batch").pixmap(32));
    auto* head =
        inRow({imgIcon, new QLabel("写真情報の設定を一括変更します。\n変更したい範囲及び項目にチェックを"
                                   "付け、内容を記入または選択して下さい。")});
    auto* fraScope = new QGroupBox("変更する範囲");
    fraScope->setLayout(makeScopes(scope));
    auto* fraItems = new QGroupBox("変更する項目");
    // Set before any row is added, so that what addItem puts into the grid belongs to the group
    // box at once.
    fraItems->setLayout(m_items);
    m_items->setColumnStretch(1, 1);
    m_items->setVerticalSpacing(lineGap);

    chkTitle =
        addItem("chkTitle", "写真タイトル(&T)", makeText(txtTitle, "txtTitle", PhotoItem::PicFileTitle));
    chkPlace = addItem("chkPlace", "撮影箇所(&L)", makeText(txtPlace, "txtPlace", PhotoItem::Place));
    chkDate = addItem("chkDate", "撮影年月日(&D)", makeDate());
    chkKanri = addItem("chkKanri", "施工管理値(&K)", makeValues());
    // The order counts: changes() takes index 1 as yes and anything else as no. The same holds for
    // cboPresentFlags.
    cboFlags->addItems({"0 - 代表写真ではない", "1 - 代表写真とする"});
    chkFlags = addItem("chkFlags", "代表写真(&F)", inRow({cboFlags}));
    cboPresentFlags->addItems({"0 - 提出頻度写真ではない", "1 - 提出頻度写真とする"});
    chkPresentFlags = addItem("chkPresentFlags", "提出頻度写真(&R)", inRow({cboPresentFlags}));
    chkPrint = addItem("chkPrint", "印刷設定(&P)", makePrinting());
    chkExport = addItem("chkExport", "提出設定(&E)",
                        inRow({addChoice(optExport, int(Delivery::Yes), "提出する"),
                               addChoice(optExport, int(Delivery::No), "提出しない"),
                               addChoice(optExport, int(Delivery::Representative), "代表写真のみ"),
                               addChoice(optExport, int(Delivery::ForSubmission), "提出頻度のみ")}));
    // One button is checked from the start, so checkedId() can't be -1 when changes() casts it to
    // Delivery.
    optExport->button(int(Delivery::Yes))->setChecked(true);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton(cmdOK, QDialogButtonBox::AcceptRole);
    // Otherwise Cancel would become the default button as soon as it has the focus, and Enter
    // would no longer mean OK.
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmPicInfoInit::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(head);
    layout->addWidget(fraScope);
    layout->addWidget(fraItems);
    layout->addWidget(buttons);

    // Connected only now, as updateFields reads fields from several make functions. The setChecked
    // calls in there would otherwise run it while some of these pointers aren't set yet.
    for (QButtonGroup* group : {optScope, optDate, optKanri})
        connect(group, &QButtonGroup::idToggled, this, &frmPicInfoInit::updateFields);
    connect(cboPrint, &QComboBox::currentIndexChanged, this, &frmPicInfoInit::updateFields);
    // The hash leads from old to new numbers; a photo missing in it keeps its own. With 5 to 7 and
    // 8 to 0, the list 4, 5, 8 becomes 4, 7. Without this, accept would change the wrong records
    // after a renumbering.
    connect(&session, &JobSession::photoNumbersChanged, this, [this](const QHash<int, int>& numbers) {
        for (QList<int>& list : m_photos) {
            for (int& photo : list)
                photo = numbers.value(photo, photo);
            list.removeAll(0); // deleted by another program
        }
    });
    // The signal comes for every widget of the program, so the one that lost the focus is looked
    // up among the texts of this dialog. A null pointer, when nothing had the focus, matches none.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget* left) {
        for (const auto& [box, item] : std::as_const(m_texts))
            if (box == left) conform(box);
    });
    // Brings the fields in line with the defaults. No item is ticked yet, so OK starts disabled.
    updateFields();
    basMoveForm::CenterForm(this);
}

// The child widgets are destroyed after the members of this class. A text that still has the focus
// then sets off focusChanged, and the handler would go through m_texts when it no longer exists;
// the connection has to end here, before that.
frmPicInfoInit::~frmPicInfoInit() {
    qApp->disconnect(this); // a text loses the keyboard once more
}

// --- parts -----------------------------------------------------------------------------------------------

QLayout* frmPicInfoInit::makeScopes(Scope scope) {
    auto* row = new QHBoxLayout;
    static constexpr const char* captions[] = {"選択した写真のみ(&S)", "現在のフォルダ内のすべての写真(&A)",
                                               "現在のフォルダ以下のすべての写真(&W)"};
    // The index serves as button id, as place in m_photos and as Scope, so the captions must stand
    // in the order of that enum.
    for (int i = 0; i < int(m_photos.size()); ++i) {
        QRadioButton* button = addChoice(optScope, i, captions[i]);
        button->setEnabled(!m_photos[i].isEmpty());
        row->addWidget(button);
    }
    row->addStretch();
    // Falls back to the first scope that has photos when the wanted one is empty. With 0, 12 and
    // 40 photos and Selected wanted, offered points to index 1, and the folder is checked. When
    // all are empty, first becomes 3, no button is checked and OK stays disabled.
    const auto offered = std::ranges::find_if(m_photos, [](const auto& photos) { return !photos.isEmpty(); });
    const int first = m_photos[scope].isEmpty() ? int(offered - m_photos.begin()) : int(scope);
    if (first < int(m_photos.size())) optScope->button(first)->setChecked(true);
    return row;
}

// The check box turns on what stands beside it.
QCheckBox* frmPicInfoInit::addItem(const char* name, const QString& caption, QLayout* editors) {
    auto* check = new QCheckBox(caption);
    check->setObjectName(name);
    auto* area = new QWidget;
    area->setLayout(editors);
    editors->setContentsMargins({});
    // Matches the check box, which starts unticked; toggled comes only with a change and wouldn't
    // set this first state.
    area->setEnabled(false);
    connect(check, &QCheckBox::toggled, area, &QWidget::setEnabled);
    connect(check, &QCheckBox::toggled, this, &frmPicInfoInit::updateFields);
    // Uses clicked rather than toggled, so that only the user's own action moves the focus. By
    // then toggled has already enabled the area and run updateFields. The text of the values item
    // may still be off, namely unless new text is chosen, and is then passed over.
    connect(check, &QCheckBox::clicked, area, [area](bool isOn) {
        auto* text = area->findChild<TextBox*>();
        if (isOn && text && text->isEnabled()) text->setFocus(Qt::ShortcutFocusReason);
    });
    const int row = m_items->rowCount();
    m_items->addWidget(check, row, 0, Qt::AlignTop);
    m_items->addWidget(area, row, 1);
    // updateFields looks through this list to see whether there is anything to change.
    m_checks << check;
    return check;
}

// Creates the text box in the member passed by reference and enters it in m_texts together with
// its item. conform relies on that entry, and accept and the focus handler go through the same
// list. The button for picking words is added only for items that have some.
QLayout* frmPicInfoInit::makeText(TextBox*& box, const char* name, PhotoItem item) {
    box = new TextBox(TextBox::Plain);
    box->setObjectName(name);
    box->setFixedHeight(24);
    box->setSelectsNewText(true);
    m_texts << std::pair(box, item);
    // box is a reference to a member, but its capture copies the pointer, so the handler doesn't
    // depend on the reference after this function has returned.
    connect(box, &TextBox::committed, this, [this, box] { conform(box); });
    auto* row = new QHBoxLayout;
    row->addWidget(box, 1);
    if (!PhotoItems::info(item).hasWords()) return row;

    auto* pick = new QPushButton("選択...");
    pick->setAutoDefault(false);
    // A picked word passes through the same conversion as typed text. Without a pick, the text and
    // the focus stay as they are.
    connect(pick, &QPushButton::clicked, this, [this, box, item] {
        const auto word = WordPicker::pick(m_session.database(), item, box->text(), this);
        if (!word) return;
        WordPicker::insert(*box, item, *word);
        conform(box);
        box->setFocus();
        box->moveCursor(QTextCursor::End); // more may follow the word
    });
    row->addWidget(pick);
    return row;
}

QLayout* frmPicInfoInit::makeDate() {
    dtpDate = new DateField("yyyy-MM-dd", true);
    // Only a starting value: the field is off until the choice for a given date is checked, since
    // the default below is the date of the file.
    dtpDate->setDate(QDate::currentDate());
    chkDateFlag = new QCheckBox("撮影年月日が未記入の写真情報のみ変更する");
    chkDateFlag->setChecked(true);
    auto* rows = new QVBoxLayout;
    rows->setSpacing(lineGap);
    rows->addLayout(inRow({addChoice(optDate, ShootDate::File, "ファイルの日付に合わせる"),
                           addChoice(optDate, ShootDate::Camera, "EXIF 情報に合わせる"),
                           addChoice(optDate, ShootDate::Nothing, "記入しない")}));
    rows->addLayout(inRow({addChoice(optDate, ShootDate::User, "指定した日付にする"), dtpDate,
                           new QLabel("(未記入の場合はチェックを付ける)")}));
    rows->addWidget(chkDateFlag);
    optDate->button(ShootDate::File)->setChecked(true);
    return rows;
}

QLayout* frmPicInfoInit::makeValues() {
    // Has no caption here, because that depends on the direction of the conversion; updateFields
    // writes it.
    chkKanriFlag = new QCheckBox;
    chkKanriFlag->setChecked(true);
    auto* rows = new QVBoxLayout;
    rows->setSpacing(lineGap);
    rows->addWidget(
        addChoice(optKanri, Values::TableToText, "施工管理値（表）⇒施工管理値（文字）に変換する"));
    rows->addWidget(
        addChoice(optKanri, Values::TextToTable, "施工管理値（文字）⇒施工管理値（表）に変換する"));
    rows->addWidget(addChoice(optKanri, Values::NewText, "施工管理値（文字）を以下の内容に変更する"));
    rows->addLayout(makeText(txtKanri, "txtKanri", PhotoItem::KanriText));
    // Replaces the height of 24 that makeText has set, so it must come after that call.
    txtKanri->setFixedHeight(40);
    rows->addWidget(chkKanriFlag);
    optKanri->button(Values::TableToText)->setChecked(true);
    return rows;
}

QLayout* frmPicInfoInit::makePrinting() {
    cboPrint = new QComboBox;
    cboPrint->setMaxVisibleItems(int(std::size(printChoices)));
    // count() is read before the entry is added and so equals its index: the first one begins with
    // "0 - ".
    for (const PrintChoice& choice : printChoices)
        cboPrint->addItem(QString("%1 - %2").arg(cboPrint->count()).arg(choice.text));
    chkPrintFlag = new QCheckBox("印刷する写真情報のみ変更する(&R)");
    chkPrintFlag->setChecked(true);
    return inRow({cboPrint, chkPrintFlag});
}

// Works out every state anew from the buttons, whichever signal called it, so it may be called at
// any time once all fields exist.
void frmPicInfoInit::updateFields() {
    dtpDate->setEnabled(optDate->checkedId() == ShootDate::User);
    chkDateFlag->setEnabled(optDate->checkedId() != ShootDate::Nothing);
    txtKanri->setEnabled(optKanri->checkedId() == Values::NewText);
    // Names the side that is written to: the table when text is turned into a table, the text for
    // both other choices.
    chkKanriFlag->setText(QString("施工管理値（%1）が未記入の写真情報のみ変更する")
                              .arg(optKanri->checkedId() == Values::TextToTable ? "表" : "文字"));
    // Off for indexes 0 and 1, print and don't print; on from index 2, album only.
    chkPrintFlag->setEnabled(cboPrint->currentIndex() >= firstLimited);
    // checkedId() is -1 while no scope is checked. accept uses it as an index without another
    // test, so OK must stay off until then.
    cmdOK->setEnabled(optScope->checkedId() >= 0 && std::ranges::any_of(m_checks, &QCheckBox::isChecked));
}

// --- the change ------------------------------------------------------------------------------------------

void frmPicInfoInit::conform(TextBox* box) {
    // The result is used without a test for the end, so this may be called only for boxes that
    // makeText has entered.
    const auto found = std::ranges::find(m_texts, box, &std::pair<TextBox*, PhotoItem>::first);
    const ConvertedText converted = PhotoInput::convert(m_session.database(), found->second, box->text());
    // Text that already conforms isn't written back; the user is told of the changes in either
    // case through the same call.
    if (converted.text != box->text()) box->correct(converted.text);
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
}

// Reads the fields as they stand, so accept converts the texts first. Only ticked items are filled
// in; noticeOfCounts takes an unset date or unset values as not wanted.
Changes frmPicInfoInit::changes() const {
    Changes changes;
    if (chkTitle->isChecked()) changes.title = txtTitle->text();
    if (chkPlace->isChecked()) changes.place = txtPlace->text();
    if (chkDate->isChecked())
        changes.date =
            ShootDate{ShootDate::From(optDate->checkedId()), dtpDate->date(), chkDateFlag->isChecked()};
    if (chkKanri->isChecked())
        changes.values =
            Values{Values::How(optKanri->checkedId()), txtKanri->text(), chkKanriFlag->isChecked()};
    if (chkFlags->isChecked()) changes.isRepresentative = cboFlags->currentIndex() == 1;
    if (chkPresentFlags->isChecked()) changes.isForSubmission = cboPresentFlags->currentIndex() == 1;
    if (chkPrint->isChecked()) {
        changes.printing = printChoices[cboPrint->currentIndex()].printing;
        // A disabled box counts as unticked although it keeps its tick: with index 0 the result is
        // false, whatever the box shows.
        changes.printing->onlyPrinted = chkPrintFlag->isEnabled() && chkPrintFlag->isChecked();
    }
    if (chkExport->isChecked()) changes.delivery = Delivery(optExport->checkedId());
    return changes;
}

// Dates and values go to fewer photos than were chosen, and values may cover others.
QString frmPicInfoInit::noticeOfCounts(const QList<int>& photos) const {
    const ProjectDatabase& job = m_session.database();
    const Changes wanted = changes();
    QString notice;
    // Each line begins with its line break, so the notice can follow the number of photos
    // directly, and an empty one leaves no blank line.
    const auto add = [&](const QString& which, int count) {
        notice += QString("\n%1写真 : %2 枚").arg(which, QLocale().toString(count));
    };
    if (wanted.date)
        add("撮影年月日を変更する", attemptOr(0, [&] { return countDates(job, photos, *wanted.date); }));
    if (!wanted.values) return notice;
    const ValueCounts counts =
        attemptOr(ValueCounts(), [&] { return countValues(job, photos, *wanted.values); });
    add("施工管理値を変更する", counts.changed);
    // This number is a part of the one above it, not an addition, and is left out when it is zero.
    if (counts.lost > 0) add("そのうち、現在の施工管理値が失われるか、提出されなくなる", counts.lost);
    return notice;
}

void frmPicInfoInit::accept() {
    // A date that can't be finished stops here, with the dialog still open and nothing asked.
    if (!DateField::finishAll(*this)) return;
    // Enter sets off OK while a text still has the focus, so the focus handler hasn't converted it
    // yet. It has to happen before changes() reads the texts, both for the counts and for the
    // writing.
    for (const auto& [box, item] : std::as_const(m_texts))
        conform(box);
    // A reference, not a copy: numbers changed by the session while the question is open show in
    // it, too.
    const QList<int>& photos = m_photos[optScope->checkedId()];
    if (!Messages::ask(this,
                       "設定した内容で、写真情報を一括変更してもよろしいですか？\n\n対象の写真 : " +
                           QLocale().toString(photos.size()) + " 枚" + noticeOfCounts(photos),
                       windowTitle(), QMessageBox::No))
        return;
    // Made before the records change, and kept until after photosRevised has been sent.
    const OwnCaptions captions(m_session.database(), photos);
    // Together with hasFailed this tells three outcomes apart: all done, failed, and stopped by
    // the user, where both are false.
    bool isWhole = false;
    const bool hasFailed = !basErrTrap::reported([&] {
        // Ends with this block, after the progress window, so the session is no longer busy when
        // the warning appears or photosRevised is sent.
        const JobSession::Busy busy(m_session);
        JobProgressWindow progress(m_session.database(), this, windowTitle(),
                                   "写真情報の変更を中止しますか？");
        isWhole = run(m_session.database(), m_photos[optScope->checkedId()], changes(), progress);
    });
    if (hasFailed)
        Messages::warn(this, "更新中にエラーが発生したため写真情報は変更されませんでした。", windowTitle());
    if (isWhole) emit m_session.photosRevised(m_photos[optScope->checkedId()]);
    if (isWhole || hasFailed) QDialog::accept(); // else the user gave up, and may choose otherwise
}
