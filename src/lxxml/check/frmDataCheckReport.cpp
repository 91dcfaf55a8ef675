/*
 * Shows the findings of a check in two grids behind a tab bar, one for the index file and its
 * supplement, one for the photos. The constructor splits the findings once; from then on row r of
 * a grid stands for element r - 1 of its list, and filling, current() and jump() rest on that
 * match. Tabs, counts in the status bar and SetListType() work through the tab bar, whose signal
 * swaps the grid and refreshes the text below. Closing hides the window and emits ListHide; its
 * columns and maximised state are saved when it is destroyed.
 */
#include "frmDataCheckReport.h"

#include "CheckRun.h"
#include "CommandBars.h"
#include "CsvFiles.h"
#include "Failure.h"
#include "FileWindows.h"
#include "FlexGrid.h"
#include "Icons.h"
#include "Messages.h"
#include "PhotoColumns.h"
#include "QuotedRecords.h"
#include "basGetSpecialFolder.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "frmSetCols.h"

#include <QFileInfo>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QLocale>
#include <QStackedWidget>
#include <QStatusBar>
#include <QTabBar>
#include <QToolBar>
#include <QToolTip>
#include <QVBoxLayout>

#include <algorithm>
#include <numeric>

using namespace mdlLX5RegView;

namespace {

const QString settings = QStringLiteral("dtchk");
// Limits for the height of a finding's row, applied to a saved or computed height and given to the
// grid for dragging.
constexpr int SmallestRow = 16, LargestRow = 96;

// The first string of an entry is the key by which the toolbar layout names the command and run()
// tells it apart.
QList<CommandBars::Command> commands() {
    return {
        {"CLOSE", "閉じる(&X)", "このダイアログを閉じます", "close"},
        {"SAVEDATA", "保存(&S)", "一覧を CSV ファイルに保存します", "save"},
        {"COPYDATA", "コピー(&C)", "選択した項目をコピーします", "copy"},
        {"OPTION", "オプション(&O)...", "オプション", "options"},
        {"JUMP", "エラー箇所にジャンプ", "エラー箇所にジャンプ", "right"},
    };
}

// Severities 1 to 3 index the table, whose element 0 is a filler. Another value gives the bare
// message, so the index stays inside the table. An ErrType of 2 from the supplement gives
// "[警告](JS項目) " before the message.
QString textOf(const ErrLog& finding) {
    static const QString severities[] = {{}, "[注意]", "[警告]", "[エラー]"};
    if (finding.ErrType < 1 || finding.ErrType > 3) return finding.ErrMessage;
    const bool isSupplement = finding.SrcID1 == int(CheckList::Supplement);
    return severities[finding.ErrType] + (isSupplement ? "(JS項目) " : " ") + finding.ErrMessage;
}

// Without a line number the name has to do. The three texts go into one arg() call, so a file name
// that itself holds "%2" isn't filled in a second time.
QString placeOf(const ErrLog& finding) {
    if (finding.SrcID4 < 1) return finding.SrcName;
    return QString("%1   %2 行 %3 文字目")
        .arg(finding.SrcName, QString::number(finding.SrcID4), QString::number(finding.SrcID5));
}

// The list of a medium has a place of its own: it may lie where that of a job would hide folders and photos.
QString placeSettings(bool isMedium) {
    return isMedium ? settings + "\\Medium" : settings;
}

// The list of a job lies along the lower edge, so that it leaves the photos in view.
basMoveForm::FormPlace usualPlace(bool isMedium) {
    // A medium, or a work area that can't be had, gets the fixed size. Otherwise the window takes
    // the lower third: with a height of 900 it starts at 600 and is 300 high.
    double width = 0, height = 0;
    if (isMedium || !basMoveForm::GetWorkAreaSize(width, height)) return {0, 0, 9600, 6000};
    return {0, height * 2 / 3, width, height / 3};
}

// The column's Alignment is used as an index, so it has to be 0, 1 or 2.
Qt::Alignment alignmentOf(const ViewColumn& column) {
    constexpr Qt::AlignmentFlag sides[] = {Qt::AlignLeft, Qt::AlignRight, Qt::AlignHCenter};
    return sides[column.Alignment] | Qt::AlignVCenter;
}

QString numberText(int number) {
    return QLocale().toString(number);
}

// Behind what the file holds already: all of it or nothing.
void append(const QString& path, const QByteArray& bytes) {
    // The size from before the write is what the file is cut back to if something fails. flush()
    // belongs to the test, because a full disc may show only when the buffer is written out. The
    // reason is fetched before resize(), which could replace it.
    QFile file(path);
    if (!file.open(QIODevice::Append)) throw Failure(Failure::AccessDenied, file.errorString());
    const qint64 size = file.size();
    if (file.write(bytes) == bytes.size() && file.flush()) return;
    const QString reason = file.errorString();
    file.resize(size);
    throw Failure(Failure::DiskFull, reason);
}

} // namespace

