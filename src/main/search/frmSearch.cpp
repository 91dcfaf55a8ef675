/*
 * Builds the quick search window and turns its state into a QuickSearch value. A change of text,
 * range or items sets m_isNew, as does each showing of the window; next() hands the flag on with
 * searchNext and clears it. The receiver of that signal then calls search() to read the controls.
 * The check boxes are created in the order of QuickSearch::items(), and that order alone ties a
 * box to its item.
 */
#include "frmSearch.h"

#include "Messages.h"
#include "basComboBox.h"
#include "basMoveForm.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QToolButton>

frmSearch::frmSearch(QWidget* owner) : QDialog(owner) {
    setObjectName("frmSearch");
    setWindowTitle("クイック検索");

    cboSearchText = new QComboBox;
    cboSearchText->setObjectName("cboSearchText");
    basComboBox::MakeEditable(cboSearchText);
    cboSearchText->setMinimumWidth(300);
    auto* lblText = new QLabel("検索する文字列(&N):");
    lblText->setBuddy(cboSearchText);
    cmdOption = new QPushButton;
    cmdOption->setObjectName("cmdOption");
    // In a dialog a push button is an automatic default and would take the Enter key when focused.
    // Without that, Enter stays with cmdSearchNext.
    cmdOption->setAutoDefault(false);
    cmdSearchNext = new QPushButton("次を検索(&F)");
    cmdSearchNext->setObjectName("cmdSearchNext");
    cmdSearchNext->setDefault(true);
    // The text is empty at first. From then on editTextChanged keeps the button in step, so next()
    // isn't reached by a click with an empty text.
    cmdSearchNext->setEnabled(false);
    auto* cmdClose = new QPushButton("閉じる");
    cmdClose->setAutoDefault(false);

    auto* text = new QHBoxLayout;
    text->addWidget(lblText);
    text->addWidget(cboSearchText, 1);
    auto* options = new QHBoxLayout;
    options->addStretch();
    options->addWidget(cmdOption);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(cmdSearchNext);
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    // The layout holds the window at its preferred size, so it grows and shrinks by itself when
    // the options are shown or hidden.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addLayout(text);
    layout->addWidget(makeTargets());
    layout->addLayout(options);
    layout->addWidget(m_items = makeItems());
    layout->addLayout(buttons);

    connect(cboSearchText, &QComboBox::editTextChanged, this, [this](const QString& now) {
        cmdSearchNext->setEnabled(!now.isEmpty());
        m_isNew = true;
    });
    // isHidden() tells the state of the box itself, whereas isVisible() would also be false while
    // the whole window isn't shown.
    connect(cmdOption, &QPushButton::clicked, this, [this] { showOptions(m_items->isHidden()); });
    connect(cmdSearchNext, &QPushButton::clicked, this, &frmSearch::next);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    // Must come after the layouts are in place, because only then are the buttons, also those in
    // the two boxes, descendants of the window.
    for (auto* each : findChildren<QAbstractButton*>())
        each->setFocusPolicy(Qt::TabFocus); // after a click the user goes on in the text
    showOptions(false);
}

// The Target value serves as the button's id, so search() can turn checkedId() straight back into
// a Target.
QWidget* frmSearch::makeTargets() {
    auto* box = new QGroupBox("検索する範囲");
    auto* layout = new QVBoxLayout(box);
    optSearchTarget = new QButtonGroup(this);
    const std::pair<QuickSearch::Target, const char*> targets[] = {
        {QuickSearch::AllFolders, "すべてのフォルダ(&A)"},
        {QuickSearch::FolderAndBelow, "現在のフォルダ以下すべて(&U)"},
        {QuickSearch::OneFolder, "現在のフォルダのみ(&C)"}};
    for (const auto& [target, caption] : targets) {
        auto* button = new QRadioButton(caption);
        button->setChecked(target == QuickSearch::OneFolder);
        optSearchTarget->addButton(button, target);
        layout->addWidget(button);
    }
    connect(optSearchTarget, &QButtonGroup::idToggled, this, [this] { m_isNew = true; });
    return box;
}

