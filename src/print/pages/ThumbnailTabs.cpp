/*
 * Builds five pages for laying out a sheet of photos with captions and a bar of named sets, and
 * moves one ThumbnailStyle between settings, set files and widgets. Paper, counts, margins and
 * cell live in m_style, and their fields are rewritten from it; display mode, position, captions,
 * fonts and lines are read from the pages when style() puts a whole style together. Edits of
 * paper, counts or margins go through changeBasics(), which checks the room and proposes a new
 * cell, edits inside the cell through changeCell(). Cells are measured with m_sheet, so it has to
 * be fetched from m_others before anything is shown.
 */
#include "ThumbnailTabs.h"

#include "AlbumFonts.h"
#include "CaptionItemList.h"
#include "CellSample.h"
#include "FontPage.h"
#include "Messages.h"
#include "NameDialog.h"
#include "NumberBox.h"
#include "SheetSample.h"
#include "Text.h"
#include "basComboBox.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"
#include "frmUserSize.h"

#include <QApplication>
#include <QCheckBox>
#include <QColorDialog>
#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>

#include <algorithm>

static constexpr double least = ThumbnailCell::Least;
// Ends the list of widths in makeLine() and limits typed ones. The refusal there has its 5 mm
// written into the text, so both change together.
static constexpr double thickestLine = 5; // mm

static QString lengthText(double length) {
    return QString::number(length, 'f', 1);
}

// The set bar can be made in the initializer list because m_sets is declared before m_setBar and
// so exists already. The pages are made in the body: makeDetailPage() appends to m_lengths, which
// is declared later and isn't constructed until the body begins.
ThumbnailTabs::ThumbnailTabs(QWidget* window, const Others& others)
    : QObject(window), m_window(window), m_others(others), m_setBar(makeSetBar()) {
    m_tabs = {{makeBasicPage(), "用紙と枚数",
               [this] {
                   m_style.paper = {};
                   m_style.rows = 3;
                   m_style.columns = 5;
                   m_style.marginLeft = m_style.marginTop = m_style.marginRight = m_style.marginBottom = 12.7;
                   // The fields come first, since changeBasics() reads index, orientation, counts
                   // and margins from the widgets, not from m_style. It then proposes the cell
                   // that goes with the default paper.
                   showBasics();
                   changeBasics();
               }},
              {makeDetailPage(), "写真の配置",
               [this] {
                   // Not the default lengths of ThumbnailCell: the proposal is made for the cell
                   // that the current paper, counts and margins give.
                   m_style.cell = ThumbnailCell::proposal(m_style.cellSize(m_sheet));
                   showCell();
                   cboThumbView->setCurrentIndex(0);
                   cboThumbPosi->setCurrentIndex(0);
               }},
              {makeCommentPage(), "コメント",
               [this] {
                   m_items->setItems(ThumbnailStyle::defaultComments());
                   chkCloseBlank->setChecked(true);
               }},
              {makeFontPage(), "フォント", [this] { m_fonts->setFonts(ThumbnailStyle().fonts); }},
              {makeFramePage(), "枠線", [this] {
                   // Showing a line stores it, too, so nothing else has to be reset.
                   showLine(m_pageLine, ThumbnailStyle().pageLine);
                   showLine(m_photoLine, ThumbnailStyle().photoLine);
               }}};
    // Has to come before show(), whose bounds and cell sample are computed with m_sheet.
    m_sheet = m_others.sheet();
    show(ThumbnailStyle::load());
    m_fonts->selectAll();
}

// --- the pages -------------------------------------------------------------------------------------------

