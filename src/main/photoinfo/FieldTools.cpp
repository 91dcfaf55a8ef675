#include "FieldTools.h"

#include "ItemBox.h"
#include "KanriPane.h"
#include "Messages.h"
#include "mdlLXFont.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QMimeData>
#include <QPainter>
#include <QToolBar>

#include <cmath>
#include <optional>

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
    QPainter(&picture).drawRect(0, 0, 15, 15);
    return picture;
}

QList<CommandBars::Command> FieldTools::commands() {
    constexpr auto Toggle = CommandBars::Toggle;
    QList<CommandBars::Command> list{
        {"EDIT_CUT", "切り取り(&T)", {}, "cut"},
        {"EDIT_COPY", "コピー(&C)", {}, "copy"},
        {"EDIT_PASTE", "貼り付け(&P)", {}, "paste"},
        {"EDIT_DELETE", "削除(&D)", {}, "delete"},
        {"EDIT_SELALL", "すべて選択(&A)", {}, "select-all"},
        {"FONT_BOLD", "太字", {}, "bold", {}, Toggle},
        {"FONT_ITALIC", "斜体", {}, "italic", {}, Toggle},
        {"FONT_UNDERLINE", "下線", {}, "underline", {}, Toggle},
        {"FONT_COLOR", "色(&R)", {}, "text-color"},
    };
    for (const auto& color : colors)
        list << CommandBars::Command{color.id, color.caption};
    return list;
}

QString FieldTools::colorCommands() {
    QStringList ids;
    for (const auto& color : colors)
        ids << color.id;
    return ids.join(' ');
}

FieldTools::FieldTools(CommandBars* bars, KanriPane* values, QWidget* window)
    : QObject(window),
      m_bars(bars),
      m_values(values),
      m_window(window),
      m_names(new QComboBox),
      m_sizes(new QComboBox) {
    for (const auto& color : colors)
        bars->setIcon(color.id, colorIcon(color.color));

    const auto names = mdlLXFont::GetScreenFonts();
    for (int i = 0; i < names->Count(); ++i)
        m_names->addItem(names->Item(i));
    const auto sizes = mdlLXFont::GetStdFontSizes();
    for (int i = 0; i < sizes->Count(); ++i)
        m_sizes->addItem(sizes->Item(i));
    for (QComboBox* list : {m_names, m_sizes}) {
        list->setEditable(true);
        list->clearEditText();
        list->setInsertPolicy(QComboBox::NoInsert);
        list->setFocusPolicy(Qt::ClickFocus);
        list->setMaxVisibleItems(15);
        list->setMinimumContentsLength(1);
        list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    }
    m_names->setFixedWidth(130);
    m_names->setToolTip("フォント名");
    m_sizes->setFixedWidth(52);
    m_sizes->setToolTip("フォントサイズ");
    const auto connectList = [this](QComboBox* list, void (FieldTools::*apply)(const QString&)) {
        const auto choose = [this, list, apply] { (this->*apply)(list->currentText().trimmed()); };
        connect(list, &QComboBox::activated, this, choose);
        connect(list->lineEdit(), &QLineEdit::returnPressed, this, choose);
    };
    connectList(m_names, &FieldTools::setName);
    connectList(m_sizes, &FieldTools::setSize);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) { focusMoved(now); });
}

void FieldTools::addFontLists(QToolBar* bar) {
    QAction* first = bar->actions().value(0);
    bar->insertWidget(first, m_names);
    bar->insertWidget(first, m_sizes);
}

// The lists of fonts take the focus for a while: what they change is the field before.
void FieldTools::focusMoved(QWidget* to) {
    if (!to || to->window() != m_window || m_names->isAncestorOf(to) || m_sizes->isAncestorOf(to) ||
        to == m_names || to == m_sizes)
        return;
    m_box = qobject_cast<ItemBox*>(to);
    m_inTable = to == m_values->vfaGrid;
}

bool FieldTools::run(const QString& command) {
    if (command.startsWith("FONT_COLOR_")) {
        for (const auto& color : colors)
            if (command == color.id) setColor(color.color);
        return true;
    }
    if (command.startsWith("FONT_")) return toggle(command), true;
    return runEdit(command);
}

bool FieldTools::runEdit(const QString& command) {
    FlexGrid* grid = m_values->vfaGrid;
    const struct {
        const char* id;
        std::function<void()> inText, inTable;
    } commands[] = {
        {"EDIT_CUT", [&] { m_box->cut(); },
         [&] {
             grid->copy();
             m_values->deleteSelection();
         }},
        {"EDIT_COPY", [&] { m_box->copy(); }, [&] { grid->copy(); }},
        {"EDIT_PASTE", [&] { m_box->paste(); }, [&] { m_values->paste(); }},
        {"EDIT_DELETE", [&] { m_box->deleteSelection(); }, [&] { m_values->deleteSelection(); }},
        {"EDIT_SELALL", [&] { m_box->selectAll(); }, [&] { grid->selectAll(); }},
    };
    for (const auto& [id, inText, inTable] : commands) {
        if (command != id) continue;
        if (m_box) inText();
        if (m_inTable) inTable();
        return true;
    }
    return false;
}

// --- fonts -----------------------------------------------------------------------------------------------

