/*
 * Builds a grid of three columns, in which a derived window first adds its rows and then calls
 * itemsAdded once. That call inserts the group headings, applies the stored place, folds and
 * heights, and only then connects the signals that keep them up to date. The destructor writes
 * folds and heights back under the same section.
 */
#include "GroupedItems.h"

#include "CommandBars.h"
#include "FlexGrid.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"

using namespace basRegCtrlEx;

GroupedItems::GroupedItems(const QString& section, const Folds& folds, const basMoveForm::FormPlace& usual,
                           QWidget* owner)
    : QDialog(owner), vfaPicInfo(new FlexGrid(this)), m_section(section), m_folds(folds), m_usual(usual) {
    vfaPicInfo->setObjectName("vfaPicInfo");
    vfaPicInfo->setColumnCount(3);
    vfaPicInfo->setFixedColumns(2);
    vfaPicInfo->setColumnWidth(Group, 20);
    vfaPicInfo->setResizing(FlexGrid::ResizeColumns | FlexGrid::ResizeRows);
    vfaPicInfo->setRowLimits(15, 200);
    vfaPicInfo->setLastColumnExtends(true);
    vfaPicInfo->setWordWrap(true);
    // Always there: else it would come when rows grow, and take the room that they were measured for.
    vfaPicInfo->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
}

int GroupedItems::addItem(const QString& group, const QString& caption) {
    const int row = vfaPicInfo->appendRow();
    vfaPicInfo->setText(row, Group, group);
    vfaPicInfo->setText(row, Caption, caption);
    return row;
}

// Row 3 gives "3RowHeight". Headings count as rows too, so the keys shift when items or groups are
// added.
static QString heightKey(int row) {
    return QString("%1RowHeight").arg(row);
}

void GroupedItems::itemsAdded(CommandBars* bars) {
    vfaPicInfo->fitColumn(Caption, 13);
    // Has to come before folds and heights are read, as both go by the rows including their
    // headings.
    vfaPicInfo->groupByColumn(Group);
    vfaPicInfo->setCurrentCell(1, Value);

    basMoveForm::RestoreForm(this, m_section, m_usual);
    const QString stored = GetAppSettingText(m_section, "Expand");
    int group = 0;
    for (const int row : vfaPicInfo->groupRows()) {
        // Groups without a stored digit take the usual one, so m_folds.usual needs a digit for
        // each group.
        const QChar state = group < stored.size() ? stored[group] : m_folds.usual[group];
        vfaPicInfo->setCollapsed(row, state == m_folds.closed);
        ++group;
    }
    // Settings hold twips: 300 are 20 pixels where a pixel has 15 twips.
    for (int row = 0; row < vfaPicInfo->rowCount(); ++row)
        m_heights << basScreen::toPixels(0, GetAppSettingDouble(m_section, heightKey(row), 300)).height();
    fitRows();
    vfaPicInfo->ensureVisible(0, Value); // the first heading, too

    // From here on m_heights has an entry for each row, which the handler relies on.
    connect(vfaPicInfo, &FlexGrid::rowResized, this,
            [this](int row, int height) { m_heights[row] = height; });
    connect(vfaPicInfo, &FlexGrid::columnResized, this, &GroupedItems::fitRows);
    connect(vfaPicInfo, &FlexGrid::collapsedChanged, this, &GroupedItems::fitRows);
    connect(bars, &CommandBars::run, this, [this](const QString& command) {
        if (command == u"EXPAND" || command == u"COLLAPSE")
            vfaPicInfo->setCollapsed(FlexGrid::All, command == u"COLLAPSE");
    });
}

GroupedItems::~GroupedItems() {
    QString states;
    for (const int row : vfaPicInfo->groupRows())
        states += vfaPicInfo->isCollapsed(row) ? m_folds.closed : m_folds.open;
    SaveAppSetting(m_section, "Expand", states);
    // Saves the user's heights and not the fitted ones, so a row that grew for a long text doesn't
    // stay high.
    for (int row = 0; row < m_heights.size(); ++row)
        SaveAppSetting(m_section, heightKey(row), m_heights[row] * basScreen::GetTwipsPerPixelY());
}

void GroupedItems::fitRows() {
    vfaPicInfo->fitRows();
    // Fitted to 40 with 20 from the user, a row gets 40; with 60 from the user it gets 60.
    for (int row = 0; row < m_heights.size(); ++row)
        vfaPicInfo->setRowHeight(row, std::max(vfaPicInfo->rowHeight(row), m_heights[row]));
}

void GroupedItems::resizeEvent(QResizeEvent* event) {
    // Another window width gives the last column another width and wraps its texts anew, so the
    // rows are measured again.
    QDialog::resizeEvent(event);
    fitRows();
}
