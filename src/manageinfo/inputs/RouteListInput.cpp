#include "RouteListInput.h"

#include "FlexGrid.h"
#include "PlacesInput.h"
#include "frmSelectRosen.h"

#include <QKeyEvent>

RouteListInput::RouteListInput(const Rules& rules, InputHost& host, QWidget* parent)
    : ListInput({.grid = "vfaGyomuRosen",
                 .add = "cmdAddRosen",
                 .edit = "cmdEditRosen",
                 .remove = "cmdDelRosen",
                 .letters = "ASL",
                 .fewestRows = 5,
                 .columns = {{rules[0], true, 60}, {rules[1], false}}},
                host, parent) {
    connect(this, &GridInput::changed, this, &RouteListInput::showPlaces);
}

// --- routes ----------------------------------------------------------------------------------------------

RouteRecord RouteListInput::routeAt(int row) const {
    auto route = m_grid->rowData(row).value<RouteRecord>();
    const QStringList shown = texts(row);
    route.RosenCode = shown[0];
    route.Rosen = shown[1];
    for (QList<StationPair>* pairs : {&route.Sokuten, &route.Kyorihyo})
        pairs->removeIf([](const StationPair& pair) { return pair.isEmpty(); });
    return route;
}

QList<RouteRecord> RouteListInput::routes() const {
    QList<RouteRecord> routes;
    for (int row = 0; row < m_grid->rowCount(); ++row)
        if (const RouteRecord route = routeAt(row); route != RouteRecord()) routes << route;
    return routes;
}

void RouteListInput::setRoutes(const QList<RouteRecord>& routes) {
    QList<QStringList> rows;
    for (const RouteRecord& route : routes)
        rows << QStringList{route.RosenCode, route.Rosen};
    setRows(rows);
    for (int row = 0; row < routes.size(); ++row)
        m_grid->setRowData(row, QVariant::fromValue(routes[row]));
    showPlaces();
}

// Places that have no route yet make one without a name.
int RouteListInput::firstRow() const {
    for (int row = 0; row < m_grid->rowCount(); ++row)
        if (routeAt(row) != RouteRecord()) return row;
    return 0;
}

// --- places ----------------------------------------------------------------------------------------------

void RouteListInput::attach(PlacesInput* places) {
    m_places << places;
    connect(places, &PlacesInput::changed, this, [this, places] {
        auto route = m_grid->rowData(m_first).value<RouteRecord>();
        places->storeFirst(route);
        m_grid->setRowData(m_first, QVariant::fromValue(route));
    });
}

void RouteListInput::showPlaces() {
    m_first = firstRow();
    for (PlacesInput* places : std::as_const(m_places))
        places->showFirst(routeAt(m_first));
}

// --- picking ---------------------------------------------------------------------------------------------

bool RouteListInput::pick(const QStringList& preset) {
    if (!m_picker) m_picker = new frmSelectRosen(this);
    if (!m_picker->open(m_host.masterPath(Master::Tecris))) return false;
    m_picker->setSelectRosenCode(preset.value(0));
    m_picker->exec();
    return m_picker->Selected();
}

void RouteListInput::pickNew() {
    if (pick({})) AddRosenRow(m_picker->SelectRosenCode(), m_picker->SelectRosen());
}

void RouteListInput::pickInstead(int row) {
    if (pick(texts(row))) setTexts(row, {m_picker->SelectRosenCode(), m_picker->SelectRosen()});
}

// Its places stand on another page: whoever deletes a wrong route hasn't seen them. They are the next one's.
void RouteListInput::removeRow(int row) {
    const RouteRecord gone = row == m_first ? routeAt(row) : RouteRecord();
    ListInput::removeRow(row);
    const int first = firstRow();
    auto next = m_grid->rowData(first).value<RouteRecord>();
    if (next.Sokuten.isEmpty()) next.Sokuten = gone.Sokuten;
    if (next.Kyorihyo.isEmpty()) next.Kyorihyo = gone.Kyorihyo;
    m_grid->setRowData(first, QVariant::fromValue(next));
    showPlaces();
}

bool RouteListInput::keyPressed(QKeyEvent* event) {
    if (event->key() != Qt::Key_Delete || event->modifiers() || isReadOnly())
        return ListInput::keyPressed(event);
    removeChosen();
    return true;
}