// What all selected letters have in common; nothing when they differ.
template <typename Get>
static auto common(const ItemBox& box, Get get) -> std::optional<decltype(get(QTextCharFormat()))> {
    QTextCursor cursor = box.textCursor();
    if (!cursor.hasSelection()) return get(box.currentCharFormat());
    const int end = cursor.selectionEnd();
    int position = cursor.selectionStart() + 1;
    cursor.setPosition(position); // the format of the letter before it
    const auto first = get(cursor.charFormat());
    while (++position <= end) {
        cursor.setPosition(position);
        if (get(cursor.charFormat()) != first) return {};
    }
    return first;
}

static bool isBold(const QTextCharFormat& format) {
    return format.fontWeight() >= QFont::DemiBold;
}
static bool isItalic(const QTextCharFormat& format) {
    return format.fontItalic();
}
static bool isUnderlined(const QTextCharFormat& format) {
    return format.fontUnderline();
}

void FieldTools::changeFont(const QTextCharFormat& inText, const std::function<void(CFont&)>& inTable) {
    if (m_inTable) return m_values->changeFont(inTable);
    if (!m_box || !m_box->acceptRichText()) return;
    m_box->mergeCurrentCharFormat(inText);
    m_box->save();
}

void FieldTools::toggle(const QString& command) {
    const bool inText = m_box != nullptr;
    const CFont cell = m_values->selectedFont();
    QTextCharFormat format;
    if (command == u"FONT_BOLD") {
        const bool on = inText ? !common(*m_box, isBold).value_or(false) : !cell.Bold;
        format.setFontWeight(on ? QFont::Bold : QFont::Normal);
        changeFont(format, [on](CFont& font) { font.Bold = on; });
    } else if (command == u"FONT_ITALIC") {
        const bool on = inText ? !common(*m_box, isItalic).value_or(false) : !cell.Italic;
        format.setFontItalic(on);
        changeFont(format, [on](CFont& font) { font.Italic = on; });
    } else if (command == u"FONT_UNDERLINE") {
        const bool on = inText ? !common(*m_box, isUnderlined).value_or(false) : !cell.Underline;
        format.setFontUnderline(on);
        changeFont(format, [on](CFont& font) { font.Underline = on; });
    }
    showFont();
}

void FieldTools::setColor(unsigned color) {
    QTextCharFormat format;
    format.setForeground(Fonts::color(color));
    changeFont(format, [color](CFont& font) { font.Color = color; });
}

void FieldTools::setName(const QString& text) {
    const int place = m_names->findText(text, Qt::MatchFixedString);
    if (place >= 0) {
        const QString name = m_names->itemText(place);
        QTextCharFormat format;
        format.setFontFamilies(Fonts::families(name));
        changeFont(format, [name](CFont& font) { font.Name = name; });
    }
    showFont();
    if (m_box) m_box->setFocus();
}

void FieldTools::setSize(const QString& text) {
    const int size = int(std::lround(text.toDouble()));
    if (size < 3 || size > 72) {
        Messages::warn(m_window, "フォントサイズは 3 ～ 72 の範囲にしてください", "フォント");
    } else {
        QTextCharFormat format;
        format.setFontPointSize(size);
        changeFont(format, [size](CFont& font) { font.Size = size; });
    }
    showFont();
    if (m_box) m_box->setFocus();
}

void FieldTools::showFont() {
    if (!m_inTable && (!m_box || !m_box->acceptRichText())) return;
    const CFont cell = m_values->selectedFont();
    const auto size = [](double points) { return points > 0 ? QString::number(points) : QString(); };
    const auto name = [](const QTextCharFormat& format) { return format.font().family(); };
    const auto points = [](const QTextCharFormat& format) { return format.fontPointSize(); };
    m_names->setEditText(m_inTable ? cell.Name : common(*m_box, name).value_or(QString()));
    m_sizes->setEditText(size(m_inTable ? cell.Size : common(*m_box, points).value_or(0)));
    m_bars->setPressed("FONT_BOLD", m_inTable ? cell.Bold : common(*m_box, isBold).value_or(false));
    m_bars->setPressed("FONT_ITALIC", m_inTable ? cell.Italic : common(*m_box, isItalic).value_or(false));
    m_bars->setPressed("FONT_UNDERLINE",
                       m_inTable ? cell.Underline : common(*m_box, isUnderlined).value_or(false));
}

void FieldTools::update(bool canEdit) {
    const bool isOpen = canEdit && (m_inTable || (m_box && !m_box->isReadOnly()));
    const bool isSelected = m_inTable || (m_box && m_box->textCursor().hasSelection());
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();
    const bool hasFonts = canEdit && (m_inTable || (m_box && m_box->acceptRichText()));
    m_bars->enable("EDIT_CUT EDIT_DELETE", isOpen && isSelected);
    m_bars->setEnabled("EDIT_COPY", isSelected);
    m_bars->setEnabled("EDIT_PASTE", isOpen && clipboard && clipboard->hasText());
    m_bars->setEnabled("EDIT_SELALL", m_inTable || m_box);
    m_bars->enable("FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR", hasFonts);
    m_names->setEnabled(hasFonts);
    m_sizes->setEnabled(hasFonts);
    if (hasFonts) showFont();
}