// Order matters here: the findings are split and sorted before the grids are made, because
// addGrid() takes its row count from the lists, and the view is loaded before addPhotoGrid() reads
// its columns.
frmDataCheckReport::frmDataCheckReport(const std::shared_ptr<ErrLogs>& findings,
                                       const std::shared_ptr<PicInfo3s>& photos, bool isMedium)
    : m_photoRecords(photos),
      m_isMedium(isMedium),
      atbMain(new CommandBars(this, commands())),
      tabFeature(new QTabBar),
      m_grids(new QStackedWidget),
      m_finding(new QLabel),
      m_place(new QLabel) {
    setWindowTitle("データチェック結果一覧");
    setWindowIcon(Icons::get("check-list"));
    setObjectName("frmDataCheckReport");
    // What isn't about the photos goes to the index list, and so does the supplement. The sort
    // after it is stable, so findings of one photo keep the order in which they were found: serial
    // numbers 3, 0, 3, 1 become 0, 1, 3, 3.
    for (const ErrLogs::Record& finding : *findings)
        (finding->SrcID1 == int(CheckList::Photos) ? m_photos : m_index) << finding;
    // The pictures are checked after the file that lists them; a photo's findings belong together.
    std::ranges::stable_sort(m_photos, {}, [](const ErrLogs::Record& finding) { return finding->SrcID2; });

    LoadView(CheckView);
    // The index grid goes into the stack first, since the tab's index serves as the page's index.
    addIndexGrid();
    addPhotoGrid();
    // An empty list has its heading row alone, and so no row 1 to make current.
    for (FlexGrid* grid : {vfaIndex, vfaPhoto})
        if (grid->rowCount() > 1) grid->setCurrentCell(1, 1);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(addTools());
    layout->addLayout(addTabs());
    layout->addWidget(m_grids, 1);
    m_finding->setObjectName("lblFinding");
    m_finding->setTextFormat(Qt::PlainText);
    m_finding->setTextInteractionFlags(Qt::TextSelectableByMouse);
    m_finding->setWordWrap(true);
    m_finding->setMargin(4);
    layout->addWidget(m_finding);
    layout->addWidget(addStatus());
    m_grids->currentWidget()->setFocus();
    // Fills the text below the grids for the first time, from the index list, which is the page
    // that shows at the start.
    showCurrent();

    setWindowFlags(Qt::Dialog | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowMaximizeButtonHint | Qt::WindowCloseButtonHint);
    basMoveForm::RestoreForm(this, placeSettings(m_isMedium), usualPlace(m_isMedium));
    basMoveForm::RestoreMaximised(this, placeSettings(m_isMedium), false);
}

// Findings of the index have a single column of text, so there are no widths to drag, just row
// heights.
void frmDataCheckReport::addIndexGrid() {
    vfaIndex = addGrid("vfaIndex", m_index, "CheckIndexRows", 1);
    vfaIndex->setColumnCount(2);
    vfaIndex->setText(0, 1, "内容");
    vfaIndex->setResizing(FlexGrid::ResizeRows);
    vfaIndex->setRowSource([this](int row) { vfaIndex->setText(row, 1, textOf(*m_index[row - 1])); });
}

void frmDataCheckReport::addPhotoGrid() {
    vfaPhoto = addGrid("vfaPhoto", m_photos, "CheckPhotoRows", 2);
    vfaPhoto->setResizing(FlexGrid::ResizeRows | FlexGrid::ResizeColumns);
    vfaPhoto->setColumnLimits(10, 600);
    vfaPhoto->setRowSource([this](int row) { fillPhotoRow(row); });
    // The grid numbers visible columns alone, so the count goes down at these only. With A
    // visible, B hidden and C visible, dragging column 2 takes A to 1, passes B by and reaches 0
    // at C, which gets the width. Afterwards the count is negative and matches nothing more.
    connect(vfaPhoto, &FlexGrid::columnResized, this, [](int column, int width) {
        QList<ViewColumn> columns = GetColumns(CheckView);
        for (ViewColumn& each : columns)
            if (each.Visible && --column == 0) each.Size = width;
        SetColumns(CheckView, columns);
    });
    showPhotoColumns();
}