QWidget* ThumbnailTabs::makeSetBar() {
    auto* bar = new QWidget;
    cboThumbSetting = new QComboBox;
    cboThumbSetting->setObjectName("cboThumbSetting");
    cboThumbSetting->setMinimumContentsLength(20);
    for (const NamedSets::Set& set : m_sets.list())
        cboThumbSetting->addItem(set.name);
    // Stored as a place in the list, not as a name. A place beyond the end, as when sets have
    // gone, selects nothing; so does -1, which save() writes when no set is selected. The set
    // isn't read here: the values come from ThumbnailStyle::load().
    const int chosen = basRegCtrlEx::GetAppSettingLong("Print", "ThumbSetName", 0);
    cboThumbSetting->setCurrentIndex(chosen < cboThumbSetting->count() ? chosen : -1);
    auto* label = new QLabel("基本設定(&G):");
    label->setBuddy(cboThumbSetting);
    auto* cmdThumbSave = new QPushButton("設定の保存(&S)...");
    cmdThumbSave->setObjectName("cmdThumbSave");
    // Otherwise Enter in a field of a dialog could press this button.
    cmdThumbSave->setAutoDefault(false);
    auto* layout = new QHBoxLayout(bar);
    layout->setContentsMargins({});
    layout->addWidget(label);
    layout->addWidget(cboThumbSetting, 1);
    layout->addWidget(cmdThumbSave);
    // activated comes from the user's choice alone, also when he picks the same set again, which
    // brings back its values after changes.
    connect(cboThumbSetting, &QComboBox::activated, this, &ThumbnailTabs::chooseSet);
    connect(cmdThumbSave, &QPushButton::clicked, this, &ThumbnailTabs::saveSet);
    return bar;
}

QWidget* ThumbnailTabs::makeBasicPage() {
    auto* page = new QWidget;
    cboThumbPaperSize = new QComboBox;
    cboThumbPaperSize->setObjectName("cboThumbPaperSize");
    cboThumbPaperSize->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    // The names have to stand in the order of ThumbnailPaper::Index, because the place in the box
    // is used as the paper's index and the last entry as User.
    cboThumbPaperSize->addItems(ThumbnailPaper::names());
    optPortrait = new QRadioButton("縦");
    optLandscape = new QRadioButton("横");
    optPortrait->setObjectName("optPortrait");
    optLandscape->setObjectName("optLandscape");
    txtThumbRows = new NumberBox(1, 99, 0, "縦の枚数は %1 ～ %2 枚の範囲にしてください。");
    txtThumbCols = new NumberBox(1, 99, 0, "横の枚数は %1 ～ %2 枚の範囲にしてください。");
    txtThumbRows->setObjectName("txtThumbRows");
    txtThumbCols->setObjectName("txtThumbCols");
    lblCellSize[0] = new QLabel;
    lblPhotoCount = new QLabel;
    // Has to be a SheetSample although the member is a plain QWidget pointer: showBounds() casts
    // it without a check.
    picThumbSample = new SheetSample;

    auto* fields = new QFormLayout;
    fields->addRow("用紙サイズ(&P):", cboThumbPaperSize);
    auto* orientation = new QHBoxLayout;
    orientation->addWidget(optPortrait);
    orientation->addWidget(optLandscape);
    orientation->addStretch();
    fields->addRow("用紙の向き:", orientation);
    fields->addRow("縦の枚数(&V):", txtThumbRows);
    fields->addRow("横の枚数(&H):", txtThumbCols);
    // Left, top, right, bottom: showBasics() and changeBasics() count on the same order in
    // txtMargin.
    const char* const names[] = {"左の余白(&L):", "上の余白(&T):", "右の余白(&I):", "下の余白(&B):"};
    const char* const objectNames[] = {"txtMarginL", "txtMarginT", "txtMarginR", "txtMarginB"};
    for (int side = 0; side < 4; ++side) {
        txtMargin[side] = new NumberBox(0, 100, 1, "余白の位置は %1 ～ %2 mm の範囲にしてください。");
        txtMargin[side]->setObjectName(objectNames[side]);
        txtMargin[side]->setSuffix(" mm");
        fields->addRow(names[side], txtMargin[side]);
    }
    fields->addRow("枠の大きさ:", lblCellSize[0]);
    fields->addRow("1 ページの枚数:", lblPhotoCount);

    auto* layout = new QHBoxLayout(page);
    layout->addLayout(fields);
    layout->addWidget(picThumbSample, 1);

    // Not currentIndexChanged: showBasics() sets the index, too, and mustn't open the dialog for
    // the user's size. Choosing the user's entry again does open it, to change the size.
    connect(cboThumbPaperSize, &QComboBox::activated, this, &ThumbnailTabs::choosePaper);
    for (QRadioButton* orientation : {optPortrait, optLandscape})
        connect(orientation, &QRadioButton::clicked, this, [this] {
            // A click on the button that is checked already also arrives here. Without the
            // comparison it would replace the user's cell by a proposal.
            if (optLandscape->isChecked() != m_style.paper.isLandscape) changeBasics();
        });
    for (NumberBox* box :
         {txtThumbRows, txtThumbCols, txtMargin[0], txtMargin[1], txtMargin[2], txtMargin[3]})
        connect(box, &NumberBox::changed, this, &ThumbnailTabs::changeBasics);
    return page;
}

