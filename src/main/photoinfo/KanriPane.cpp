/*
 * Keeps the management values of one photo in two forms, a grid and a rich text, and carries
 * changes from one to the other. showPhoto() fills both. Edits of the grid set m_edited and
 * request a deferred saveTable(), which merges them with the rows stored meanwhile, writes them in
 * a transaction and then renews the text if that was the table's own. Edits, merges and the
 * question whether the text follows the table are all measured against m_saved. The grid holds the
 * cell texts and m_fonts the fonts, so table() puts both together.
 */
#include "KanriPane.h"

#include "CopiedText.h"
#include "Deferred.h"
#include "Failure.h"
#include "ItemBox.h"
#include "JobSession.h"
#include "Masters.h"
#include "MergedList.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "Text.h"
#include "TextBox.h"
#include "WheelGuard.h"
#include "WordLists.h"
#include "basErrTrap.h"
#include "basFlexGrid.h"
#include "basIMEMode.h"
#include "frmConfirmConv.h"
#include "mdlKanriGridMain.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"
#include "mdlStringConvMsg.h"

#include <QApplication>
#include <QFontInfo>
#include <QKeyEvent>
#include <QSignalBlocker>
#include <QTabBar>
#include <QVBoxLayout>

#include <algorithm>

// ItemBox holds its field by reference, so this needs to live as long as the program does.
static constexpr PhotoField textField = {PhotoItem::KanriText, "rtfKanri", 0, PhotoField::Rich, u""};
// Without the header. growTo() gives longer tables three spare rows instead.
static constexpr int usualRows = 20;
static constexpr int usualRowHeight = 17;
static const QString title = QStringLiteral("写真情報");

namespace {

// What a grid column shows, as pointers to members: one entry serves to read a value, to write it
// back and to find the column's font in a KanriTable.
struct Column {
    const char16_t* caption;
    QString PicInfo3KanriRow::*value;
    CFont KanriTable::*font;
    Qt::Alignment alignment;
};

constexpr Column item = {u"項目名", &PicInfo3KanriRow::Komoku, &KanriTable::FontKomoku, Qt::AlignLeft};
constexpr Column design = {u"設計値", &PicInfo3KanriRow::Sekkei, &KanriTable::FontSekkei, Qt::AlignRight};
constexpr Column measured = {u"実測値", &PicInfo3KanriRow::Jissoku, &KanriTable::FontJissoku, Qt::AlignRight};

// Column 0 is fixed and bears the row numbers, so the values start here.
constexpr int itemColumn = 1;

} // namespace

// The child widgets are made without a parent: adding them to the layout makes them children of
// this pane, which then deletes them.
KanriPane::KanriPane(JobSession& session, QWidget* parent)
    : QWidget(parent),
      tabKanri(new QTabBar),
      vfaGrid(new FlexGrid),
      rtfKanri(new ItemBox(session, textField)),
      m_session(session),
      m_saveLater(std::make_unique<Deferred>([this] {
          // Nothing is lost by skipping: the end of the editing requests the save again as long as
          // m_edited is set.
          if (!vfaGrid->isEditing()) saveTable(); // whoever types on isn't interrupted
      })) {
    // The tabs have to be added in the order of the enum Tab, since their indexes are compared
    // with Table and Text.
    tabKanri->addTab("施工管理値(表)");
    tabKanri->addTab("施工管理値(文字)");
    tabKanri->setTabToolTip(Text, "印刷、XML に使用する文字を設定します");
    tabKanri->setExpanding(false);
    tabKanri->setObjectName("tabKanriTabs");
    tabKanri->setFocusPolicy(Qt::NoFocus); // leads into its values
    rtfKanri->setEnterBreaksLine(true);
    rtfKanri->hide();

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(tabKanri);
    layout->addWidget(vfaGrid, 1);
    layout->addWidget(lblOwnText);
    layout->addWidget(rtfKanri, 1);
    lblOwnText->setWordWrap(true);
    lblOwnText->hide();

    WheelGuard::guard(tabKanri);
    initGrid();
    // Connected only after the tabs are there: the first one added already emits currentChanged,
    // and tabChanged() would save and show a form in a pane that is half built.
    connect(tabKanri, &QTabBar::currentChanged, this, &KanriPane::tabChanged);
    connect(rtfKanri, &ItemBox::saved, this, &KanriPane::saved);
    connect(rtfKanri, &TextBox::selectionChanged, this, &KanriPane::editStateChanged);
    connect(rtfKanri, &TextBox::currentCharFormatChanged, this, &KanriPane::editStateChanged);
    connect(vfaGrid, &FlexGrid::selectionChanged, this, &KanriPane::editStateChanged);
    connect(vfaGrid, &FlexGrid::editorOpened, this, &KanriPane::editStateChanged);
    connect(vfaGrid, &FlexGrid::editEnded, this, &KanriPane::editStateChanged);
}

