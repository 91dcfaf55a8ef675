/*
 * Builds a dialog that shows the stored record of a medium in the pages otherwise used for typing.
 * The constructor lets RecordForms choose a form and standard, reads the record, rewrites dates
 * and kinds for reading, fills the pages and then locks them. The order matters: texts are changed
 * in the record before the boxes take them, and the boxes lose their limits before they are
 * filled. A failure to read is held back until the window is laid out.
 */
#include "RecordWindow.h"

#include "Dates.h"
#include "JobRecord.h"
#include "OpenMedium.h"
#include "RecordForms.h"
#include "RecordPages.h"
#include "RequiredMark.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QVBoxLayout>

#include <algorithm>

namespace {

// The stored number counts from 1 into the list: "3" becomes "3.測量", or "3.設計業務" for agriculture.
// toInt() gives 0 for what is no number, so such texts, and numbers beyond the list, come back as
// they are.
QString kindOfEngagement(const QString& number, bool isAgriculture) {
    static const QStringList usual{"調査設計", "地質調査", "測量", "その他"};
    static const QStringList agriculture{"測量業務", "調査業務", "設計業務",  "施工計画",
                                         "施工管理", "積算",     "記録･広報", "その他"};
    const QStringList& kinds = isAgriculture ? agriculture : usual;
    const int kind = number.toInt();
    return kind >= 1 && kind <= kinds.size() ? QString("%1.%2").arg(kind).arg(kinds[kind - 1]) : number;
}

// Texts as people read them. Dates of another form stay as they are written.
void makeReadable(JobRecord& record, const RecordForms::Choice& choice) {
    for (const char* column : {"KojiBegin", "KojiEnd", "GyomuBegin", "GyomuEnd"})
        if (QString& date = record.columns[column]; Dates::ofStored(date).isValid())
            date = Dates::hyphenated(date);
    // The standard alone doesn't tell, because choice.standard comes from IndexC for works and
    // from IndexD for an engagement. So the form must be that of engagement() before the number is
    // looked up among the agriculture codes.
    const bool isAgriculture =
        choice.form == &RecordForms::engagement() && includes(EngagementCodes::agriculture, choice.standard);
    record.columns["GyomuNaiyo"] = kindOfEngagement(record.columns["GyomuNaiyo"], isAgriculture);
}

// Degrees, minutes and seconds stand in one text. What has another form can't be divided.
void showOddCoordinates(const RecordPages& pages, const JobRecord& record) {
    // An empty text, up to seven digits with or without a minus, and eight nines pass as usual:
    // "1384115" does, "138.41" doesn't.
    static const QRegularExpression usual("^(-?\\d{0,7}|9{8})$");
    for (const QString column : {"PlaceDE", "PlaceDW", "PlaceDN", "PlaceDS"}) {
        const QString text = record.columns.value(column);
        auto* degrees = pages.findChild<QLineEdit*>("txt" + column + "Do");
        // A form without this place has no such box and is passed over. Where the box exists,
        // those for Fun and Byou are taken to exist as well.
        if (!degrees || usual.match(text).hasMatch()) continue;
        degrees->setText(text);
        degrees->setFixedWidth(
            std::max(degrees->minimumWidth(), degrees->fontMetrics().horizontalAdvance(text) + 16));
        for (const char* part : {"Fun", "Byou"})
            pages.findChild<QLineEdit*>("txt" + column + part)->clear();
    }
}

// Whatever stands on the medium has room, also where no editor would take it.
void showAsWritten(RecordPages& pages, const JobRecord& record) {
    // setText() cuts a text to the box's maximum length, so the limit has to go before show()
    // fills the boxes. Odd coordinates come last, since they overwrite what show() put there.
    pages.lock(false);
    for (QLineEdit* box : pages.findChildren<QLineEdit*>(QString(), Qt::FindChildrenRecursively)) {
        box->setValidator(nullptr);
        box->setMaxLength(32767);
    }
    pages.show(record);
    showOddCoordinates(pages, record);
}

// Base is the background of a text box. With the button colour it looks disabled, though it stays
// enabled for selecting.
void showAsLocked(QWidget* field) {
    QPalette grey = field->palette();
    grey.setColor(QPalette::Base, grey.color(QPalette::Button));
    field->setPalette(grey);
}

// What can't be changed can still be selected and copied; what only changes isn't there.
void lock(RecordPages& pages) {
    pages.lock(false);
    for (QLineEdit* box : pages.findChildren<QLineEdit*>(QString(), Qt::FindChildrenRecursively)) {
        // The line edit inside an editable combo box is left to its list, which gets its colours
        // further down.
        if (box->isEnabled() || box->parentWidget()->inherits("QComboBox")) continue;
        box->setReadOnly(true);
        box->setEnabled(true);
        showAsLocked(box);
        box->setToolTip({});
        // A long text would otherwise show its end.
        box->setCursorPosition(0);
    }
    for (QPlainTextEdit* lines : pages.findChildren<QPlainTextEdit*>()) {
        lines->setReadOnly(true);
        lines->setEnabled(true);
        showAsLocked(lines);
        lines->setToolTip({});
    }
    // A combo box has no read-only state, so the lists aren't enabled; their disabled group only
    // borrows the active text colours.
    for (QComboBox* list : pages.findChildren<QComboBox*>()) { // grey texts are hard to read
        QPalette legible = list->palette();
        for (const QPalette::ColorRole role : {QPalette::Text, QPalette::ButtonText})
            legible.setColor(QPalette::Disabled, role, legible.color(QPalette::Active, role));
        list->setPalette(legible);
    }
    // Only buttons within the pages are hidden; the OK button belongs to the dialog and is made
    // later.
    for (QPushButton* button : pages.findChildren<QPushButton*>())
        button->hide();
    for (QLabel* label : pages.findChildren<QLabel*>())
        if (label->text().endsWith(u"を入力します")) label->hide();
    if (auto* noRoutes = pages.findChild<QLabel*>("lblSuikeiInfo"))
        noRoutes->setText("水系-路線情報はありません");
}

} // namespace

RecordWindow::RecordWindow(const OpenMedium& medium, QWidget* owner) : QDialog(owner) {
    const RecordForms::Choice choice = RecordForms::of(medium.codes());
    setObjectName("frmKojiInfo");
    setWindowTitle(choice.form->caption.toString());
    auto* pages = new RecordPages(*choice.form, choice.standard, *this);
    std::exception_ptr failure;
    JobRecord record = JobRecord::read(medium.database(), failure, JobRecord::Numbers::AsWritten);
    makeReadable(record, choice);
    showAsWritten(*pages, record);
    lock(*pages);

    auto* cmdOK = new QPushButton("OK");
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    connect(cmdOK, &QPushButton::clicked, this, &QDialog::accept);
    auto* bottom = new QHBoxLayout;
    bottom->addWidget(requiredSquare());
    bottom->addWidget(new QLabel("は提出時の必須記入項目です"));
    bottom->addStretch();
    bottom->addWidget(cmdOK);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(pages, 1);
    layout->addLayout(bottom);
    basMoveForm::CenterForm(this, 2, 4);
    cmdOK->setFocus();
    // Rethrown only now, so the message finds a finished window holding whatever could be read.
    if (failure) basErrTrap::reported([&] { std::rethrow_exception(failure); });
}
