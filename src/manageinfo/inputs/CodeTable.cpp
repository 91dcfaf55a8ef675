/*
 * Keeps a list of codes in a grid whose column 1 is the only one that can be edited. For banks and
 * lines, column 2 shows the meaning, looked up again after each edit and each load. Clicks, double
 * clicks and keys that land elsewhere are led to column 1. What is typed or chosen passes through
 * the host's conversion, and codes() reads the grid back without its blank rows.
 */
#include "CodeTable.h"

#include "FlexGrid.h"
#include "InputHost.h"
#include "RouteRecord.h"
#include "Text.h"
#include "basIMEMode.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QKeyEvent>

namespace {

// The code is what is stored, the second text stands in the drop-down list, the third in the
// meaning column.
struct Side {
    const char *code, *offered, *shown;
};
// One of them is spelled in two ways, as the standards have it.
constexpr Side Sides[] = {{"01", "左岸", "左岸"},     {"02", "右岸", "右岸"},
                          {"03", "中洲", "中州"},     {"10", "上り線", "上り線"},
                          {"20", "下り線", "下り線"}, {"30", "上下線共通", "上下線共通"},
                          {"00", "不明", "不明"},     {"99", "その他", "その他"}};

// An empty cell must stay empty, because 00 is a code with a meaning of its own.
QString twoDigits(const QString& code) {
    return code.isEmpty() ? code : paddedNumber(code, 2);
}

} // namespace

CodeTable::CodeTable(Kind kind, InputHost& host, QWidget* parent)
    : RowTable(kind == Rivers ? "vfaKasenCode" : "vfaLRCode",
               kind == Rivers ? "cmdAddKasenCode" : "cmdAddLRCode",
               kind == Rivers ? "cmdDelKasenCode" : "cmdDelLRCode", parent),
      m_kind(kind) {
    basIMEMode::SetIMEMode(m_grid, basIMEMode::Closed);
    // Inside the class the plain name Sides means the kind; the array of codes needs the leading
    // colons.
    if (kind == CodeTable::Sides) {
        GridChoices choices{{}, true};
        for (const Side& side : ::Sides)
            choices.texts << QString("%1 %2").arg(side.code, side.offered);
        m_grid->setColumnCount(3);
        m_grid->setColumnWidth(1, 56);
        m_grid->setChoices(FlexGrid::All, 1, choices);
    }
    connect(m_grid, &FlexGrid::editStarting, this,
            [](int, int column, bool& refuse) { refuse = column != 1; });
    connect(m_grid, &FlexGrid::cellClicked, this, [this](int row, int column) {
        if (column > 1) m_grid->setCurrentCell(row, 1); // where an input method can write
    });
    // edit() moves to column 1 first, since editing is refused in the others.
    connect(m_grid, &FlexGrid::cellDoubleClicked, this, [this](int, int column) {
        if (column != 1) edit();
    });
    // The column is only 56 wide, too narrow for a code with its name, so the opened list gets a
    // width of its own.
    connect(m_grid, &FlexGrid::editorOpened, this, [](int, int, QWidget* editor) {
        if (auto* list = qobject_cast<QComboBox*>(editor)) list->view()->setMinimumWidth(120);
    });
    // The host is held by reference and must live as long as this table. A chosen "03 中洲" is cut
    // at the blank to 03.
    connect(m_grid, &FlexGrid::validating, this, [&host, kind](int, int, QString& text, bool&) {
        const QString code = Text::toKeys(text);
        if (kind == Rivers)
            text = host.convert(code, 1, 10);
        else
            text = host.convert(code.section(' ', 0, 0), 1, 2); // without the name of a chosen code
    });
    connect(m_grid, &FlexGrid::cellEdited, this, &CodeTable::showMeaning);
    setCodes({});
}

// Keeps the order of the rows and any duplicates. There may be fewer codes than rows.
QStringList CodeTable::codes() const {
    QStringList codes;
    for (int row = 0; row < m_grid->rowCount(); ++row) {
        const QString code = m_grid->text(row, 1).trimmed();
        if (!code.isEmpty()) codes << (m_kind == Rivers ? code : twoDigits(code));
    }
    return codes;
}

// Codes go in as given; those of banks and lines get their two digits only when looked up or read
// back.
void CodeTable::setCodes(const QStringList& codes) {
    setDataRows(int(codes.size()));
    for (int row = 0; row < codes.size(); ++row) {
        m_grid->setText(row, 1, codes[row]);
        showMeaning(row);
    }
    refresh();
}

// An unknown code gives an empty meaning, which also wipes the one of the code before it.
void CodeTable::showMeaning(int row) {
    if (m_kind == Rivers) return;
    const QString code = twoDigits(m_grid->text(row, 1));
    QString meaning;
    for (const Side& side : ::Sides)
        if (code == side.code) meaning = side.shown;
    m_grid->setText(row, 2, meaning);
}

void CodeTable::edit() {
    m_grid->setCurrentCell(m_grid->currentRow(), 1);
    m_grid->startEdit();
}

// True means that the key is dealt with, false that the grid goes on with it. The read-only test
// comes first so that Delete can't remove a row then.
bool CodeTable::keyPressed(QKeyEvent* event) {
    if (isReadOnly()) return RowTable::keyPressed(event);
    if (event->key() == Qt::Key_Delete && !event->modifiers()) return removeCurrentRow(), true;
    if (m_kind == Rivers || event->text().isEmpty()) return RowTable::keyPressed(event);

    // Banks and lines are typed as digits or chosen.
    const QChar typed = event->text()[0];
    const bool hasEndedEdit = !event->spontaneous(); // such a key comes from the grid
    // A Return passed on by the grid after it has ended an edit must not open the next one at
    // once.
    if (typed == ' ' || (typed == '\r' && !hasEndedEdit)) return edit(), true;
    if (typed.isDigit()) {
        m_grid->setCurrentCell(m_grid->currentRow(), 1);
        return false; // the grid goes on with it
    }
    // Other printable characters are swallowed, so a letter can't begin an edit; control
    // characters such as Tab go to the base class.
    return typed.isPrint() || RowTable::keyPressed(event);
}
