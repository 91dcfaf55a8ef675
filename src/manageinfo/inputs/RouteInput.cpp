/*
 * Edits the routes of a record, with a tab for each and one set of fields for the route in front.
 * The data is in m_routes, and m_shown is the index of the entry that the fields stand for. A
 * change of tab runs showCurrent(), which fills the fields; a change in a field runs store(),
 * which copies them all back. While the fields are being filled m_shown is -1, and store() then
 * does nothing. What adds or removes routes has to go on to showTabs(), so that tabs, fields and
 * their enabled state follow.
 */
#include "RouteInput.h"

#include "CodeTable.h"
#include "InputHost.h"
#include "Messages.h"
#include "StationTable.h"
#include "basComboBox.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"
#include "frmSelectRosen.h"

#include <QApplication>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTabBar>

#include <algorithm>

static constexpr TextRule CodeRule{1, 5}, NameRule{6, 254};

RouteInput::RouteInput(Kind kind, InputHost& host, QWidget* parent)
    : QWidget(parent), m_kind(kind), m_host(host) {
    // The controls must exist before they are laid out and connected. The empty list at the end of
    // the constructor then brings about the state without routes: no tabs, and fields that can't
    // be used.
    makeControls();
    layOut();
    connect(tabRosenInfo, &QTabBar::currentChanged, this, &RouteInput::showCurrent);
    connect(cmdAddRosen, &QPushButton::clicked, this, [this] {
        addRoute({});
        emit changed();
        (m_code ? m_code : m_name)->setFocus();
    });
    connect(cmdDelRosen, &QPushButton::clicked, this, &RouteInput::removeRoute);
    connect(cmdEditRosen, &QPushButton::clicked, this, &RouteInput::pickRoute);
    for (QLineEdit* box : {m_code, m_name, cboDivision->lineEdit()}) {
        // The Works kind has no box for a code, so m_code is null there.
        if (!box) continue;
        // textChanged also comes when the program sets a text, which is how a converted text
        // reaches the record; showCurrent() holds store() off by m_shown.
        connect(box, &QLineEdit::textChanged, this, &RouteInput::store);
        connect(box, &QLineEdit::editingFinished, this, &RouteInput::convertFields);
    }
    for (GridInput* table : std::initializer_list<GridInput*>{m_rivers, m_sides, m_stations, m_marks})
        connect(table, &GridInput::changed, this, &RouteInput::store);
    setRoutes({});
}

void RouteInput::makeControls() {
    const auto button = [](const char* name, const QString& caption) {
        auto* made = new QPushButton(caption);
        made->setObjectName(name);
        return made;
    };
    cmdAddRosen = button("cmdAddRosen", "追加(&A)");
    cmdDelRosen = button("cmdDelRosen", "削除(&D)");
    cmdEditRosen = button("cmdEditRosen", "選択...");
    tabRosenInfo = new QTabBar;
    tabRosenInfo->setObjectName("tabRosenInfo");
    tabRosenInfo->setExpanding(false);
    lblSuikeiInfo = new QLabel("(追加ボタンをクリックしてください)");
    lblSuikeiInfo->setObjectName("lblSuikeiInfo");

    if (m_kind == Works) {
        cboKojiRosen = new QComboBox;
        cboKojiRosen->setObjectName("cboKojiRosen");
        basComboBox::MakeEditable(cboKojiRosen);
        m_name = cboKojiRosen->lineEdit();
        // A text set by the program counts as unmodified, and convertFields() would pass over it.
        // An entry chosen from the list is the user's change, so it is marked as one.
        connect(cboKojiRosen, &QComboBox::activated, m_name, [this] { m_name->setModified(true); });
    } else {
        m_code = new QLineEdit;
        m_code->setObjectName("txtGyomuRosenCode");
        m_host.limit(m_code, CodeRule);
        m_code->setFixedWidth(m_code->fontMetrics().horizontalAdvance("000000") + 12);
        basIMEMode::SetIMEMode(m_code, basIMEMode::Closed);
        m_name = new QLineEdit;
        m_name->setObjectName("txtGyomuRosen");
        for (QLineEdit* box : {m_code, m_name})
            basStandardCtrl::SelectAllOnFocus(box);
    }
    m_host.limit(m_name, NameRule);

    cboDivision = new QComboBox;
    cboDivision->setObjectName("cboDivision");
    basComboBox::MakeEditable(cboDivision);
    cboDivision->addItems({"1", "2", "3", "0"});
    basStandardCtrl::SetMaxLength(cboDivision->lineEdit(), 1);
    basStandardCtrl::FilterDigitKey(cboDivision->lineEdit());
    basIMEMode::SetIMEMode(cboDivision, basIMEMode::Closed);

    m_rivers = new CodeTable(CodeTable::Rivers, m_host);
    m_sides = new CodeTable(CodeTable::Sides, m_host);
    m_stations = new StationTable(StationTable::Stations);
    m_marks = new StationTable(StationTable::DistanceMarks);
}

