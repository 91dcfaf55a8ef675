/*
 * Edits the named print positions in a grid, which is the working copy until OK. Each row loaded
 * from the list carries its old place as row data, so a position can still be recognised after it
 * was renamed or moved. On OK, accept() checks the names, writes the file, lets follow() adapt the
 * sheets and only then replaces the caller's list, because follow() needs the old list to
 * interpret the sheets.
 */
#include "frmPrtPos.h"

#include "CPrintPositions.h"
#include "FlexGrid.h"
#include "LengthBox.h"
#include "Messages.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

#include <algorithm>
#include <cmath>
#include <limits>

// Most positions the grid may hold, 32767: as there is one heading row, the last row's number
// equals the count of positions. update() switches off adding and inserting at this limit.
static constexpr int MostRows = std::numeric_limits<qint16>::max();

enum Column { Name, Down, Across, Columns };
static constexpr int First = 1; // the standard position, below the headings

frmPrtPos::frmPrtPos(CPrintPositions& positions, QList<LabelSheet>& sheets, QWidget* owner)
    : QDialog(owner), m_positions(positions), m_sheets(sheets), vfaPos(new FlexGrid) {
    setObjectName(QStringLiteral("frmPrtPos"));
    setWindowTitle("印刷位置の設定");
    vfaPos->setObjectName(QStringLiteral("vfaPos"));
    vfaPos->setColumnCount(Columns);
    vfaPos->setRowCount(First);
    vfaPos->setFixedRows(First);
    vfaPos->setEditable(true);
    const QStringList headings{"登録名", "上位置", "右位置"};
    constexpr int widths[] = {260, 90, 90};
    for (int column = 0; column < Columns; ++column) {
        vfaPos->setText(0, column, headings[column]);
        vfaPos->setAlignment(0, column, Qt::AlignCenter);
        vfaPos->setColumnWidth(column, widths[column]);
        if (column != Name) vfaPos->setAlignment(FlexGrid::All, column, Qt::AlignRight | Qt::AlignVCenter);
    }
    for (int place = 0; place < positions.size(); ++place) {
        // At first the place is the row less one, but moves and deletions break that relation; the
        // stored number keeps it for follow().
        const int row = vfaPos->appendRow({}, place);
        setRow(row, positions[place].Name, positions[place].Margin);
    }

    auto* side = new QVBoxLayout;
    auto* ok = new QPushButton("OK");
    ok->setToolTip("設定を登録します");
    ok->setDefault(true);
    auto* cancel = new QPushButton("キャンセル");
    cancel->setToolTip("登録をキャンセルして閉じます");
    connect(ok, &QPushButton::clicked, this, &QDialog::accept);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    side->addWidget(ok);
    side->addWidget(cancel);
    side->addSpacing(12);
    cmdAdd = addButton("cmdAdd", "追加(&A)", "新しい行を追加します", &frmPrtPos::add);
    cmdInsert = addButton("cmdInsert", "挿入(&I)", "新しい行を挿入します", &frmPrtPos::insert);
    cmdDel = addButton("cmdDel", "削除(&D)...", "選択している行を削除します", &frmPrtPos::remove);
    cmdUp = addButton("cmdUp", "上へ(&U)", "選択している行を上に移動します", &frmPrtPos::moveUp);
    cmdDown = addButton("cmdDown", "下へ(&B)", "選択している行を下に移動します", &frmPrtPos::moveDown);
    for (QPushButton* button : {cmdAdd, cmdInsert, cmdDel, cmdUp, cmdDown})
        side->addWidget(button);
    auto* hints = new QGroupBox("位置の設定");
    auto* inHints = new QVBoxLayout(hints);
    for (const char* hint : {"単位：ｃｍ", "上：－　下：＋", "左：－　右：＋"})
        inHints->addWidget(new QLabel(hint));
    side->addStretch();
    side->addWidget(hints);

    auto* body = new QHBoxLayout;
    body->addWidget(vfaPos, 1);
    body->addLayout(side);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("印刷位置の設定を登録します。"));
    layout->addLayout(body);

    connect(vfaPos, &FlexGrid::currentCellChanged, this, &frmPrtPos::update);
    // Only the name of the first row is locked; its two offsets can be edited like those of the
    // other rows.
    connect(vfaPos, &FlexGrid::editStarting, this,
            [this](int row, int column, bool& refuse) { refuse = column == Name && !mayRename(row); });
    // Brings a typed offset into the form that positions() reads back: centimetres within 300
    // either way, with three decimals. 500 becomes 300.000, and 1.23456 becomes 1.235.
    connect(vfaPos, &FlexGrid::validating, this, [](int, int column, QString& text, bool&) {
        if (column != Name)
            text = QString::number(std::clamp(Text::typedNumber(text), -300.0, 300.0), 'f', 3);
    });
    vfaPos->setCurrentCell(First, Name);
    vfaPos->setFocus();
    update();
    resize(640, 420);
    basMoveForm::CenterForm(this);
}

QPushButton* frmPrtPos::addButton(const char* name, const QString& caption, const QString& tip,
                                  void (frmPrtPos::*run)()) {
    auto* button = new QPushButton(caption);
    button->setObjectName(QLatin1String(name));
    button->setToolTip(tip);
    // Buttons in a dialog are auto-default unless told otherwise; Enter would then press whichever
    // of these has the focus instead of OK.
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, run);
    return button;
}

void frmPrtPos::warn(const QString& text) {
    Messages::warn(this, text, windowTitle());
}

// --- rows --------------------------------------------------------------------------------------------------

void frmPrtPos::setRow(int row, const QString& name, const QPoint& margin) {
    vfaPos->setText(row, Name, name);
    // The grid shows the offset down before the one across, the reverse of the order in QPoint, so
    // y goes into the left of the two columns.
    vfaPos->setText(row, Down, LengthBox::textOf(margin.y()));
    vfaPos->setText(row, Across, LengthBox::textOf(margin.x()));
}