KanriPane::~KanriPane() {
    // This also ends the lambdas of initGrid(), as they were connected with this pane as their
    // context.
    vfaGrid->disconnect(this); // it goes after the members of this class
}

// The order of the values is that of the text, as the user chose it when the table was shown.
static const Column& columnAt(int column, bool isMeasuredFirst) {
    if (column == itemColumn) return item;
    // With the measured value first, column 2 gives true == true, so measured, and column 3 false
    // == true, so design. With the design value first the two change places.
    return (column == 2) == isMeasuredFirst ? measured : design;
}

// --- the table -------------------------------------------------------------------------------------------

void KanriPane::initGrid() {
    vfaGrid->setObjectName("vfaGrid");
    vfaGrid->setColumnCount(4);
    vfaGrid->setRowCount(1);
    vfaGrid->setFixedRows(1);
    vfaGrid->setFixedColumns(1);
    vfaGrid->setRowHeight(FlexGrid::All, usualRowHeight);
    vfaGrid->setColumnWidth(0, 32);
    vfaGrid->setAlignment(FlexGrid::All, 0, Qt::AlignRight);
    vfaGrid->setResizing(FlexGrid::ResizeColumns);
    vfaGrid->setLastColumnExtends(true);
    vfaGrid->setEditable(true);
    vfaGrid->setAcceptDrops(true);
    basIMEMode::SetIMEMode(vfaGrid, basIMEMode::Closed);
    for (int column = itemColumn; column < 4; ++column) {
        vfaGrid->setColumnWidth(column, 74);
        if (column != itemColumn) vfaGrid->setFormat(column, mdlKanriGridMain::FormatValue);
    }

    connect(vfaGrid, &FlexGrid::keyPressing, this, [this](QKeyEvent* key) {
        const bool isEnter = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
        // From an empty row Tab goes on to the next field.
        const bool isBack = key->key() == Qt::Key_Backtab;
        if ((key->key() == Qt::Key_Tab || isBack) && isBlank(vfaGrid->currentRow())) {
            // True goes forward and false back, so Backtab leads to the field before.
            focusNextPrevChild(!isBack);
            key->accept();
        }
        if (isEnter) basFlexGrid::MoveToNextCell(*vfaGrid);
        if (key->matches(QKeySequence::Paste)) paste();
        if (isEnter || key->matches(QKeySequence::Paste)) key->accept();
    });
    // The list is read each time the grid gets the focus, so that words added since are offered,
    // too. When that fails, the choices are set all the same, but empty.
    connect(vfaGrid, &FlexGrid::focusChanged, this, [this](bool hasFocus) {
        if (!hasFocus) return;
        GridChoices words{{}, true};
        attempt([&] { words.texts = WordLists::read(Masters::get(Master::PicInfo), WordList::WordManaged); });
        vfaGrid->setChoices(FlexGrid::All, itemColumn, words);
    });
    // The text comes by reference: what conforming() returns takes the place of what was typed.
    connect(vfaGrid, &FlexGrid::validating, this,
            [this](int, int column, QString& text) { text = conforming(column, text); });
    connect(vfaGrid, &FlexGrid::cellEdited, this, &KanriPane::tableEdited);
    connect(vfaGrid, &FlexGrid::editEnded, this, [this] {
        if (m_edited) m_saveLater->request(); // also when this cell stayed as it was
    });
    connect(vfaGrid, &FlexGrid::dragStarting, this,
            [this](QMimeData* data) { data->setText(vfaGrid->clipText("\r\n")); });
    connect(vfaGrid, &FlexGrid::dragOver, this, [](FlexGrid::Drop& drop) {
        // Drags of the grid's own cells, those without text and those with a negative row keep the
        // action they came with.
        if (!drop.own && drop.data->hasText() && drop.row >= 0) drop.action = Qt::CopyAction;
    });
    connect(vfaGrid, &FlexGrid::dropped, this, &KanriPane::drop);
}