void RouteInput::layOut() {
    const auto label = [](const QString& caption, QWidget* buddy) {
        auto* made = new QLabel(caption);
        made->setBuddy(buddy);
        return made;
    };
    // The combo box itself has to go into the layout, not the line edit inside it that m_name
    // points to.
    QWidget* name = cboKojiRosen ? static_cast<QWidget*>(cboKojiRosen) : m_name;

    auto* layout = new QGridLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    auto* routes = new QHBoxLayout;
    routes->addWidget(cmdAddRosen);
    routes->addWidget(cmdDelRosen);
    // The hint and the tabs share this space: showTabs() makes just one of them visible.
    routes->addWidget(lblSuikeiInfo, 1);
    routes->addWidget(tabRosenInfo, 1);
    layout->addLayout(routes, 0, 0, 1, 2);

    auto* fields = new QGridLayout;
    auto* names = new QHBoxLayout;
    if (m_code) names->addWidget(m_code);
    names->addWidget(name, 1);
    names->addWidget(cmdEditRosen);
    fields->addWidget(
        m_code ? label("対象水系路線コード/名称(&W):", m_code) : label("対象水系路線名(&W):", name), 0, 0);
    fields->addLayout(names, 0, 1, 1, 2);
    fields->addWidget(label("現道-旧道区分(&S):", cboDivision), 1, 0);
    fields->addWidget(cboDivision, 1, 1);
    fields->setColumnStretch(2, 1);
    layout->addLayout(fields, 1, 0, 1, 2);

    layout->addWidget(label("対象河川コード(&K):", m_rivers), 2, 0);
    layout->addWidget(label("左右岸上下線コード(&L):", m_sides), 2, 1);
    layout->addWidget(m_rivers, 3, 0);
    layout->addWidget(m_sides, 3, 1);
    layout->addWidget(label("測点情報(&P):", m_stations), 4, 0);
    layout->addWidget(label("距離標情報(&M):", m_marks), 4, 1);
    layout->addWidget(m_stations, 5, 0);
    layout->addWidget(m_marks, 5, 1);
    layout->setRowStretch(3, 1);
    layout->setRowStretch(5, 1);
}

// Routes

void RouteInput::setRoutes(const QList<RouteRecord>& routes) {
    // The tables below are only borrowed for converting, so store() must find no route to write to
    // meanwhile.
    m_shown = -1;
    m_routes = routes;
    // Older forms left places shorter or longer than their tables show them.
    for (RouteRecord& route : m_routes) {
        // What goes in by setPairs() comes back from pairs() in the form that store() would write,
        // so a later store() doesn't alter places that nobody has touched.
        m_stations->setPairs(route.Sokuten);
        m_marks->setPairs(route.Kyorihyo);
        route.Sokuten = m_stations->pairs();
        route.Kyorihyo = m_marks->pairs();
    }
    showTabs(0);
}

void RouteInput::addRoute(const RouteRecord& route) {
    m_routes << route;
    showTabs(int(m_routes.size()) - 1);
}

