/*
 * Finds out what font traits the selected letters share and offers the tools that change them. A
 * FontTraits works in both directions: an empty member means mixed letters when it was read, and
 * "leave alone" when it is applied. FontBar edits no text itself: it asks m_selected for the
 * present state and sends each change out through the signal chosen. Commands arrive in run,
 * picked or typed entries in takeText. Toggles and lists then call update, which asks m_selected
 * again, so the tools show what became of the change.
 */
#include "FontBar.h"

#include "Icons.h"
#include "Messages.h"
#include "RichText.h"
#include "Text.h"
#include "basComboBox.h"
#include "mdlLXFont.h"

#include <QComboBox>
#include <QLineEdit>
#include <QMenu>
#include <QPainter>
#include <QTextEdit>
#include <QToolBar>

#include <cmath>

// --- what letters have in common -----------------------------------------------------------------------

FontTraits FontTraits::of(const CFont& font) {
    return {font.Name, font.Size, font.Bold, font.Italic, font.Underline, font.Color};
}

FontTraits FontTraits::of(const QTextEdit& box) {
    return of(box.textCursor());
}

// Steps through the selection position by position. For one from 3 to 6 it looks at 4, 5 and 6,
// which stand behind its three letters. Without a selection the cursor's own format counts.
FontTraits FontTraits::of(const QTextCursor& selection) {
    const auto traits = [&](const QTextCharFormat& format) {
        return of(RichText::fontOf(format, *selection.document()));
    };
    QTextCursor cursor = selection;
    if (!cursor.hasSelection()) return traits(cursor.charFormat());
    // Both ends must be read before setPosition, which drops the selection of this copy.
    const int end = cursor.selectionEnd();
    int position = cursor.selectionStart() + 1;
    cursor.setPosition(position); // the format of the letter before it
    QTextCharFormat last = cursor.charFormat();
    FontTraits common = traits(last);
    while (++position <= end) {
        cursor.setPosition(position);
        // Within a run of equal format nothing new can come up, so fontOf is spared.
        if (cursor.charFormat() == last) continue;
        last = cursor.charFormat();
        common.keepCommon(traits(last));
    }
    return common;
}

// Once emptied, a trait stays empty, whatever follows: sizes 10, 12, 10 give 10, then nothing, and
// nothing again, since an empty optional never equals a value.
void FontTraits::keepCommon(const FontTraits& other) {
    const auto keep = [](auto& mine, const auto& theirs) {
        if (mine != theirs) mine.reset();
    };
    keep(name, other.name);
    keep(size, other.size);
    keep(bold, other.bold);
    keep(italic, other.italic);
    keep(underline, other.underline);
    keep(color, other.color);
}

// Traits that aren't given fall back to the font's own values. Strikethrough is no trait and so
// stays as it is.
void FontTraits::applyTo(CFont& font) const {
    font.Name = name.value_or(font.Name);
    font.Size = size.value_or(font.Size);
    font.Bold = bold.value_or(font.Bold);
    font.Italic = italic.value_or(font.Italic);
    font.Underline = underline.value_or(font.Underline);
    font.Color = color.value_or(font.Color);
}

// Holds just the properties that were given. Merging overwrites what a format sets and keeps the
// rest, so setting a default here would wipe out that property in the text.
static QTextCharFormat formatOf(const FontTraits& change) {
    QTextCharFormat format;
    if (change.name) format.setFontFamilies(Fonts::families(*change.name));
    if (change.size) format.setFontPointSize(*change.size);
    if (change.bold) format.setFontWeight(*change.bold ? QFont::Bold : QFont::Normal);
    if (change.italic) format.setFontItalic(*change.italic);
    if (change.underline) format.setFontUnderline(*change.underline);
    if (change.color) format.setForeground(Fonts::color(*change.color));
    return format;
}

// Without a selection this sets the format of what is typed next.
void FontTraits::applyTo(QTextEdit& box) const {
    box.mergeCurrentCharFormat(formatOf(*this));
}

void FontTraits::applyTo(QTextCursor& cursor) const {
    cursor.mergeCharFormat(formatOf(*this));
}

// --- the tools -----------------------------------------------------------------------------------------