// Some empty rows always follow the last one.
void KanriPane::growTo(int rows) {
    // With 5 rows this is max(8, 20) + 1 = 21 grid rows, with 18 rows max(21, 20) + 1 = 22.
    const int wanted = std::max(rows + 3, usualRows) + vfaGrid->fixedRows();
    // The grid isn't made smaller here. showTable() cuts it down to the header first when it needs
    // that.
    if (vfaGrid->rowCount() >= wanted) return;
    vfaGrid->setRowCount(wanted);
    basFlexGrid::RenumberGridColumn(*vfaGrid, 0);
}

// Column 0 is left out, as its row number would make each row look filled. A cell with nothing but
// blanks counts as empty.
bool KanriPane::isBlank(int row) const {
    for (int column = itemColumn; column < vfaGrid->columnCount(); ++column)
        if (!vfaGrid->text(row, column).trimmed().isEmpty()) return false;
    return true;
}

void KanriPane::showTable(const KanriTable& table) {
    // Comes first, because columnAt() places captions, values and fonts by it. It then stays until
    // the next table is shown, so that table() reads the columns as they were filled.
    m_measuredFirst = mdlKanriGridMain::IsMeasuredFirst();
    vfaGrid->endEdit(false);
    // Down to the header, so that no text of the table before remains in rows that the new one
    // doesn't fill.
    vfaGrid->setRowCount(vfaGrid->fixedRows());
    growTo(int(table.KanriRows.size()));
    for (int column = itemColumn; column < vfaGrid->columnCount(); ++column) {
        const Column& shown = columnAt(column, m_measuredFirst);
        vfaGrid->setText(0, column, QString::fromUtf16(shown.caption));
        vfaGrid->setAlignment(FlexGrid::All, column, shown.alignment);
        for (int row = 0; row < table.KanriRows.size(); ++row)
            vfaGrid->setText(row + 1, column, table.KanriRows[row].*shown.value);
    }
    // From here on the rows live in the grid. m_fonts keeps the rest of the table, and table()
    // starts from it.
    m_fonts = table;
    m_fonts.KanriRows.clear();
    showFonts();
    vfaGrid->setCurrentCell(1, itemColumn);
}

// For a table that changed while the user was in it: showTable() alone would put him into the
// first cell.
void KanriPane::showAgain(const KanriTable& table) {
    const int row = vfaGrid->currentRow(), column = vfaGrid->currentColumn();
    showTable(table);
    // The new grid may be shorter: from row 30 he comes to row 20 when there are only 21 rows
    // left.
    vfaGrid->setCurrentCell(std::min(row, vfaGrid->rowCount() - 1), column);
}

// All rows get the same height, that of the largest font of the three columns.
void KanriPane::showFonts() {
    int height = std::max(usualRowHeight, fontMetrics().height());
    for (int column = itemColumn; column < vfaGrid->columnCount(); ++column) {
        const CFont& font = m_fonts.*columnAt(column, m_measuredFirst).font;
        const QFont shown = Fonts::toQFont(font);
        // QFontInfo also knows the pixels of a font that was set in points, where
        // QFont::pixelSize() gives -1. A font of 20 pixels makes rows of 24, one of 13 stays
        // within the usual 17.
        height = std::max(height, QFontInfo(shown).pixelSize() + 4);
        vfaGrid->setFont(FlexGrid::All, column, shown);
        // A Color of 0 takes the text colour of the palette, which also suits a dark theme.
        vfaGrid->setTextColor(FlexGrid::All, column,
                              font.Color ? Fonts::color(font.Color) : palette().color(QPalette::Text));
    }
    vfaGrid->setRowHeight(FlexGrid::All, height);
}