// Two columns of items. Flags are sought by 0 and 1, which a button explains.
QWidget* frmSearch::makeItems() {
    auto* box = new QGroupBox("探す場所一覧");
    auto* layout = new QGridLayout(box);
    const auto items = QuickSearch::items();
    // Rounded up, so an odd number leaves the gap in the second column. Nine items give five rows,
    // and item 5 stands at row 5 % 5 = 0, column 5 / 5 = 1.
    const int rows = int(items.size() + 1) / 2;
    for (int i = 0; i < int(items.size()); ++i) {
        const QString caption = items[size_t(i)].caption;
        auto* item = new QCheckBox(caption);
        item->setObjectName(QString("chkItem%1").arg(i));
        item->setChecked(items[size_t(i)].isUsual);
        connect(item, &QCheckBox::toggled, this, [this] { m_isNew = true; });
        chkItem << item;
        auto* line = new QHBoxLayout;
        line->addWidget(item);
        if (items[size_t(i)].kind == QuickSearch::Item::Flag) {
            auto* pnlHelp = new QToolButton;
            pnlHelp->setText("?");
            pnlHelp->setToolTip(caption + "の検索について");
            // The caption is captured by value, since the click comes long after this function has
            // returned.
            connect(pnlHelp, &QToolButton::clicked, this, [this, caption] {
                Messages::inform(
                    this,
                    QString("%1の検索については、検索する文字列に以下のように入力してください。　\n"
                            "\n\n・%1の写真を検索\n　→ 1 と入力\n\n"
                            "・%1ではない写真を検索\n　→ 0 と入力")
                        .arg(caption),
                    windowTitle());
            });
            line->addWidget(pnlHelp);
        }
        line->addStretch();
        layout->addLayout(line, i % rows, i / rows);
    }
    return box;
}

void frmSearch::showOptions(bool shown) {
    m_items->setVisible(shown);
    cmdOption->setText(shown ? "<< オプション" : "オプション >>");
}

void frmSearch::showEvent(QShowEvent* event) {
    // Not before: the main window, too, gets its screen only now.
    if (!testAttribute(Qt::WA_Moved)) basMoveForm::CenterForm(this, 2, 4);
    // A window that is opened again starts a new search, from the folder where the user is by
    // then.
    m_isNew = true;
    QDialog::showEvent(event);
}

void frmSearch::enterText() {
    cboSearchText->setFocus();
    cboSearchText->lineEdit()->selectAll();
}

QuickSearch frmSearch::search() const {
    // The chosen positions are gathered in ascending order, so the same boxes give an equal
    // QuickSearch however they were clicked. Hits::next relies on this comparison.
    QuickSearch search{cboSearchText->currentText(), QuickSearch::Target(optSearchTarget->checkedId()), {}};
    for (int i = 0; i < chkItem.size(); ++i)
        if (chkItem[i]->isChecked()) search.chosen << i;
    return search;
}

void frmSearch::next() {
    // Read and cleared before the signal goes out, so a second press without a change goes on to
    // the next hit.
    const bool isNew = std::exchange(m_isNew, false);
    const QString text = cboSearchText->currentText();
    // Moves the text to the top of the list without doubling it: with a, b, c in the list, a
    // search for c leaves c, a, b. An empty list gives an empty itemText(0), so the first text is
    // inserted, too.
    if (cboSearchText->itemText(0) != text) {
        // Changing the list can change the edit text for a moment. Unblocked, that would set
        // m_isNew again and make the next press start over.
        const QSignalBlocker quiet(cboSearchText);
        // From the end, so that a removal doesn't shift the entries still to be looked at.
        for (int i = cboSearchText->count() - 1; i >= 0; --i)
            if (cboSearchText->itemText(i) == text) cboSearchText->removeItem(i);
        cboSearchText->insertItem(0, text);
        cboSearchText->setCurrentIndex(0);
    }
    cboSearchText->lineEdit()->selectAll();
    emit searchNext(isNew);
}