QWidget* ThumbnailTabs::makeDetailPage() {
    auto* page = new QWidget;
    auto* fields = new QFormLayout;
    lblCellSize[1] = new QLabel;
    fields->addRow("枠の大きさ:", lblCellSize[1]);
    // Makes a field for one length of the cell and enters it in m_lengths with the member it
    // stands for and the label of its maximum. showCell(), showBounds() and the marking in the
    // sample go through that list, so a further length needs no change in them, but does need a
    // branch in changeCell().
    const auto add = [&](const QString& caption, double ThumbnailCell::*value, const char* name,
                         const QString& refusal, const QString& hint) {
        // These limits are provisional; showBounds() sets those that follow from the cell.
        auto* box = new NumberBox(0, 100, 1, refusal);
        box->setObjectName(name);
        box->setSuffix(" mm");
        box->setToolTip(hint);
        auto* label = new QLabel(caption);
        label->setBuddy(box);
        auto* most = new QLabel;
        auto* row = new QHBoxLayout;
        row->addWidget(box, 1);
        row->addWidget(most);
        fields->addRow(label, row);
        m_lengths.append({value, box, most});
        connect(box, &NumberBox::changed, this, [this, box] { changeCell(box); });
        return box;
    };
    txtThumbWidth = add("写真の幅(&W):", &ThumbnailCell::photoWidth, "txtThumbWidth",
                        "写真の幅は %1 ～ %2 mm の範囲にしてください。",
                        "写真の幅を変更すると、余白の幅に反映されます。");
    txtThumbHeight = add("写真の高さ(&H):", &ThumbnailCell::photoHeight, "txtThumbHeight",
                         "写真の高さは %1 ～ %2 mm の範囲にしてください。",
                         "写真の高さを変更すると、コメントの高さに反映されます。");
    txtCommentHeight = add("コメントの高さ(&C):", &ThumbnailCell::commentHeight, "txtCommentHeight",
                           "コメントの高さは %2 mm 以下の範囲にしてください。",
                           "コメントの高さを変更すると、写真の高さに反映されます。");
    txtBlankLevel =
        add("余白の幅(&L):", &ThumbnailCell::blankWidth, "txtBlankLevel",
            "余白の幅は %2 mm 以下の範囲にしてください。", "余白の幅を変更すると、写真の幅に反映されます。");
    txtBlankVertical = add("余白の高さ(&V):", &ThumbnailCell::blankHeight, "txtBlankVertical",
                           "余白の高さは %2 mm 以下の範囲にしてください。",
                           "余白の高さを変更すると、コメントの高さに反映されます。");
    cboThumbView = new QComboBox;
    cboThumbView->setObjectName("cboThumbView");
    cboThumbView->addItems({"1: 縦横比を固定（短辺に合わせる）", "2: 縦横比を固定（長辺に合わせる）",
                            "3: 画像を伸縮して大きさをそろえる"});
    cboThumbView->setToolTip("1: 画像の縦横比を維持したまま、写真領域内に画像を表示します。\n"
                             "2: 画像の縦横比を維持したまま、写真領域一杯に画像を表示します。\n"
                             "3: 画像の縦横比を維持せずに、写真領域一杯に画像を伸縮して表示します。");
    cboThumbPosi = new QComboBox;
    cboThumbPosi->setObjectName("cboThumbPosi");
    // Row by row, so the index is 3 * row + column, from 0 for top left to 8 for bottom right. The
    // middle column is written 中央, except in the middle row, where that word stands already: index
    // 1 reads 上中央揃え, index 4 中央中揃え.
    for (const char* row : {"上", "中央", "下"})
        for (const char* column : {"左", "中", "右"})
            cboThumbPosi->addItem(
                QString("写真領域内の%1%2揃え")
                    .arg(row, column == QString("中") && row != QString("中央") ? "中央" : column));
    cboThumbPosi->setToolTip(
        "「写真の幅」、「写真の高さ」で設定した領域内のどこに写真を表示するかを設定します。");
    fields->addRow("表示方法(&M):", cboThumbView);
    fields->addRow("表示位置(&P):", cboThumbPosi);
    // Only the first mode can leave part of the photo's area empty; the others fill it, so a
    // position would have no effect.
    connect(cboThumbView, &QComboBox::currentIndexChanged, cboThumbPosi,
            [this](int mode) { cboThumbPosi->setEnabled(mode == 0); });

    picThumbCell = new CellSample;
    auto* lblThumbInfo = new QLabel;
    lblThumbInfo->setObjectName("lblThumbInfo");
    lblThumbInfo->setAlignment(Qt::AlignTop);
    // Room for the longest hint, the three lines of cboThumbView. Without it the page would shift
    // as the focus moves.
    lblThumbInfo->setMinimumHeight(3 * lblThumbInfo->fontMetrics().lineSpacing());
    auto* layout = new QGridLayout(page);
    layout->addLayout(fields, 0, 0);
    layout->addWidget(picThumbCell, 0, 1);
    layout->addWidget(lblThumbInfo, 1, 0, 1, 2);
    layout->setColumnStretch(1, 1);
    layout->setRowStretch(0, 1);
    // The field in which the user works explains itself.
    connect(qApp, &QApplication::focusChanged, this, [=, this](const QWidget*, const QWidget* now) {
        // The page's window is asked for at each change of focus, since the page has none of its
        // owner's yet while it is being made. With the focus in another window or program, hint
        // and mark stay as they are.
        if (!now || now->window() != page->window()) return; // he will be back
        lblThumbInfo->setText(page->isAncestorOf(now) ? now->toolTip() : QString());
        // Looks for the focused widget among the boxes of the cell's lengths; elsewhere, as in the
        // two combo boxes, no length is marked.
        const auto length = std::ranges::find(m_lengths, now, &Length::box);
        picThumbCell->mark(length == m_lengths.end() ? nullptr : length->value);
    });
    return page;
}