// Empty rows between others are kept, those at the end aren't.
KanriTable KanriPane::table() const {
    KanriTable table = m_fonts;
    // The header is counted, too: with 4 the rows 1 to 3 are read.
    const int used = basFlexGrid::GetUsedRowCount(*vfaGrid, itemColumn);
    for (int row = 1; row < used; ++row) {
        PicInfo3KanriRow values;
        for (int column = itemColumn; column < vfaGrid->columnCount(); ++column)
            values.*columnAt(column, m_measuredFirst).value = vfaGrid->text(row, column);
        table.KanriRows << values;
    }
    return table;
}

// Edited cells, deleted rows, drops and changed fonts all end here. saveTable() writes nothing
// unless m_edited is set.
void KanriPane::tableEdited() {
    m_edited = true;
    growTo(basFlexGrid::GetUsedRowCount(*vfaGrid, itemColumn));
    m_saveLater->request();
}

// True also when there was nothing to save. After a failure m_edited stays set, so that the next
// call tries again.
bool KanriPane::saveTable() {
    // Has to come before the test of m_edited: a cell that is still open may hand over its text
    // only now, and set it through tableEdited(). The request made there is dropped by the cancel
    // that follows.
    vfaGrid->endEdit();
    m_saveLater->cancel();
    if (!m_edited || !m_photo || !m_session.isOpen()) return true;
    KanriTable now = table();
    // Made before the write, as it notes the present words of the captions. Its destructor
    // compares them with the new ones when this function ends.
    const OwnCaptions captions(m_session.database(), {m_photo});
    // Both are asked while m_saved is still the old table; later the text couldn't be recognised
    // as having come from it. Rows that were read from the text equal m_saved without being
    // stored, so m_isFromText makes them new.
    const bool isNew = m_isFromText || now != m_saved, followed = isTextOfTable(m_saved) || isTextBehind();
    if (isNew && !basErrTrap::reported([&] {
            ProjectDatabase& job = m_session.database();
            JobTransaction transaction(job);
            // Read again within the transaction, since the rows may have changed in the job after
            // they were shown here.
            const KanriTable stored = mdlLXDBPicInfoData::GetPicInfo(job, m_photo);
            // Rows read from the text were not in the job, so the merge must not take them for
            // rows that have been deleted there.
            const auto before = m_isFromText ? QList<PicInfo3KanriRow>() : m_saved.KanriRows;
            now.KanriRows = MergedList::of(now.KanriRows, before, stored.KanriRows);
            const bool isStored = mdlLXDBPicInfoData::SetKanriTable(job, m_photo, now);
            transaction.commit();
            return isStored;
        }))
        return false;
    if (now != table()) showAgain(now); // with another's rows
    // The state is settled before toText() and saved(): whoever reacts to them by saving again
    // finds m_edited cleared and returns at once.
    m_saved = now;
    m_isFromText = false;
    m_edited = false;
    if (isNew && followed) toText();
    showWhatCounts();
    if (isNew) emit saved();
    return true;
}

// A text that the table gave follows it. Any other is the user's own, and counts in its place.
bool KanriPane::isTextOfTable(const KanriTable& table) const {
    // Compared as plain text, so a text whose fonts were changed still follows its table. Two
    // empty forms are no match.
    return mdlKanriGridMain::HasRichText(rtfKanri->text()) &&
           mdlKanriGridMain::HasGridText(table.KanriRows) &&
           rtfKanri->text() == RichText::toPlain(mdlKanriGridMain::ConvertGridToRTF(table));
}