static constexpr struct {
    const char* id;
    const char* caption;
    unsigned color; // red in the lowest byte
} colors[] = {
    {"FONT_COLOR_BLACK", "黒", 0x000000},
    {"FONT_COLOR_WHITE", "白", 0xffffff},
    {"FONT_COLOR_BLUE", "青", 0xff0000},
    {"FONT_COLOR_CYAN", "水色", 0xffff00},
    {"FONT_COLOR_GREEN", "緑", 0x00ff00},
    {"FONT_COLOR_YELLOW", "黄", 0x00ffff},
    {"FONT_COLOR_RED", "赤", 0x0000ff},
    {"FONT_COLOR_MAGENTA", "赤紫", 0xff00ff},
    {"FONT_COLOR_GRAY", "灰色", 0x808080},
    {"FONT_COLOR_DARK_BLUE", "濃い青", 0x800000},
    {"FONT_COLOR_DARK_CYAN", "濃い水色", 0x808000},
    {"FONT_COLOR_DARK_GREEN", "濃い緑", 0x008000},
    {"FONT_COLOR_DARK_YELLOW", "濃い黄", 0x008080},
    {"FONT_COLOR_DARK_RED", "濃い赤", 0x000080},
    {"FONT_COLOR_DARK_MAGENTA", "濃い赤紫", 0x800080},
};

static QIcon colorIcon(unsigned color) {
    QPixmap picture(16, 16);
    picture.fill(Fonts::color(color));
    // The outline reaches one pixel beyond the given width, so 15 puts its far side on pixel 15,
    // the last of 16.
    QPainter(&picture).drawRect(0, 0, 15, 15);
    return picture;
}

// A letter over a line of the colour.
static QIcon letterIcon(unsigned color) {
    QPixmap picture = Icons::get("text-color").pixmap(48, 48);
    QPainter painter(&picture);
    painter.setPen(QPen(QColor(63, 79, 96), 2));
    painter.setBrush(Fonts::color(color));
    painter.drawRect(8, 36, 32, 8);
    // The painter would otherwise live until after the picture has been turned into the icon.
    painter.end();
    return picture;
}

// Pairs a command with the trait it switches, so that run and update can each treat all three in
// one loop.
static constexpr struct {
    const char* id;
    std::optional<bool> FontTraits::*trait;
} toggles[] = {
    {"FONT_BOLD", &FontTraits::bold},
    {"FONT_ITALIC", &FontTraits::italic},
    {"FONT_UNDERLINE", &FontTraits::underline},
};

QList<CommandBars::Command> FontBar::commands() {
    constexpr auto Toggle = CommandBars::Toggle;
    QList<CommandBars::Command> list{
        {"FONT_BOLD", "太字", {}, "bold", {}, Toggle},
        {"FONT_ITALIC", "斜体", {}, "italic", {}, Toggle},
        {"FONT_UNDERLINE", "下線", {}, "underline", {}, Toggle},
        {"FONT_COLOR", "色(&R)", {}, "text-color"},
    };
    // Each colour is a command of its own, whose id run looks up in the same table.
    for (const auto& color : colors)
        list << CommandBars::Command{color.id, color.caption};
    return list;
}

QString FontBar::colorCommands() {
    QStringList ids;
    for (const auto& color : colors)
        ids << color.id;
    return ids.join(' ');
}

static double readSize(const QString& text, QString& problem) {
    const double size = std::round(text.toDouble());
    if (size < 3 || size > 72) problem = "フォントサイズは 3 ～ 72 の範囲にしてください";
    return size;
}

FontBar::FontBar(CommandBars* bars, Selected selected, QWidget* window)
    : QObject(window),
      m_bars(bars),
      m_selected(std::move(selected)),
      m_readSize(readSize),
      m_names(new QComboBox(window)),
      m_sizes(new QComboBox(window)) {
    for (const auto& color : colors)
        bars->setIcon(color.id, colorIcon(color.color));
    // Gives the button its first icon, in the colour that m_color starts with.
    keepColor(m_color);
    // The half of the button that doesn't open the menu is a command like the others.
    if (const QAction* button = bars->action("FONT_COLOR"); button && button->menu())
        connect(button, &QAction::triggered, bars, [bars] { emit bars->run("FONT_COLOR"); });

    const auto names = mdlLXFont::GetScreenFonts();
    for (int i = 0; i < names->Count(); ++i)
        m_names->addItem(names->Item(i));
    const auto sizes = mdlLXFont::GetStdFontSizes();
    for (int i = 0; i < sizes->Count(); ++i)
        m_sizes->addItem(sizes->Item(i));
    const auto setUp = [this](QComboBox* list, int width, const QString& tip) {
        basComboBox::MakeEditable(list);
        list->setEditText({}); // not typed by the user
        // The Tab key passes the lists by.
        list->setFocusPolicy(Qt::ClickFocus);
        list->setMaxVisibleItems(15);
        list->setMinimumContentsLength(1);
        list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        list->setFixedWidth(width);
        list->setToolTip(tip);
        // Picking an entry or pressing Return takes the text even if it wasn't modified. Only a
        // refused one keeps the focus from going back to the text.
        const auto choose = [this, list] {
            if (takeText(list)) emit listLeft();
        };
        connect(list, &QComboBox::activated, this, choose);
        connect(list->lineEdit(), &QLineEdit::returnPressed, this, choose);
        // Whoever goes elsewhere isn't brought back.
        basComboBox::KeepTypedNames(list);
        // Return sends this signal too, after returnPressed. By then takeText has cleared the
        // modified mark, so take doesn't apply the same text twice.
        connect(list->lineEdit(), &QLineEdit::editingFinished, this, &FontBar::take);
    };
    setUp(m_names, 130, "フォント名");
    setUp(m_sizes, 52, "フォントサイズ");
}

