/*
 * Edits one font for each item and, where there are titles, a second set for those; edited() picks
 * the set by the radio buttons. The fields show the font of the item at the list's cursor, but
 * what the user sets goes through change to all selected items. That writes the fonts, fills the
 * fields again and emits changed. Fonts given by setFonts are shown without that signal. Rows of
 * the list serve directly as indexes into the fonts, so both must have the same length and order.
 */
#include "FontPage.h"

#include "Messages.h"
#include "Text.h"
#include "basComboBox.h"
#include "basStandardCtrl.h"
#include "mdlLXFont.h"

#include <QCheckBox>
#include <QColorDialog>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>

static constexpr double smallestSize = 6, largestSize = 72;

// The place in this table is also the index in chkFont. The constructor shows or hides the fourth
// box by its number, so the order matters.
static constexpr struct {
    const char* caption;
    bool CFont::*style;
} styles[] = {{"太字(&B)", &CFont::Bold},
              {"下線(&U)", &CFont::Underline},
              {"斜体(&I)", &CFont::Italic},
              {"取り消し線(&K)", &CFont::Strikethrough}};

// Starts with a default font for every item, so that the fields can be filled before setFonts is
// called.
FontPage::FontPage(const QStringList& items, bool hasTitles, QWidget* parent)
    : QWidget(parent),
      m_titles(hasTitles ? items.size() : 0),
      m_contents(items.size()),
      lstFontList(new QListWidget),
      cboFontName(new QComboBox),
      cboFontSize(new QComboBox),
      lblSample(new QLabel("AaBbあア")) {
    lstFontList->setObjectName("lstFontList");
    lstFontList->setSelectionMode(QAbstractItemView::ExtendedSelection);
    lstFontList->addItems(items);
    lstFontList->setMinimumWidth(210);
    lstFontList->setToolTip("Shift キーまたは Ctrl キーで複数選択できます");
    auto* cmdSelectAll = new QPushButton("すべて選択(&A)");
    cmdSelectAll->setObjectName("cmdSelectAll");
    cmdSelectAll->setAutoDefault(false);
    auto* listLabel = new QLabel("項目一覧(&L):");
    listLabel->setBuddy(lstFontList);

    const auto names = mdlLXFont::GetScreenFonts();
    for (int i = 0; i < names->Count(); ++i)
        cboFontName->addItem(names->Item(i));
    const auto sizes = mdlLXFont::GetStdFontSizes();
    for (int i = 0; i < sizes->Count(); ++i)
        cboFontSize->addItem(sizes->Item(i));
    cboFontName->setObjectName("cboFontName");
    cboFontSize->setObjectName("cboFontSize");
    for (QComboBox* list : {cboFontName, cboFontSize}) {
        basComboBox::MakeEditable(list);
        basComboBox::KeepEnter(list);
        list->setMaxVisibleItems(15);
    }
    cboFontName->setMinimumContentsLength(16);
    basStandardCtrl::FilterDecimalKey(cboFontSize->lineEdit());

    auto* font = new QGroupBox("フォント");
    auto* fields = new QGridLayout(font);
    int row = 0;
    if (hasTitles) {
        optTitle = new QRadioButton("項目タイトルのフォントを編集する(&T)");
        optContent = new QRadioButton("項目内容のフォントを編集する(&N)");
        optTitle->setObjectName("optTitle");
        optContent->setObjectName("optContent");
        optContent->setChecked(true);
        fields->addWidget(optTitle, row++, 0, 1, 3);
        fields->addWidget(optContent, row++, 0, 1, 3);
        // One button is enough to listen to: the two exclude each other, so this one toggles with
        // either choice.
        connect(optContent, &QRadioButton::toggled, this, [this] {
            showFont();
            emit selectionChanged();
        });
    }
    const auto addField = [&](const QString& caption, QComboBox* list) {
        auto* label = new QLabel(caption);
        label->setBuddy(list);
        fields->addWidget(label, row, 0);
        fields->addWidget(list, row++, 1, 1, 2);
    };
    addField("フォント名(&F):", cboFontName);
    addField("サイズ(&Z):", cboFontSize);
    for (int i = 0; i < 4; ++i) {
        chkFont[i] = new QCheckBox(styles[i].caption);
        chkFont[i]->setObjectName(QString("chkFont%1").arg(i));
        // Three boxes fill a row; the fourth, with i = 3, goes to column 0 of the next.
        fields->addWidget(chkFont[i], row + i / 3, i % 3);
        // Listens to clicked, which setChecked doesn't emit. With toggled, filling the boxes in
        // showFont would write the shown style to all selected items.
        connect(chkFont[i], &QCheckBox::clicked, this,
                [this, style = styles[i].style](bool on) { change([=](CFont& each) { each.*style = on; }); });
    }
    auto* cmdColor = new QPushButton("色の設定(&C)...");
    cmdColor->setObjectName("cmdColor");
    cmdColor->setAutoDefault(false);
    cmdColor->setToolTip("文字の色を設定します");
    chkFont[3]->setVisible(items.size() == 1); // captions keep theirs
    // Steps onto the second row of boxes, so that the next increment goes past it. Without titles
    // the boxes are in rows 2 and 3, the colour button in 4, the sample in 5.
    ++row;
    fields->addWidget(cmdColor, ++row, 0, 1, 2);
    lblSample->setAlignment(Qt::AlignCenter);
    lblSample->setFrameShape(QFrame::StyledPanel);
    lblSample->setFixedHeight(84);
    lblSample->setBackgroundRole(QPalette::Base);
    lblSample->setAutoFillBackground(true);
    lblSample->setObjectName("lblSample");
    // However large the letters are, the window keeps its size.
    lblSample->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    fields->addWidget(lblSample, ++row, 0, 1, 3);
    fields->setRowStretch(++row, 1);

    auto* layout = new QGridLayout(this);
    layout->addWidget(listLabel, 0, 0);
    layout->addWidget(lstFontList, 1, 0);
    layout->addWidget(cmdSelectAll, 2, 0, Qt::AlignLeft);
    layout->addWidget(font, 0, 1, 3, 1);
    // Spare width goes to the item list, or to the fields when the list is hidden.
    layout->setColumnStretch(items.size() > 1 ? 0 : 1, 1);
    for (QWidget* part : std::initializer_list<QWidget*>{listLabel, lstFontList, cmdSelectAll})
        part->setVisible(items.size() > 1);

    connect(cmdSelectAll, &QPushButton::clicked, this, &FontPage::selectAll);
    connect(lstFontList, &QListWidget::itemSelectionChanged, this, [this] {
        showFont();
        emit selectionChanged();
    });
    // The cursor can move without a change of the selection, for instance with Ctrl and an arrow
    // key, and the fields follow the cursor.
    connect(lstFontList, &QListWidget::currentRowChanged, this, &FontPage::showFont);
    // What is picked or typed goes to all selected items, also when the one at the cursor has it; a field
    // that is only left changes none.
    connect(cboFontName, &QComboBox::activated, this, &FontPage::setName);
    connect(cboFontName->lineEdit(), &QLineEdit::editingFinished, this, [this] {
        if (cboFontName->lineEdit()->isModified()) setName();
    });
    connect(cboFontSize, &QComboBox::activated, this, &FontPage::setSize);
    connect(cboFontSize->lineEdit(), &QLineEdit::editingFinished, this, [this] {
        if (cboFontSize->lineEdit()->isModified()) setSize();
    });
    connect(cmdColor, &QPushButton::clicked, this, [this] {
        // The dialog starts with the colour of the item at the cursor, though the chosen one goes
        // to all that are selected.
        const int item = std::max(0, lstFontList->currentRow());
        const QColor color = QColorDialog::getColor(Fonts::color(edited()[item].Color), this);
        // The colour is invalid when the dialog was cancelled.
        if (color.isValid()) change([&](CFont& each) { each.Color = Fonts::rgb(color); });
    });
    // Must come last: it runs showFont, which needs all fields to exist. It also selects the first
    // item. A single item has no visible list to be selected in, and without this change would not
    // reach it.
    lstFontList->setCurrentRow(0);
}