// Copied cells bring only the text. One that another photo's table gave is shown as a table here, too: who
// types there changes it.
KanriTable KanriPane::shownFor(const KanriTable& stored) const {
    // The text is read into rows and turned back into text for a trial. Only when the same text
    // comes out are the rows shown; otherwise something of it would be missing in the table.
    if (mdlKanriGridMain::HasGridText(stored.KanriRows)) return stored;
    KanriTable read = stored;
    read.KanriRows = mdlKanriGridMain::ConvertTextToGrid(rtfKanri->text());
    return isTextOfTable(read) ? read : stored;
}

// It was the table's until that grew too long for it, and will be again.
bool KanriPane::isTextBehind() const {
    // toText() notes the text that it had to leave. As soon as the user changes that text, the two
    // differ and it counts as his own.
    return !m_textBefore.isEmpty() && rtfKanri->text() == m_textBefore;
}

void KanriPane::showWhatCounts() {
    // Goes by m_saved, not by the grid, so the hint changes only once the table is saved.
    const bool isOwn = m_photo && mdlKanriGridMain::HasRichText(rtfKanri->text()) &&
                       mdlKanriGridMain::HasGridText(m_saved.KanriRows) && !isTextOfTable(m_saved);
    lblOwnText->setText(
        isTextBehind()
            ? "表が長すぎるため、施工管理値(文字)は元のままです。印刷と提出には、元の文字が使われます。"
            : "印刷と提出には、施工管理値(文字)の内容が使われます。");
    // On the other tab the user already has the text that counts before him.
    lblOwnText->setVisible(isOwn && tabKanri->currentIndex() == Table);
}

// Numbers may come from an input method, in full width.
static QString asNumber(const QString& text) {
    const QString number = Text::toKeys(text);
    // A negative count marks what isn't a number. That is returned as it was typed, with its
    // full-width characters.
    return mdlKanriGridMain::CountDecimals(number) < 0 ? text : number;
}

QString KanriPane::conforming(int column, const QString& text) {
    // The cells are held to the rule of the text item, the form that the table is turned into.
    const ConvertedText converted = mdlStrConvMain::Convert(m_session.database(), PhotoItem::KanriText,
                                                            column == itemColumn ? text : asNumber(text));
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
    return converted.text;
}

void KanriPane::paste() {
    const QList<QStringList> rows = CopiedText::cells();
    if (rows.isEmpty() || vfaGrid->currentRow() < 0 || !vfaGrid->isEditable()) return;
    // The rows must be there before the cells are pasted: 6 copied rows from row 18 on ask for
    // growTo(24), which gives max(27, 20) + 1 = 28.
    growTo(vfaGrid->currentRow() + int(rows.size()));
    vfaGrid->pasteCells(rows);
}

void KanriPane::deleteSelection() {
    const GridRange range = vfaGrid->selection();
    // Only a selection across all value columns stands for whole rows, which are taken out. With a
    // narrower one just the cells are emptied.
    const bool isRows =
        range.isValid() && range.left == itemColumn && range.right == vfaGrid->columnCount() - 1;
    if (!isRows) return vfaGrid->clearSelectedTexts();
    basFlexGrid::DeleteGridRows(*vfaGrid, range.top, range.bottom, false);
    tableEdited();
}

// Takes the place of what stands from the cell on: its columns are filled, and what is below the text goes.
void KanriPane::drop(const FlexGrid::Drop& drop) {
    // A drop on a row number or on the header begins at the nearest value cell: column 0 becomes
    // 1, and so does row 0 below.
    const int first = std::max(drop.column, itemColumn), columns = vfaGrid->columnCount();
    const QList<QStringList> cells = CopiedText::cells(drop.data);
    if (cells.isEmpty()) return;
    int row = std::max(drop.row, 1);
    growTo(row + int(cells.size()));
    for (const QStringList& texts : cells) {
        // Runs over the columns of the grid, not over those of the text: value() gives an empty
        // string for a missing cell, so a short line clears the rest of its row, and surplus cells
        // are left out.
        for (int column = first; column < columns; ++column)
            vfaGrid->setText(row, column, conforming(column, texts.value(column - first)));
        ++row;
    }
    // The row now stands just behind the last one filled. growTo() has left spare rows there, so
    // the range isn't empty.
    vfaGrid->clearTexts({row, first, vfaGrid->rowCount() - 1, columns - 1});
    tableEdited();
}