QWidget* frmDataCheckReport::addTools() {
    QToolBar* tools =
        atbMain->addToolBar("atbMain", m_isMedium ? "CLOSE - SAVEDATA COPYDATA - OPTION"
                                                  : "CLOSE - SAVEDATA COPYDATA - OPTION - JUMP");
    tools->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    connect(atbMain, &CommandBars::run, this, &frmDataCheckReport::run);
    return tools;
}

QLayout* frmDataCheckReport::addTabs() {
    tabFeature->setObjectName("tabFeature");
    tabFeature->addTab(Icons::get("job-info"), QString("工事情報  %1 件").arg(numberText(KojiErrorsCount())));
    tabFeature->addTab(Icons::get("photo-info"),
                       QString("写真情報  %1 件").arg(numberText(PicErrorsCount())));
    // Connected after the tabs were added, because QTabBar already emits currentChanged for its
    // first tab. The state of OPTION for that tab is therefore set by hand below. The choice of
    // columns concerns the photo list alone.
    connect(tabFeature, &QTabBar::currentChanged, this, [this](int index) {
        m_grids->setCurrentIndex(index);
        atbMain->setEnabled("OPTION", index == LXXMLC8::DataCheck::PhotoList);
        showCurrent();
    });
    atbMain->setEnabled("OPTION", false);

    auto* lblInfoJump = new QLabel("（ リストをダブルクリックするとエラー箇所にジャンプします ）");
    QFont bold = lblInfoJump->font();
    bold.setBold(true);
    lblInfoJump->setFont(bold);
    lblInfoJump->setVisible(!m_isMedium);
    auto* picChangeFeature = new QHBoxLayout;
    picChangeFeature->addWidget(tabFeature);
    picChangeFeature->addStretch();
    picChangeFeature->addWidget(lblInfoJump);
    return picChangeFeature;
}

QWidget* frmDataCheckReport::addStatus() {
    auto* sbrMain = new QStatusBar;
    sbrMain->addWidget(m_place, 1);
    // For a job this label holds a hint until the first jump; for a medium showCurrent() writes
    // the finding's place into it.
    if (!m_isMedium) m_place->setText("リストをダブルクリックすると該当箇所へジャンプします。");
    // A count of zero gets no panel. The "tab" property is how eventFilter() knows a panel and the
    // list it leads to.
    const auto addCount = [&](int tab, const QString& text, int count) {
        if (count == 0) return;
        auto* panel = new QLabel(text.arg(numberText(count)));
        panel->setProperty("tab", tab);
        panel->installEventFilter(this);
        sbrMain->addPermanentWidget(panel);
    };
    addCount(0, "工事 %1 件", KojiErrorsCount());
    addCount(1, "写真 %1 件", PicErrorsCount());
    return sbrMain;
}

frmDataCheckReport::~frmDataCheckReport() {
    // An exception that left a destructor would end the program, so the saving runs inside
    // attempt().
    attempt([this] {
        SaveView(CheckView);
        basMoveForm::SaveMaximised(this, placeSettings(m_isMedium));
    });
}

// Builds what both lists have in common and puts it into the stack. The findings give just the row
// count here; the callers set the columns and the filling. The handlers go through current(), so
// they serve either list.
FlexGrid* frmDataCheckReport::addGrid(const char* name, const Findings& findings, const char* heightSetting,
                                      int lines) {
    auto* grid = new FlexGrid;
    grid->setObjectName(name);
    grid->setRowCount(int(findings.size()) + 1);
    grid->setFixedRows(1);
    grid->setColumnCount(1);
    grid->setFixedColumns(1);
    grid->setColumnWidth(0, 10);
    grid->setLastColumnExtends(true);
    grid->setSelectionMode(FlexGrid::SelectionMode::MultiRows);
    grid->setWordWrap(true);
    grid->setRowLimits(SmallestRow, LargestRow);

    // All findings of a list are equally high.
    const auto setHeight = [grid](int height) {
        // FlexGrid::All takes in the heading row, whose own height is therefore put back.
        const int header = grid->rowHeight(0);
        grid->setRowHeight(FlexGrid::All, height);
        grid->setRowHeight(0, header);
    };
    // Zero stands for no saved height. Then the font decides: two lines with a spacing of 15 give
    // 2 * 15 + 6 = 36, which lies within the limits.
    const int height = basRegCtrlEx::GetAppSettingLong(settings, heightSetting, 0);
    setHeight(std::clamp(height > 0 ? height : lines * grid->fontMetrics().lineSpacing() + 6, SmallestRow,
                         LargestRow));
    // Dragging one finding changes the height of them all and is remembered for this list. The
    // heading row is left out of both.
    connect(grid, &FlexGrid::rowResized, this, [=](int row, int height) {
        if (row < 1) return;
        setHeight(height);
        basRegCtrlEx::SaveAppSetting(settings, heightSetting, height);
    });

    connect(grid, &FlexGrid::currentCellChanged, this, &frmDataCheckReport::showCurrent);
    connect(grid, &FlexGrid::cellDoubleClicked, this, [this](int row) {
        if (row > 0) jump();
    });
    // Accepting the event keeps Enter from travelling on to the dialog.
    connect(grid, &FlexGrid::keyPressing, this, [this](QKeyEvent* event) {
        if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) return;
        event->accept();
        jump();
    });
    // Tooltip events arrive at the viewport, not at the grid, and eventFilter() answers them.
    grid->viewport()->installEventFilter(this);
    m_grids->addWidget(grid);
    return grid;
}