void RouteInput::addRoute(const QString& code, const QString& name) {
    RouteRecord route;
    route.RosenCode = m_host.convert(code, CodeRule.mode, CodeRule.limit);
    route.Rosen = m_host.convert(name, NameRule.mode, NameRule.limit);
    // The same name is the same route unless both have codes that differ. A known route without a
    // code takes over the code 12 of a new one of its name; codes 12 and 34 under one name stay
    // two routes. A route without a name is added each time.
    for (int there = 0; there < m_routes.size(); ++there) { // a later registration file names it again
        RouteRecord& known = m_routes[there];
        const bool isOther =
            !known.RosenCode.isEmpty() && !route.RosenCode.isEmpty() && known.RosenCode != route.RosenCode;
        if (route.Rosen.isEmpty() || known.Rosen != route.Rosen || isOther) continue;
        if (known.RosenCode.isEmpty()) known.RosenCode = route.RosenCode;
        return showTabs(there);
    }
    addRoute(route);
}

void RouteInput::showRoute(int index) {
    tabRosenInfo->setCurrentIndex(index);
}

void RouteInput::showTabs(int current) {
    {
        // Tabs that come and go would run showCurrent() at each step. It is called once below
        // instead, which is needed anyway when the index stays the same but another route stands
        // there.
        const QSignalBlocker quiet(tabRosenInfo);
        while (tabRosenInfo->count() > m_routes.size())
            tabRosenInfo->removeTab(tabRosenInfo->count() - 1);
        // Tabs are numbered by position and removed from the end, so deleting route 2 of 3 leaves
        // the tabs 1 and 2.
        while (tabRosenInfo->count() < m_routes.size())
            tabRosenInfo->addTab(QString::number(tabRosenInfo->count() + 1));
        tabRosenInfo->setCurrentIndex(current);
    }
    tabRosenInfo->setVisible(!m_routes.isEmpty());
    lblSuikeiInfo->setVisible(m_routes.isEmpty());
    showCurrent();
    enableFields();
}

void RouteInput::showCurrent() {
    // What is being typed still belongs to the route shown so far.
    const QWidget* focus = QApplication::focusWidget();
    // The form's own buttons hold no text being typed, so they may keep the focus.
    const bool isOwnButton = qobject_cast<const QAbstractButton*>(focus) && focus->parentWidget() == this;
    // Taking the focus away ends the typing while m_shown is still the old index, so store()
    // writes to the old route. This has to come before m_shown is reset.
    if (isAncestorOf(focus) && !isOwnButton) tabRosenInfo->setFocus();
    // From here to the end each setter may signal a change; with a valid index store() would copy
    // half-filled fields over the record.
    m_shown = -1;
    // Without routes the index is -1 and value() gives an empty record, which clears the fields.
    const RouteRecord route = m_routes.value(tabRosenInfo->currentIndex());
    if (m_code) m_code->setText(route.RosenCode);
    if (cboKojiRosen)
        basComboBox::SetComboText(cboKojiRosen, route.Rosen);
    else
        m_name->setText(route.Rosen);
    m_name->setToolTip(m_readOnly ? route.Rosen : QString()); // long ones can still be read
    basComboBox::SetComboText(cboDivision, route.RoadDivision);
    if (m_readOnly) { // whatever stands there can be read
        const auto widen = [](QWidget* box, const QString& text, int frame) {
            const int usual = box->minimumWidth() ? box->minimumWidth() : box->sizeHint().width();
            // The fixed width is also the minimum width at the next call, so a box grows for a
            // longer text but doesn't shrink again for a shorter one.
            box->setFixedWidth(std::max(usual, box->fontMetrics().horizontalAdvance(text) + frame));
        };
        if (m_code) widen(m_code, route.RosenCode, 12);
        widen(cboDivision, route.RoadDivision, 40);
    }
    m_rivers->setCodes(route.KasenCodes);
    m_sides->setCodes(route.LRCodes);
    m_stations->setPairs(route.Sokuten);
    m_marks->setPairs(route.Kyorihyo);
    m_shown = tabRosenInfo->currentIndex();
}