// --- fonts -----------------------------------------------------------------------------------------------

CFont KanriPane::selectedFont() const {
    // Column 0 has to be kept from columnAt(), which would take it for one of the two values.
    return m_fonts.*columnAt(std::max(vfaGrid->currentColumn(), itemColumn), m_measuredFirst).font;
}

void KanriPane::changeFont(const std::function<void(CFont&)>& change) {
    // Fonts belong to whole columns, so the change is made once for each selected column, however
    // many rows are selected.
    const GridRange range = vfaGrid->selection();
    if (!range.isValid()) return;
    for (int column = range.left; column <= range.right; ++column)
        change(m_fonts.*columnAt(column, m_measuredFirst).font);
    showFonts();
    tableEdited();
}

// --- both forms ------------------------------------------------------------------------------------------

void KanriPane::setEditable(bool editable) {
    rtfKanri->setReadOnly(!editable);
    vfaGrid->setEditable(editable);
    vfaGrid->setAcceptDrops(editable);
}

void KanriPane::showPhoto(int photo) {
    // 0 doesn't count as the same photo, so an empty pane is filled anew each time.
    const bool isSame = photo && photo == m_photo;
    const QString textBefore = rtfKanri->text();
    m_photo = photo;
    // The text goes first, because shownFor() compares the stored rows with it.
    rtfKanri->showPhoto(photo);
    const KanriTable stored =
        photo ? mdlLXDBPicInfoData::GetPicInfo(m_session.database(), photo) : PicInfo3();
    const KanriTable now = shownFor(stored);
    // Whoever is writing here keeps his place.
    const bool isAsShown = now == m_saved && m_measuredFirst == mdlKanriGridMain::IsMeasuredFirst();
    // Edits that aren't saved yet give way to the stored table. Whoever wants to keep them calls
    // save() before.
    if (!isSame || !isAsShown || m_edited) {
        isSame ? showAgain(now) : showTable(now);
        // Read back from the grid, so that it has the same form as the tables it is compared with
        // in saveTable(), for example without empty rows at the end.
        m_saved = table();
        m_edited = false;
        if (!isSame) m_textBefore.clear();
        // A request that still waits belongs to what the grid showed before.
        m_saveLater->cancel();
    }
    // shownFor() returns something else than the stored table only when it has read the rows from
    // the text.
    m_isFromText = now != stored;
    showWhatCounts(); // the text may be another one
    const bool isOnlyText =
        mdlKanriGridMain::HasRichText(rtfKanri->text()) && !mdlKanriGridMain::HasGridText(now.KanriRows);
    // With the same photo the tab changes only when a text without a table has newly come.
    // Otherwise showing it again would take the user from the tab where he is.
    const bool isNew = !isSame || (isOnlyText && rtfKanri->text() != textBefore);
    if (isNew && !(isOnlyText && vfaGrid->hasFocus())) showTab(isOnlyText ? Text : m_chosenTab);
}

bool KanriPane::isEdited() const {
    // An open cell counts in any case, as what is typed there isn't among the grid's texts yet.
    return m_edited || vfaGrid->isEditing() || rtfKanri->isEdited();
}

bool KanriPane::save() {
    // Kept in a variable so that a text that fails doesn't keep the table from being saved. The
    // text goes first, since saveTable() compares it with the table and may replace it.
    const bool isTextSaved = rtfKanri->save();
    return saveTable() && isTextSaved;
}

bool KanriPane::wants(Option setting, const QString& question) {
    const int choice = Options::value(setting);
    // 0 stands for no and 1 for yes, without a question. Any other value asks.
    if (choice == 0 || choice == 1) return choice == 1;
    return frmConfirmConv(question, setting, window()).exec() == QDialog::Accepted;
}

void KanriPane::showTab(int tab) {
    if (tab == tabKanri->currentIndex()) return;
    // Otherwise tabChanged() would take this for the user's choice, save, and offer to copy one
    // form to the other.
    const QSignalBlocker silently(tabKanri);
    tabKanri->setCurrentIndex(tab);
    showForm(false);
}