// Titles are ignored on a page that was made without them.
void FontPage::setFonts(const QList<CFont>& contents, const QList<CFont>& titles) {
    m_contents = contents;
    if (optTitle) m_titles = titles;
    showFont();
}

bool FontPage::editsTitles() const {
    return optTitle && optTitle->isChecked();
}

QList<int> FontPage::selected() const {
    QList<int> items;
    for (int item = 0; item < lstFontList->count(); ++item)
        if (lstFontList->item(item)->isSelected()) items << item;
    return items;
}

void FontPage::selectAll() {
    lstFontList->selectAll();
}

// The fonts are written before showFont reads them, and changed comes last, so whoever receives it
// finds the new fonts in contents and titles. As a template defined here, it can be used in this
// file only.
template <typename Change>
void FontPage::change(Change&& change) {
    for (const int item : selected())
        change(edited()[item]);
    showFont();
    emit changed();
}

// That of the item at the list's cursor.
void FontPage::showFont() {
    const int item = lstFontList->currentRow();
    // There is no cursor while the list is empty or still being set up.
    if (item < 0) return;
    const CFont& font = edited()[item];
    // Keeps the filling of the fields from looking like a choice of the user.
    const QSignalBlocker names(cboFontName), sizes(cboFontSize);
    basComboBox::SetComboText(cboFontName, font.Name);
    basComboBox::SetComboText(cboFontSize, QString::number(font.Size));
    // The editingFinished handlers go by this mark. If it stayed set, merely leaving a field would
    // give the shown name or size to all selected items.
    for (const QComboBox* list : {cboFontName, cboFontSize})
        list->lineEdit()->setModified(false);
    for (int i = 0; i < 4; ++i)
        chkFont[i]->setChecked(font.*styles[i].style);
    QPalette colors = lblSample->palette();
    colors.setColor(QPalette::WindowText, Fonts::color(font.Color));
    lblSample->setPalette(colors);
    // The sample shows the colour by its palette, since a QFont holds none.
    lblSample->setFont(Fonts::toQFont(font));
}

QString FontPage::enteredName() const {
    return cboFontName->currentText().trimmed();
}

double FontPage::enteredSize() const {
    return Text::leadingNumber(cboFontSize->currentText());
}

void FontPage::setName() {
    const QString name = enteredName();
    if (!name.isEmpty()) {
        change([&](CFont& each) { each.Name = name; });
        return;
    }
    // Restores the field before the message appears. This clears the modified mark as well, so
    // losing the focus to the message doesn't start the same refusal again.
    showFont();
    Messages::refuse(cboFontName, "フォント名を入力してください。");
}

void FontPage::setSize() {
    const double size = enteredSize();
    // Both limits are allowed: 6 and 72 pass, 5 and 73 are refused.
    if (size >= smallestSize && size <= largestSize) {
        change([&](CFont& each) { each.Size = size; });
        return;
    }
    // As in setName, the old value has to be back before the message takes the focus.
    showFont();
    Messages::refuse(cboFontSize, "フォントサイズは 6 ～ 72 の範囲にしてください。");
}