// Builds the list from the cells' texts, not from m_positions. An open edit has to be ended first,
// as insertRow() and accept() do, or its text may be missing.
CPrintPositions frmPrtPos::positions() const {
    const auto twips = [this](int row, int column) {
        // Centimetres become whole twips, about 566.9 to one: "1.000" gives 567.
        return int(
            std::nearbyint(Text::leadingNumber(vfaPos->text(row, column)) * LengthBox::TwipsPerCentimetre));
    };
    CPrintPositions positions;
    for (int row = First; row < vfaPos->rowCount(); ++row)
        positions.append({vfaPos->text(row, Name), {twips(row, Across), twips(row, Down)}});
    return positions;
}

bool frmPrtPos::mayRename(int row) {
    if (row != First) return true;
    warn(vfaPos->text(First, Name) + "の登録名は編集できません。");
    return false;
}

// Keeps the standard position in the first row: nothing can be inserted above it, it can't be
// deleted or moved, and the row below it can't go up. With three positions, row 2 can only go down
// and row 3 only up. The handlers don't check these limits themselves, so this must run after each
// change of rows or current cell. It hides QWidget::update() and repaints nothing itself.
void frmPrtPos::update() {
    const int row = vfaPos->currentRow(), last = vfaPos->rowCount() - 1;
    const bool hasRoom = last < MostRows;
    cmdAdd->setEnabled(hasRoom);
    cmdInsert->setEnabled(hasRoom && row > First);
    cmdDel->setEnabled(row > First);
    cmdUp->setEnabled(row > First + 1);
    cmdDown->setEnabled(row > First && row < last);
}

// Gives up when the open edit can't be ended, so the user stays with the text to be corrected. The
// new name is chosen against the grid's present rows, which means that names added since the
// dialog opened count as taken.
void frmPrtPos::insertRow(int row) {
    if (!vfaPos->endEdit()) return;
    const QString name = positions().CreateName();
    vfaPos->insertRows(row);
    setRow(row, name, {});
    vfaPos->setCurrentCell(row, Name);
    vfaPos->setFocus();
    update();
}

void frmPrtPos::add() {
    insertRow(vfaPos->rowCount());
}

void frmPrtPos::insert() {
    // The new row takes the current one's place and pushes that one down.
    insertRow(vfaPos->currentRow());
}

void frmPrtPos::remove() {
    vfaPos->endEdit(false);
    const int row = vfaPos->currentRow();
    vfaPos->removeRows(row);
    // The row that moved up becomes current, or the new last one: after deleting row 3 of 3, row 2
    // is chosen.
    vfaPos->setCurrentCell(std::min(row, vfaPos->rowCount() - 1), Name);
    update();
}

void frmPrtPos::move(int step) {
    if (!vfaPos->endEdit()) return;
    const int row = vfaPos->currentRow(), column = vfaPos->currentColumn();
    vfaPos->moveRow(row, row + step);
    // The selection goes with the row, so that repeated clicks carry it further.
    vfaPos->setCurrentCell(row + step, column);
    update();
}

void frmPrtPos::moveUp() {
    move(-1);
}

void frmPrtPos::moveDown() {
    move(1);
}

// --- saving ------------------------------------------------------------------------------------------------

// A sheet knows its position by name. When that one is deleted, the sheet is printed where it was.
void frmPrtPos::follow(LabelSheet& sheet) const {
    // The place refers to the list as it was before this dialog. A sheet that only remembers a
    // position counts too, so its remembered name is kept up to date as well.
    const int place = m_positions.lastPlaceOf(sheet);
    if (place < 0) return;
    const int row = vfaPos->findRowData(place);
    // The offset must be copied before the name is cleared below, since marginOf() finds the
    // position by that name. If the position still exists, only the name is refreshed: a sheet at
    // "A", now called "B", gets "B".
    if (row < 0) sheet.Margin = m_positions.marginOf(sheet);
    (sheet.PosName.isEmpty() ? sheet.LastPosName : sheet.PosName) =
        row < 0 ? QString() : vfaPos->text(row, Name);
}

void frmPrtPos::accept() {
    if (!vfaPos->endEdit()) return;
    const CPrintPositions wanted = positions();
    // Places count from 0 and rows from First, hence the shift when the offending name is
    // selected.
    const auto refuse = [this](qsizetype place, const QString& text) {
        warn(text);
        vfaPos->setCurrentCell(int(place) + First, Name);
        vfaPos->setFocus();
    };
    for (qsizetype i = 0; i < wanted.size(); ++i) {
        const QString& name = wanted[i].Name;
        if (name.trimmed().isEmpty()) return refuse(i, "登録名を入力してください。");
        if (name.contains(u'"')) return refuse(i, "登録名に \" は使用できません。");
        // Names must be unique because sheets find their position by name alone. Of two equal
        // names the earlier row is shown for correction, except for the standard name, which can't
        // be edited: there it is the later one.
        for (qsizetype j = i + 1; j < wanted.size(); ++j)
            if (wanted[j].Name == name)
                return refuse(name == CPrintPosition::Standard ? j : i,
                              "登録名が重複しています。違う登録名に変更してください。");
    }
    // Writing comes before any change in memory. If it fails, the sheets and the caller's list are
    // as before and the dialog stays open.
    if (!basErrTrap::reported([&] { wanted.write(); }, basErrTrap::Form::Label)) return;
    for (LabelSheet& sheet : m_sheets)
        follow(sheet);
    // Not before the loop: follow() would otherwise look up old places in the new list.
    m_positions = wanted;
    QDialog::accept();
}