// Without takesFocus the focus moves only if the form that gets hidden has it.
void KanriPane::showForm(bool takesFocus) {
    QWidget *shown = vfaGrid, *hidden = rtfKanri;
    if (tabKanri->currentIndex() != Table) std::swap(shown, hidden);
    shown->show();
    if (takesFocus || hidden->hasFocus())
        shown->setFocus(); // first: what is hidden passes it on to another field
    hidden->hide();
    showWhatCounts();
    emit editStateChanged();
}

void KanriPane::tabChanged() {
    m_chosenTab = tabKanri->currentIndex();
    const bool isTable = m_chosenTab == Table;
    save();
    // A pane that isn't visible mustn't draw the focus to itself.
    showForm(isVisible());
    if (!m_photo || !vfaGrid->isEditable()) return;

    // A copy is offered only when the form just opened is empty and the other isn't, so it
    // overwrites nothing.
    const bool hasTable = mdlKanriGridMain::HasGridText(table().KanriRows);
    const bool hasText = mdlKanriGridMain::HasRichText(rtfKanri->text());
    if (isTable && !hasTable && hasText) {
        if (wants(Option::RtfToGrid, "施工管理値(表)には何も入力されていません。\n"
                                     "施工管理値(文字)の内容をコピーしてもよろしいですか？"))
            toTable();
    } else if (!isTable && hasTable && !hasText) {
        if (wants(Option::GridToRtf, "施工管理値(文字)には何も入力されていません。\n"
                                     "施工管理値(表)の内容をコピーしてもよろしいですか?"))
            copyToText();
    }
}

// False when it has no room there. The end of a cut value would be missing, unseen: the old text stays.
bool KanriPane::toText() {
    const QString rtf = mdlKanriGridMain::ConvertGridToRTF(table());
    // Just a trial: only the reported changes are used, not the converted text.
    const TextChanges changes =
        PhotoInput::convert(m_session.database(), textField.item, RichText::toPlain(rtf)).changes;
    const auto isLoss = [](const TextChange& change) { return change.kind == TextChange::Loss; };
    const bool fits = std::ranges::none_of(changes, isLoss);
    // With the old text noted, isTextBehind() lets a later, shorter table take the text over
    // again.
    m_textBefore = fits ? QString() : rtfKanri->text();
    if (!fits) return false;
    rtfKanri->replace(rtf);
    rtfKanri->save();
    return true;
}

void KanriPane::copyToText() {
    // The user has asked for this copy, so he gets a message. After a mere save the hint above the
    // text's place has to do.
    if (!toText())
        Messages::warn(window(),
                       "施工管理値(表)が長すぎて、施工管理値(文字)に入りません。\n"
                       "項目を減らすか、文字を短くしてください。",
                       title);
    showWhatCounts();
}

void KanriPane::toTable() {
    // Only the rows come from the text; the columns keep their fonts.
    KanriTable table = m_fonts;
    table.KanriRows = mdlKanriGridMain::ConvertTextToGrid(rtfKanri->text());
    showTable(table);
    // Showing a table isn't an edit, and without this saveTable() would write nothing.
    m_edited = true;
    saveTable();
}

void KanriPane::copyTableToText() {
    // Comes first, so that a cell still open is part of the test and of the copy.
    vfaGrid->endEdit();
    if (!mdlKanriGridMain::HasGridText(table().KanriRows))
        return Messages::warn(window(), "施工管理値(表)にデータがありません。", title);
    if (Messages::ask(window(), "施工管理値(表)の内容を施工管理値(文字)に内容をコピーしますか?", title,
                      QMessageBox::Yes, QMessageBox::Information))
        copyToText();
}

void KanriPane::copyTextToTable() {
    if (!mdlKanriGridMain::HasRichText(rtfKanri->text()))
        return Messages::warn(window(), "施工管理値(文字)にデータがありません。", title);
    if (Messages::ask(window(), "施工管理値(文字)の内容を施工管理値(表)に内容をコピーしますか?", title,
                      QMessageBox::Yes, QMessageBox::Information))
        toTable();
}