void FontBar::addLists(QToolBar* bar) {
    // Null for an empty bar, where insertWidget then appends. Both lists go before the same
    // action, which puts the names ahead of the sizes.
    QAction* first = bar->actions().value(0);
    bar->insertWidget(first, m_names);
    bar->insertWidget(first, m_sizes);
}

// The focus may be in a part of a list, such as its line edit, so children count as well.
bool FontBar::isList(const QWidget* widget) const {
    return widget == m_names || widget == m_sizes || m_names->isAncestorOf(widget) ||
           m_sizes->isAncestorOf(widget);
}

bool FontBar::run(const QString& command) {
    for (const auto& [id, trait] : toggles) {
        if (command != id) continue;
        FontTraits change;
        // Mixed letters count as off: the first press makes them all bold, the second none.
        change.*trait = !(m_selected().value_or(FontTraits()).*trait).value_or(false);
        emit chosen(change);
        update();
        return true;
    }
    if (!command.startsWith(u"FONT_COLOR")) return false;
    for (const auto& color : colors)
        if (command == color.id) keepColor(color.color);
    // The bare FONT_COLOR matches no entry of the table, so it gives the colour kept from the last
    // choice.
    emit chosen({.color = m_color});
    return true;
}

// The icon must change along with m_color, as it tells the user which colour a click on the button
// gives.
void FontBar::keepColor(unsigned color) {
    m_color = color;
    m_bars->setIcon("FONT_COLOR", letterIcon(color));
}

// Passes over a list without typed text. Taking that too would give its shown name or size to the
// selection though the user changed nothing.
void FontBar::take() {
    for (QComboBox* list : {m_names, m_sizes})
        if (list->lineEdit()->isModified()) takeText(list);
}

bool FontBar::takeText(QComboBox* list) {
    list->lineEdit()->setModified(false); // a message takes the focus, and might bring us here again
    const QString text = list->currentText().trimmed();
    QString problem;
    // An unknown name raises no problem: setName drops it, and update brings back the name of the
    // selection.
    list == m_names ? setName(text) : setSize(text, problem);
    // Comes before the message, so the refused text is already replaced when the user reads it.
    // This works because the modified mark is cleared above: update doesn't touch a modified
    // field.
    update();
    if (!problem.isEmpty()) Messages::refuse(list, problem, m_sizeTitle);
    return problem.isEmpty();
}

void FontBar::setName(const QString& text) {
    const int place = m_names->findText(text, Qt::MatchFixedString); // in any letter case
    // Sends the name as the list spells it, not as it was typed.
    if (place >= 0) emit chosen({.name = m_names->itemText(place)});
}

// The offered sizes are just suggestions. What may be typed is decided by the reader alone, so the
// two should be changed together.
void FontBar::setSizes(const QStringList& offered, SizeReader read, const QString& title) {
    m_readSize = std::move(read);
    m_sizeTitle = title;
    m_sizes->clear();
    m_sizes->addItems(offered);
}

void FontBar::setSize(const QString& text, QString& problem) {
    const double size = m_readSize(Text::toKeys(text), problem);
    if (problem.isEmpty()) emit chosen({.size = size});
}

void FontBar::update() {
    const std::optional<FontTraits> selected = m_selected();
    m_bars->enable("FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR", selected.has_value());
    m_names->setEnabled(selected.has_value());
    m_sizes->setEnabled(selected.has_value());
    // The disabled lists and buttons keep showing what they showed last.
    if (!selected) return;
    const auto show = [](QComboBox* list, const QString& text) { // not over what the user types or selects
        // The index has to fit as well as the text. For a size that isn't offered, findText gives
        // -1, and the field counts as shown if its index is -1, too.
        const bool isShown = list->currentText() == text && list->currentIndex() == list->findText(text);
        if (!isShown && !list->lineEdit()->isModified()) basComboBox::SetComboText(list, text);
    };
    // Mixed names or sizes leave their field empty.
    show(m_names, selected->name.value_or(QString()));
    show(m_sizes, selected->size ? QString::number(*selected->size) : QString());
    for (const auto& [id, trait] : toggles)
        m_bars->setPressed(id, (*selected.*trait).value_or(false));
}
