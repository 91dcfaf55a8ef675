/*
 * Lets the user set the header, the footer and the page numbers, with a sample of each line. Each
 * Line pairs a PageLine with the widgets that edit it: show() fills both from PageLines, the
 * handlers change the PageLine and refresh the sample, and save() gathers everything again.
 * Nothing is stored before save() is called. The position is the exception among a line's values,
 * as it is read from its box when it is needed.
 */
#include "HeaderFooterTab.h"

#include "FontPage.h"
#include "Icons.h"
#include "Messages.h"
#include "NameDialog.h"
#include "NumberBox.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QToolButton>

static constexpr int longestText = 256;

HeaderFooterTab::HeaderFooterTab(bool offersTree, QWidget* parent)
    : QWidget(parent),
      m_offersTree(offersTree),
      chkBeginPage(new QCheckBox("先頭のページ番号を指定する(&B):")),
      txtBeginPage(new NumberBox(-32768, 32767, 0, "先頭のページ番号は %1 ～ %2 の範囲にしてください。")),
      chkTotalPage(new QCheckBox("総ページ数を指定する(&T):")),
      txtTotalPage(new NumberBox(0, 32767, 0, "総ページ数は %1 ～ %2 の範囲にしてください。")) {
    chkBeginPage->setObjectName("chkBeginPage");
    txtBeginPage->setObjectName("txtBeginPage");
    chkTotalPage->setObjectName("chkTotalPage");
    txtTotalPage->setObjectName("txtTotalPage");
    txtBeginPage->setRange(-99999, 99999);
    txtTotalPage->setRange(-99999, 99999);

    auto* layout = new QVBoxLayout(this);
    // makeLine() creates the widgets that m_header and m_footer point to, so it has to run for
    // both before show() uses them.
    layout->addWidget(makeLine(m_header, "ヘッダー", "Header"));
    layout->addWidget(makeLine(m_footer, "フッター", "Footer"));
    auto* numbers = new QGroupBox("ページ番号");
    auto* fields = new QGridLayout(numbers);
    fields->addWidget(chkBeginPage, 0, 0);
    fields->addWidget(txtBeginPage, 0, 1);
    fields->addWidget(chkTotalPage, 1, 0);
    fields->addWidget(txtTotalPage, 1, 1);
    fields->setColumnStretch(2, 1);
    layout->addWidget(numbers);
    layout->addStretch();
    show(PageLines::load());
}

// The connections below keep a reference to "line", so it has to live as long as the tab, as the
// members m_header and m_footer do.
QWidget* HeaderFooterTab::makeLine(Line& line, const QString& name, const QString& objectName) {
    line.name = name;
    line.kind = new QComboBox;
    line.kind->setObjectName("cbo" + objectName);
    // An entry's index is also its kind. The folder tree can be left out because it is the last
    // name, and the other indexes stay the same.
    line.kind->addItems(
        PageLine::kindNames().first(m_offersTree ? PageLine::FolderTree + 1 : PageLine::FolderTree));
    line.kind->setMaxVisibleItems(15);
    line.position = new NumberBox(0, 100, 1, name + "の位置は %1 ～ %2 mm の範囲にしてください。");
    line.position->setObjectName("txt" + objectName + "Pos");
    line.position->setSuffix(" mm");
    line.align = new QButtonGroup(this);

    auto* group = new QGroupBox(name);
    auto* layout = new QGridLayout(group);
    auto* tools = new QHBoxLayout;
    tools->setSpacing(2);
    const char* const icons[] = {"text-left", "text-center", "text-right"};
    const char* const tips[] = {"左揃え", "中央揃え", "右揃え"};
    for (int side = 0; side < 3; ++side) {
        auto* button = new QToolButton;
        button->setIcon(Icons::get(icons[side]));
        button->setToolTip(tips[side]);
        button->setCheckable(true);
        button->setAutoRaise(true);
        // The button's number is the value that is kept as the line's alignment: 0 left, 1 centre,
        // 2 right.
        line.align->addButton(button, side);
        tools->addWidget(button);
    }
    line.font = new QToolButton;
    line.font->setText("フォント...");
    line.font->setObjectName("cmd" + objectName + "Font");
    tools->addWidget(line.font);
    tools->addStretch();
    line.sample = new QLabel;
    line.sample->setFrameShape(QFrame::StyledPanel);
    line.sample->setBackgroundRole(QPalette::Base);
    line.sample->setAutoFillBackground(true);
    line.sample->setFixedHeight(44);
    // The width of the text is ignored, so a long sample doesn't widen the dialog.
    line.sample->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);

    layout->addWidget(line.kind, 0, 0);
    layout->addLayout(tools, 0, 1);
    layout->addWidget(new QLabel("用紙の端からの距離:"), 0, 2, Qt::AlignRight);
    layout->addWidget(line.position, 0, 3);
    layout->addWidget(line.sample, 1, 0, 1, 4);
    layout->setColumnStretch(1, 1);

    // "activated" comes only from the user, so showLine() can set the index without opening the
    // dialog for free text. It also comes when the same entry is chosen again, which is how a free
    // text is edited later.
    connect(line.kind, &QComboBox::activated, this, [this, &line] { chooseKind(line); });
    connect(line.position, &NumberBox::changed, this, [this, &line] { checkPosition(line); });
    connect(line.align, &QButtonGroup::idClicked, this, [this, &line](int side) {
        line.line.align = side;
        showSample(line);
    });
    connect(line.font, &QToolButton::clicked, this, [this, &line] { chooseFont(line); });
    return group;
}