QWidget* ThumbnailTabs::makeCommentPage() {
    auto* page = new QWidget;
    m_items = new CaptionItemList;
    chkCloseBlank = new QCheckBox("空の項目は行を詰めて印刷する(&E)");
    chkCloseBlank->setObjectName("chkCloseBlank");
    auto* layout = new QVBoxLayout(page);
    layout->addWidget(new QLabel("印刷する項目にチェックを付けてください。"));
    layout->addWidget(m_items, 1);
    layout->addWidget(chkCloseBlank);
    return page;
}

QWidget* ThumbnailTabs::makeFontPage() {
    return m_fonts = new FontPage(AlbumFonts::itemNames(), false);
}

QWidget* ThumbnailTabs::makeFramePage() {
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    // The widths that apply when the text of a width field isn't a number.
    m_pageLine.usual = ThumbnailStyle().pageLine.width;
    m_photoLine.usual = ThumbnailStyle().photoLine.width;
    makeLine(m_pageLine, "Page", "印刷枠を印刷する(&P)", "印刷枠", page);
    makeLine(m_photoLine, "Photo", "写真枠を印刷する(&H)", "写真枠", page);
    layout->addStretch();
    return page;
}

// The connections keep a reference to fields, so it has to live as long as this object, as the
// members m_pageLine and m_photoLine do. The page needs its layout before the call, because the
// group is added to it.
void ThumbnailTabs::makeLine(LineFields& fields, const QString& objectName, const QString& caption,
                             const QString& what, QWidget* page) {
    auto* group = new QGroupBox(what);
    auto* layout = new QGridLayout(group);
    fields.isPrinted = new QCheckBox(caption);
    fields.isPrinted->setObjectName("chk" + objectName + "Line");
    fields.width = new QComboBox;
    fields.width->setObjectName("cbo" + objectName + "LineWidth");
    basComboBox::MakeEditable(fields.width);
    basComboBox::KeepEnter(fields.width);
    // 0.1 to 1.0 in tenths, counted in whole numbers so that no rounding errors add up; then 1.5
    // to 5.0 in halves, which a double holds exactly, so the last step does reach 5.0.
    for (int width = 1; width <= 10; ++width)
        fields.width->addItem(lengthText(width / 10.0));
    for (double width = 1.5; width <= thickestLine; width += 0.5)
        fields.width->addItem(lengthText(width));
    fields.color = new QPushButton("線の色...");
    fields.color->setObjectName("cmd" + objectName + "LineColor");
    fields.color->setAutoDefault(false);
    fields.sample = new QLabel;
    fields.sample->setFixedHeight(8);
    fields.sample->setAutoFillBackground(true);
    layout->addWidget(fields.isPrinted, 0, 0, 1, 4);
    layout->addWidget(new QLabel("線の幅 (mm):"), 1, 0);
    layout->addWidget(fields.width, 1, 1);
    layout->addWidget(fields.color, 1, 2);
    layout->addWidget(fields.sample, 1, 3);
    layout->setColumnStretch(3, 1);
    page->layout()->addWidget(group);

    connect(fields.isPrinted, &QCheckBox::toggled, this, [this, &fields](bool on) {
        fields.line.isPrinted = on;
        showLine(fields, fields.line);
    });
    // Runs after a choice from the list and whenever editing ends, even if nothing was changed; an
    // equal width therefore returns at once. Text that isn't a number, an empty one included,
    // brings back the usual width. A number of 0 or less or above 5 is refused: with 0.3 in force,
    // typing 7 puts 0.3 back into the field before the message appears.
    const auto checkWidth = [this, &fields, what] {
        const QString text = Text::toKeys(fields.width->currentText()).trimmed();
        bool isNumber = false;
        const double width = text.toDouble(&isNumber);
        if (isNumber && width == fields.line.width) return;
        const bool isAllowed = !isNumber || (width > 0 && width <= thickestLine);
        if (isAllowed) fields.line.width = isNumber ? width : fields.usual;
        showLine(fields, fields.line);
        if (isAllowed) return;
        Messages::refuse(fields.width, what + "の線の幅は 5 mm 以下の範囲にしてください。");
    };
    connect(fields.width, &QComboBox::activated, this, checkWidth);
    connect(fields.width->lineEdit(), &QLineEdit::editingFinished, this, checkWidth);
    connect(fields.color, &QPushButton::clicked, this, [this, &fields] {
        const QColor color = QColorDialog::getColor(Fonts::color(fields.line.color), m_window);
        // A cancelled dialog returns an invalid colour; the old one stays.
        if (!color.isValid()) return;
        fields.line.color = Fonts::rgb(color);
        showLine(fields, fields.line);
    });
}