// Lays the columns out anew, at the start and after the user's choice. The item's ID is kept as
// column data, by which fillPhotoRow() knows what belongs there, so the rows are refilled last,
// when the IDs stand.
void frmDataCheckReport::showPhotoColumns() {
    int column = 0;
    vfaPhoto->setColumnCount(1 + CountVisibleColumns(CheckView));
    for (const ViewColumn& each : GetColumns(CheckView)) {
        if (!each.Visible) continue;
        ++column;
        vfaPhoto->setColumnData(column, each.ID);
        vfaPhoto->setText(0, column, GetCaption(CheckView, each.ID));
        // The same bounds as the grid's limits for dragging.
        vfaPhoto->setColumnWidth(column, std::clamp(each.Size, 10, 600));
        vfaPhoto->setAlignment(FlexGrid::All, column, alignmentOf(each));
    }
    vfaPhoto->fitHeading();
    vfaPhoto->refill();
}

// A finding with SrcID2 0 belongs to no photo. Otherwise the serial number is the key as text, 12
// as "12". The column without a photo item takes the finding itself; the others stay unfilled if
// there is no photo.
void frmDataCheckReport::fillPhotoRow(int row) {
    const ErrLog& finding = *m_photos[row - 1];
    const PicInfo3s::Record photo =
        finding.SrcID2 == 0 ? nullptr : m_photoRecords->Item(QString::number(finding.SrcID2));
    for (int column = 1; column < vfaPhoto->columnCount(); ++column) {
        const PhotoItemInfo* info = GetPhotoItem(CheckView, vfaPhoto->columnData(column).toInt());
        if (!info)
            vfaPhoto->setText(row, column, textOf(finding));
        else if (photo)
            vfaPhoto->setText(row, column, PhotoColumns::textOf(*photo, info->item));
    }
}

// The tab's signal runs before setCurrentIndex() returns, so grid() is already the wanted list
// when it gets the focus.
void frmDataCheckReport::SetListType(List list) {
    tabFeature->setCurrentIndex(list == LXXMLC8::DataCheck::IndexList ? 0 : 1);
    grid()->setFocus();
}

frmDataCheckReport::List frmDataCheckReport::list() const {
    return List(tabFeature->currentIndex());
}

FlexGrid* frmDataCheckReport::grid() const {
    return static_cast<FlexGrid*>(m_grids->currentWidget());
}

// Null when the list is empty or the heading is the current row; callers have to test for it.
const ErrLog* frmDataCheckReport::current() const {
    const Findings& findings = grid() == vfaIndex ? m_index : m_photos;
    const int row = grid()->currentRow() - 1;
    return row >= 0 && row < findings.size() ? findings[row].get() : nullptr;
}

void frmDataCheckReport::showCurrent() {
    const ErrLog* finding = current();
    m_finding->setText(finding ? textOf(*finding) : QString());
    if (m_isMedium) m_place->setText(finding ? placeOf(*finding) : QString());
}

// Tips break no lines by themselves.
static QString inLines(QString text) {
    constexpr qsizetype longest = 50;
    // The step is one more than the length, because the inserted break takes a place too: 120
    // characters break at 50 and 101, giving lines of 50, 50 and 20. A break that would split a
    // surrogate pair goes behind it.
    for (qsizetype at = longest; at < text.size(); at += longest + 1)
        text.insert(text[at].isLowSurrogate() ? at + 1 : at, u'\n');
    return text;
}