void HeaderFooterTab::show(const PageLines& lines) {
    m_header.line = lines.header;
    m_footer.line = lines.footer;
    showLine(m_header);
    showLine(m_footer);
    chkBeginPage->setChecked(lines.hasFirstNumber);
    txtBeginPage->show(lines.firstNumber);
    chkTotalPage->setChecked(lines.hasTotal);
    txtTotalPage->show(lines.total);
}

void HeaderFooterTab::reset() {
    // Shows the values of a newly made PageLines, not the stored ones. The settings stay as they
    // are until save().
    show({});
}

void HeaderFooterTab::save(const CPrintManageInfo& info) const {
    PageLines lines;
    lines.header = m_header.line;
    lines.footer = m_footer.line;
    // The handlers keep kind, alignment, font and free text up to date in the PageLine, but not
    // the position.
    lines.header.position = m_header.position->value();
    lines.footer.position = m_footer.position->value();
    lines.hasFirstNumber = chkBeginPage->isChecked();
    lines.firstNumber = int(txtBeginPage->value());
    lines.hasTotal = chkTotalPage->isChecked();
    lines.total = int(txtTotalPage->value());
    // PageLines::save() writes only the lines and the numbering, so the margins that this object
    // has by default don't reach the settings.
    lines.save(info);
}

QPair<double, double> HeaderFooterTab::positions() const {
    return {m_header.position->value(), m_footer.position->value()};
}

void HeaderFooterTab::setPositions(double header, double footer) {
    m_header.position->show(header);
    m_footer.position->show(footer);
}

void HeaderFooterTab::showLine(Line& line) {
    // The settings are shared by documents with and without a folder tree. Where the tree isn't
    // offered, a stored one is shown as nothing, and saving from here stores it so.
    if (line.line.kind >= line.kind->count()) line.line.kind = PageLine::Nothing;
    line.kind->setCurrentIndex(line.line.kind);
    line.position->show(line.line.position);
    // A stored number without a button is brought to the nearest one, so 7 checks the right one;
    // button() would give null for it. One button has to be checked before showSample() uses
    // checkedId() as an index.
    line.align->button(std::clamp(line.line.align, 0, 2))->setChecked(true);
    showSample(line);
}

void HeaderFooterTab::showSample(const Line& line) {
    // The tree is drawn from the left margin whatever the alignment is, so those buttons are
    // switched off for it.
    const bool isTree = line.line.kind == PageLine::FolderTree;
    for (QAbstractButton* button : line.align->buttons())
        button->setEnabled(!isTree);
    line.font->setEnabled(!isTree);
    const Qt::Alignment sides[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    line.sample->setAlignment(sides[line.align->checkedId()] | Qt::AlignVCenter);
    // A free text is not shown itself, only a note that there is one; the other kinds show their
    // name from the list.
    line.sample->setText(line.line.kind == PageLine::FreeText ? "(自由記入)" : line.kind->currentText());
    line.sample->setFont(Fonts::toQFont(line.line.font));
    QPalette colors = line.sample->palette();
    colors.setColor(QPalette::WindowText, Fonts::color(line.line.font.Color));
    line.sample->setPalette(colors);
}

void HeaderFooterTab::chooseKind(Line& line) {
    line.line.kind = line.kind->currentIndex();
    if (line.line.kind == PageLine::FreeText) {
        NameDialog dialog(this, line.name + "の入力", line.name + "へ表示する内容を入力してください。");
        dialog.setMaxLength(longestText);
        dialog.setText(line.line.freeText);
        // Cancelling keeps the earlier text, but the kind stays changed. With an empty text
        // nothing will be printed.
        if (dialog.exec() == QDialog::Accepted) line.line.freeText = dialog.text();
    }
    showSample(line);
}

void HeaderFooterTab::chooseFont(Line& line) {
    QDialog dialog(this);
    dialog.setWindowTitle(line.name + "のフォント");
    auto* page = new FontPage({line.name}, false);
    page->setFonts({line.line.font});
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    auto* layout = new QVBoxLayout(&dialog);
    layout->addWidget(page);
    layout->addWidget(buttons);
    if (dialog.exec() != QDialog::Accepted) return;
    // The page was given one font, so its first one is the answer. Until here the line is
    // untouched, and cancelling leaves it so.
    line.line.font = page->contents().first();
    showSample(line);
}

void HeaderFooterTab::checkPosition(Line& line) {
    // Only an owner that sets "margins" gets the check; without it there is nothing to compare
    // with.
    if (!margins) return;
    // The line is told by its address, so this needs the member itself and not a copy.
    const bool isHeader = &line == &m_header;
    const double margin = isHeader ? margins().first : margins().second;
    // Exactly on the margin is accepted: with 15 mm of room a position of 15 passes, and 16 asks.
    if (line.position->value() <= margin) return;
    const QString question = isHeader
                                 ? "ヘッダーの位置が上の余白より低くなるので、ヘッダー文字が写真に重なる\n"
                                   "可能性があります。よろしいですか？"
                                 : "フッターの位置が下の余白より高くなるので、フッター文字が写真に重なる\n"
                                   "可能性があります。よろしいですか？";
    const auto answer = Messages::show(window(), {question, window()->windowTitle(), QMessageBox::Warning,
                                                  QMessageBox::Ok | QMessageBox::Cancel});
    if (answer == QMessageBox::Ok) return;
    // Cancelling sets 10 mm, not the value from before the change, and puts the user back into the
    // box.
    line.position->show(10);
    line.position->setFocus();
}