// --- from a style to the pages and back ------------------------------------------------------------------

void ThumbnailTabs::show(const ThumbnailStyle& style) {
    // Stored first, because showBasics() and showCell() read m_style and not the parameter. The
    // style's cell is taken as it is, without a new proposal.
    m_style = style;
    showBasics();
    showCell();
    cboThumbView->setCurrentIndex(style.dispMode);
    cboThumbPosi->setCurrentIndex(style.align);
    // Set here as well, since currentIndexChanged stays silent when the new mode equals the old
    // one.
    cboThumbPosi->setEnabled(style.dispMode == 0);
    m_items->setItems(style.comments);
    chkCloseBlank->setChecked(style.closeBlank);
    m_fonts->setFonts(style.fonts);
    showLine(m_pageLine, style.pageLine);
    showLine(m_photoLine, style.photoLine);
}

// The last entry gets the user's lengths only while it is the chosen paper; otherwise the short
// side is passed as 0, as in the names the box was filled with.
void ThumbnailTabs::showPaperNames() {
    const bool isUser = m_style.paper.index == ThumbnailPaper::User;
    cboThumbPaperSize->setItemText(
        ThumbnailPaper::User,
        ThumbnailPaper::names(isUser ? m_style.paper.userShort : 0, m_style.paper.userLong).last());
}