// Watches two kinds of widgets: the count panels, known by their property, and the viewports of
// the grids.
bool frmDataCheckReport::eventFilter(QObject* watched, QEvent* event) {
    // The counts in the status bar lead to their lists.
    if (const QVariant tab = watched->property("tab"); tab.isValid()) {
        if (event->type() == QEvent::MouseButtonDblClick) tabFeature->setCurrentIndex(tab.toInt());
    } else if (event->type() == QEvent::ToolTip) { // long findings are cut in their row
        const auto* help = static_cast<QHelpEvent*>(event);
        int row = 0, column = 0;
        const bool isFinding = grid()->cellAt(help->pos(), row, column) && row > 0;
        const QString text = isFinding ? grid()->text(row, column) : QString();
        // An empty text hides a tip that still shows, so the heading and the space below the rows
        // give none.
        QToolTip::showText(help->globalPos(), inLines(text), this);
        return true;
    }
    return QDialog::eventFilter(watched, event);
}

// The base class isn't called, so rejected() and finished() aren't emitted. The object stays alive
// and can be shown again with its lists unchanged.
void frmDataCheckReport::reject() {
    hide();
    emit ListHide();
}

// JUMP is the one command left when the others have been tested.
void frmDataCheckReport::run(const QString& command) {
    if (command == u"CLOSE") return reject();
    if (command == u"SAVEDATA") return save();
    if (command == u"COPYDATA") return grid()->copy();
    if (command == u"OPTION") return chooseColumns();
    jump();
}

void frmDataCheckReport::jump() {
    const ErrLog* finding = current();
    if (!finding) return;
    if (!m_isMedium) m_place->clear();
    const bool isSupplement = finding->SrcID1 == int(CheckList::Supplement);
    // The sign tells the lists apart, as both are shown under one tab: item 7 of the supplement
    // goes out as -7, item 7 of the index file as 7.
    emit Jump(list(), isSupplement ? -finding->SrcID2 : finding->SrcID2);
}

// One row is always selected, the current one: only several tell that the user doesn't mean the whole list.
QList<QStringList> frmDataCheckReport::rowsToSave() const {
    QList<int> selected = grid()->selectedRows();
    // Sorted, so that the file follows the order of the list however the rows were picked.
    std::ranges::sort(selected);
    if (selected.size() < 2) {
        // Row 0 is the heading: a grid of four rows gives 1, 2, 3, and an empty list gives no
        // rows.
        selected.resize(grid()->rowCount() - 1);
        std::iota(selected.begin(), selected.end(), 1);
    }
    QList<QStringList> rows;
    for (const int row : std::as_const(selected)) {
        QStringList& cells = rows.emplaceBack();
        for (int column = 1; column < grid()->columnCount(); ++column)
            cells << grid()->text(row, column);
    }
    return rows;
}

void frmDataCheckReport::save() {
    const QList<QStringList> rows = rowsToSave();
    if (rows.isEmpty()) return Messages::warn(this, "保存するデータがありません。", "データがありません");

    const bool isIndex = grid() == vfaIndex;
    const QString title = isIndex ? "工事情報のチェックリスト保存" : "写真情報のチェックリスト保存";
    const QString path = FileWindows::toAppend(
        this, title, basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL),
        {"CSV ファイル (*.csv)", "すべてのファイル (*)"}, ".CSV");
    if (path.isEmpty()) return;

    // A file that doesn't exist has size 0 like an empty one, so neither raises the question.
    if (QFileInfo(path).size() > 0 && !Messages::ask(this,
                                                     "同じ名前のファイルがあります。\n"
                                                     "この一覧を、そのファイルの最後に追加しますか?\n\n"
                                                     "※[いいえ] を選ぶと、保存しません。\n\n" +
                                                         path,
                                                     title))
        return;
    // Filled during the conversion, but told after the append has succeeded; a failure returns
    // before that.
    QStringList lacking;
    try {
        append(path, QuotedRecords::toFile(rows, QuotedRecords::Commas, QuotedRecords::ShiftJis, &lacking));
    } catch (const Failure& failure) {
        return Messages::warn(
            this, QString("一覧を保存できませんでした。\n%1\n%2").arg(path, failure.description()), title);
    }
    CsvFiles::tellLacking(this, title, lacking);
}

// Cancelling leaves the columns as they are. Accepted ones apply at once and are saved by the
// destructor.
void frmDataCheckReport::chooseColumns() {
    frmSetCols dialog(CheckView, GetColumns(CheckView), this);
    if (dialog.exec() != QDialog::Accepted) return;
    SetColumns(CheckView, dialog.columns());
    showPhotoColumns();
}