// The record follows every change at once, so that none is lost, however the form is left.
void RouteInput::store() {
    if (m_shown < 0) return;
    RouteRecord& route = m_routes[m_shown];
    if (m_code) route.RosenCode = m_code->text();
    route.Rosen = m_name->text();
    route.RoadDivision = cboDivision->currentText();
    route.KasenCodes = m_rivers->codes();
    route.LRCodes = m_sides->codes();
    route.Sokuten = m_stations->pairs();
    route.Kyorihyo = m_marks->pairs();
    emit changed();
}

// Only what the user has changed; others may store texts in a form of their own.
void RouteInput::convertFields() {
    const auto convert = [this](QLineEdit* box, const TextRule& rule) {
        // Of the three calls below only the one for the box that has just been left does anything.
        if (!box || box != sender() || !box->isModified()) return;
        const QString text = m_host.convert(box->text(), rule.mode, rule.limit);
        // This sets off textChanged and so store(), and it marks the box as unmodified, so the
        // text isn't converted again until the user edits it.
        if (text != box->text()) box->setText(text);
    };
    convert(m_code, CodeRule);
    convert(m_name, NameRule);
    convert(cboDivision->lineEdit(), {1, 1});
}

void RouteInput::removeRoute() {
    const int current = tabRosenInfo->currentIndex();
    const QString question =
        QString("水系-路線情報 「%1」 番のデータを削除します。\r\n"
                "（その情報に含まれる対象水系路線名、現道-旧道区分、対象河川コードなどのデータも"
                "削除されます）\r\nよろしいですか？")
            .arg(tabRosenInfo->tabText(current));
    if (!Messages::ask(window(), question, "水系-路線情報の削除", QMessageBox::Yes, QMessageBox::Warning))
        return;
    // After the removal the old index would stand for another route or for none, and moving the
    // focus in showCurrent() could still set off store().
    m_shown = -1;
    m_routes.removeAt(current);
    showTabs(0);
    // The delete button is disabled now that no route is left, so the focus goes to the one button
    // that still helps.
    if (m_routes.isEmpty()) cmdAddRosen->setFocus();
    emit changed();
}

void RouteInput::pickRoute() {
    if (!m_picker) m_picker = new frmSelectRosen(this);
    const Master codes = m_host.usesAgricultureCodes() ? Master::NNCode : Master::Tecris;
    if (!m_picker->open(m_host.masterPath(codes))) return;
    // The index is taken before the dialog runs and checked against the list afterwards, since
    // exec() lets other events be handled in between.
    const int current = tabRosenInfo->currentIndex();
    m_picker->setSelectRosenCode(m_routes.value(current).RosenCode);
    m_picker->exec();
    if (!m_picker->Selected() || current >= m_routes.size()) return;
    RouteRecord& route = m_routes[current];
    route.RosenCode = m_host.convert(m_picker->SelectRosenCode(), CodeRule.mode, CodeRule.limit);
    route.Rosen = m_host.convert(m_picker->SelectRosen(), NameRule.mode, NameRule.limit);
    // The record is written first and the fields follow it. store() stays silent while they are
    // filled, so changed() is emitted here.
    showCurrent();
    emit changed();
}

void RouteInput::setReadOnly(bool readOnly) {
    m_readOnly = readOnly;
    // The tables must know how to show places before showCurrent() fills them again.
    m_stations->setAsWritten(readOnly);
    m_marks->setAsWritten(readOnly);
    showCurrent();
    enableFields();
}

void RouteInput::enableFields() {
    const bool enabled = !m_readOnly && !m_routes.isEmpty();
    // Adding needs no route to be there, as it is the way to the first one.
    cmdAddRosen->setEnabled(!m_readOnly);
    cmdDelRosen->setEnabled(enabled);
    cmdEditRosen->setEnabled(enabled);
    cboDivision->setEnabled(enabled);
    if (m_code) m_code->setEnabled(enabled);
    (cboKojiRosen ? static_cast<QWidget*>(cboKojiRosen) : m_name)->setEnabled(enabled);
    // The tables become read-only, not disabled, so they can still be scrolled. Without a route
    // they are read-only too, as there would be nothing to store their texts in.
    for (GridInput* table : std::initializer_list<GridInput*>{m_rivers, m_sides, m_stations, m_marks})
        table->setReadOnly(!enabled);
}