// Also serves to take back refused input: the fields return to what m_style holds.
void ThumbnailTabs::showBasics() {
    showPaperNames();
    cboThumbPaperSize->setCurrentIndex(m_style.paper.index);
    (m_style.paper.isLandscape ? optLandscape : optPortrait)->setChecked(true);
    txtThumbRows->show(m_style.rows);
    txtThumbCols->show(m_style.columns);
    const double margins[] = {m_style.marginLeft, m_style.marginTop, m_style.marginRight,
                              m_style.marginBottom};
    for (int side = 0; side < 4; ++side)
        txtMargin[side]->show(margins[side]);
    showBounds();
}

// Derives the limits of the cell's fields from its size, leaving the photo at least 10 mm each
// way. In a cell 40 mm wide and 70 mm high the photo may have 10 to 40 by 10 to 70 mm and the
// caption up to 60. Two blanks share the width, so each ends at (40 - 10) / 2 = 15; three share
// the height, so each ends at (70 - 10) / 3 = 20.
void ThumbnailTabs::showBounds() {
    const QSizeF size = m_style.cellSize(m_sheet);
    for (QLabel* label : lblCellSize)
        label->setText(
            QString("高さ %1 mm、幅 %2 mm").arg(lengthText(size.height()), lengthText(size.width())));
    lblPhotoCount->setText(QString("%1 枚").arg(m_style.rows * m_style.columns));
    static_cast<SheetSample*>(picThumbSample)->setStyle(m_style);
    txtThumbWidth->setBounds(least, size.width());
    txtThumbHeight->setBounds(least, size.height());
    txtCommentHeight->setBounds(0, size.height() - least);
    txtBlankLevel->setBounds(0, (size.width() - least) / 2);
    txtBlankVertical->setBounds(0, (size.height() - least) / 3);
    // After the bounds are set, since the labels show the new maximum of each box.
    for (const Length& length : m_lengths)
        length.most->setText(QString("最大 %1 mm").arg(lengthText(length.box->most())));
}

// Where the cell's size has changed, showBounds() goes first, so that the values meet boxes with
// the new limits.
void ThumbnailTabs::showCell() {
    for (const Length& length : m_lengths)
        length.box->show(m_style.cell.*length.value);
    picThumbCell->setCell(m_style.cellSize(m_sheet), m_style.cell);
}

// Takes the line over into fields as well as showing it; style() later reads it from there. Width
// and colour can be changed only while the line is printed, and the sample is transparent when it
// isn't.
void ThumbnailTabs::showLine(LineFields& fields, const ThumbnailLine& line) {
    fields.line = line;
    // The handler of toggled calls showLine() itself and would run inside this call.
    const QSignalBlocker quiet(fields.isPrinted);
    fields.isPrinted->setChecked(line.isPrinted);
    fields.width->setEditText(lengthText(line.width));
    fields.width->setEnabled(line.isPrinted);
    fields.color->setEnabled(line.isPrinted);
    QPalette colors = fields.sample->palette();
    colors.setColor(QPalette::Window, line.isPrinted ? Fonts::color(line.color) : Qt::transparent);
    fields.sample->setPalette(colors);
}

