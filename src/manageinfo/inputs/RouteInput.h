// The river systems and routes of a job: a tab for each, and for the chosen one its name, division, river
// codes, banks and lines, stations and distance marks.
//
// To place it: create it with the form as host, setRoutes() when the record is loaded, routes() when it is
// saved. Its controls are found by their names. Candidates for the name of works go into cboKojiRosen.
#pragma once

#include "RouteRecord.h"

#include <QWidget>

class CodeTable;
class InputHost;
class QComboBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QTabBar;
class StationTable;
class frmSelectRosen;

class RouteInput : public QWidget {
    Q_OBJECT

public:
    // Works choose a name from their candidates, engagements have a code too.
    enum Kind { Works, Engagement };
    RouteInput(Kind kind, InputHost& host, QWidget* parent = nullptr);

    QList<RouteRecord> routes() const { return m_routes; }
    void setRoutes(const QList<RouteRecord>& routes);
    void addRoute(const RouteRecord& route); // and shows it
    void addRoute(const QString& code, const QString& name);
    void showRoute(int index);

    void setReadOnly(bool readOnly);

signals:
    void changed(); // by the user

private:
    void makeControls();
    void layOut();
    void showTabs(int current);
    void showCurrent();
    void enableFields();
    void store();
    void convertFields();
    void removeRoute();
    void pickRoute();

    Kind m_kind;
    InputHost& m_host;
    QList<RouteRecord> m_routes;
    int m_shown = -1; // the route to which the fields belong; -1 while they are filled
    bool m_readOnly = false;

    QTabBar* tabRosenInfo;
    QLabel* lblSuikeiInfo;
    QPushButton* cmdAddRosen;
    QPushButton* cmdDelRosen;
    QPushButton* cmdEditRosen;
    QLineEdit* m_code = nullptr; // txtGyomuRosenCode
    QLineEdit* m_name;           // txtGyomuRosen or that of cboKojiRosen
    QComboBox* cboKojiRosen = nullptr;
    QComboBox* cboDivision;
    CodeTable* m_rivers;
    CodeTable* m_sides;
    StationTable* m_stations;
    StationTable* m_marks;
    frmSelectRosen* m_picker = nullptr;
};