ThumbnailStyle ThumbnailTabs::style() const {
    // Supplies paper, counts, margins and cell. The other members of m_style date from the last
    // show() and may be outdated, so each is replaced from its page.
    ThumbnailStyle style = m_style;
    style.dispMode = cboThumbView->currentIndex();
    style.align = cboThumbPosi->currentIndex();
    style.comments = m_items->items();
    style.closeBlank = chkCloseBlank->isChecked();
    style.fonts = m_fonts->contents();
    style.pageLine = m_pageLine.line;
    style.photoLine = m_photoLine.line;
    return style;
}

void ThumbnailTabs::save() const {
    // Only the selection in the box. The values are saved on their own, so they may differ from
    // the set whose name is selected.
    basRegCtrlEx::SaveAppSetting("Print", "ThumbSetName", cboThumbSetting->currentIndex());
    style().save(m_sheet);
}

QPair<double, double> ThumbnailTabs::margins() const {
    return {m_style.marginTop, m_style.marginBottom};
}

// --- changes ---------------------------------------------------------------------------------------------

void ThumbnailTabs::choosePaper() {
    // Kept whole, because the user's lengths are written into m_style before it is known whether
    // the cells have room.
    const ThumbnailPaper before = m_style.paper;
    const int chosen = cboThumbPaperSize->currentIndex();
    if (chosen == ThumbnailPaper::User) {
        frmUserSize dialog(before.userShort, before.userLong, m_window);
        if (dialog.exec() != QDialog::Accepted) {
            // The box shows the new choice already, while m_style still has the old index.
            cboThumbPaperSize->setCurrentIndex(before.index);
            return;
        }
        // changeBasics() takes only index and orientation from the widgets and the user's lengths
        // from m_style, so they have to be there before it is called.
        m_style.paper.userShort = dialog.shortSide();
        m_style.paper.userLong = dialog.longSide();
    }
    // The second condition differs only if the dialog gave new lengths.
    if (chosen == before.index && m_style.paper == before) return; // the cells are the user's own
    if (changeBasics()) return;
    // changeBasics() has put the fields back, but with the new lengths still in m_style; hence the
    // restoring and showing again.
    m_style.paper = before;
    showBasics();
}

// Whether the cells are large enough for photos; the user is told when they aren't.
bool ThumbnailTabs::hasRoom(const ThumbnailStyle& style, const SheetStyle& sheet) const {
    // A cell of exactly 10 mm passes. Nothing is changed here; what happens after a refusal is up
    // to the caller.
    const QSizeF size = style.cellSize(sheet);
    if (size.width() >= least && size.height() >= least) return true;
    Messages::warn(m_window,
                   "用紙サイズが小さいため、選択されている枚数の印刷が出来ません。\n"
                   "用紙サイズを大きくするか、枚数を減らしてください。",
                   m_window->windowTitle());
    return false;
}

bool ThumbnailTabs::changeBasics() {
    // Works on a copy, so a refusal leaves m_style and m_sheet untouched and showBasics() can
    // restore the fields.
    ThumbnailStyle changed = m_style;
    changed.paper.index = cboThumbPaperSize->currentIndex();
    changed.paper.isLandscape = optLandscape->isChecked();
    changed.rows = int(txtThumbRows->value());
    changed.columns = int(txtThumbCols->value());
    changed.marginLeft = txtMargin[0]->value();
    changed.marginTop = txtMargin[1]->value();
    changed.marginRight = txtMargin[2]->value();
    changed.marginBottom = txtMargin[3]->value();
    const SheetStyle sheet = m_others.sheet();
    if (!hasRoom(changed, sheet)) {
        showBasics();
        return false;
    }
    m_sheet = sheet;
    m_style = changed;
    // The old lengths belong to a cell of another size; they are replaced at every accepted
    // change, however small.
    m_style.cell = ThumbnailCell::proposal(m_style.cellSize(sheet));
    showBasics();
    showCell();
    return true;
}

void ThumbnailTabs::followSheet(bool tells) {
    m_sheet = m_others.sheet();
    // The result is ignored: the sheet was changed on another page, so there is nothing to take
    // back here, and bounds and sample follow in either case.
    if (tells) hasRoom(m_style, m_sheet);
    showBounds();
    showCell();
}

// The field's neighbour makes room for it, or takes what it leaves.
void ThumbnailTabs::changeCell(const QObject* field) {
    const QSizeF size = m_style.cellSize(m_sheet);
    ThumbnailCell& cell = m_style.cell;
    // The height left beside one part and the three blanks, never below 0. With 70 mm of height
    // and blanks of 2 mm, a photo of 30 leaves 70 - 30 - 6 = 34 for the caption, and one of 68
    // leaves 0 instead of -4.
    const auto rest = [&](double part) { return std::max(0.0, size.height() - part - 3 * cell.blankHeight); };
    if (field == txtThumbWidth) {
        cell.photoWidth = txtThumbWidth->value();
        // In a cell 40 mm wide, a photo of 30 gets blanks of 5 on either side.
        cell.blankWidth = std::max(0.0, (size.width() - cell.photoWidth) / 2);
    } else if (field == txtThumbHeight) {
        cell.photoHeight = txtThumbHeight->value();
        cell.commentHeight = rest(cell.photoHeight);
    } else if (field == txtCommentHeight) {
        cell.commentHeight = txtCommentHeight->value();
        // rest() may give less than a photo needs, even 0, so the photo is kept at 10 mm or more.
        cell.photoHeight = std::max(least, rest(cell.commentHeight));
    } else if (field == txtBlankLevel) {
        cell.blankWidth = txtBlankLevel->value();
        // Needs no lower limit of its own: the bound from showBounds() ends the blank where 10 mm
        // are left for the photo.
        cell.photoWidth = size.width() - 2 * cell.blankWidth;
    } else {
        // Stored before rest() is called, which reads the new blank from the cell. This branch
        // takes whatever field isn't named above, now txtBlankVertical alone.
        cell.blankHeight = txtBlankVertical->value();
        cell.commentHeight = rest(cell.photoHeight);
    }
    showCell();
}

void ThumbnailTabs::chooseSet(int index) {
    if (index < 0 || index >= m_sets.list().size()) return;
    basErrTrap::reported([&] {
        // Reading and checking come before show(), so a broken file or a set without room leaves
        // the pages as they were. What a set doesn't hold is taken from style(), that is, from the
        // pages with their unsaved changes.
        const ThumbnailSet set = ThumbnailSet::fromFile(m_sets.read(index), style());
        if (!hasRoom(set.style, m_sheet)) return;
        show(set.style);
        m_others.setPositions(set.headerPosition, set.footerPosition);
    });
}

void ThumbnailTabs::saveSet() {
    NameDialog dialog(m_window, "現在の設定を保存",
                      "現在の設定を保存します。新しい設定の名前を入力してください。\n\n設定の名前(&N):");
    dialog.setText(cboThumbSetting->currentText());
    dialog.acceptName = [&](const QString& name) {
        // A name of blanks alone is refused like an empty one, with a message of its own. Blanks
        // around other text are kept in the name.
        if (!name.trimmed().isEmpty()) return true;
        Messages::warn(&dialog,
                       name.isEmpty()
                           ? "新しい設定の名前が入力されていません。名前を入力してください。"
                           : "新しい設定の名前が正しく入力されていません。名前を入力してください。",
                       dialog.windowTitle());
        return false;
    };
    if (dialog.exec() != QDialog::Accepted) return;
    // The distances of header and footer belong to a set but are edited on other pages.
    const auto [header, footer] = m_others.positions();
    const qsizetype place =
        m_sets.save(dialog.text(), ThumbnailSet{dialog.text(), style(), header, footer}.toFile(), m_window);
    // A place within the box is a set that it lists already. A new one is appended, since
    // chooseSet() uses the place in the box to read from m_sets and both have to run in step.
    if (place >= cboThumbSetting->count()) cboThumbSetting->addItem(dialog.text());
}
