// The river systems and routes of a record as a list of codes and names. What else hangs on a route stays
// with its row; the places with which the first one begins have boxes elsewhere in the form.
#pragma once

#include "ListInput.h"
#include "RouteRecord.h"

class PlacesInput;
class frmSelectRosen;

class RouteListInput : public ListInput {
    Q_OBJECT

public:
    RouteListInput(const Rules& rules, InputHost& host, QWidget* parent = nullptr);

    QList<RouteRecord> routes() const;
    void setRoutes(const QList<RouteRecord>& routes);

    // Shows the places of whatever route is the first one, and takes what is typed there.
    void attach(PlacesInput* places);

    // Nothing happens when the list has the pair already.
    void AddRosenRow(const QString& code, const QString& name) { addOnce({code, name}); }

protected:
    void pickNew() override;
    void pickInstead(int row) override;
    void removeRow(int row) override;
    bool keyPressed(QKeyEvent* event) override;

private:
    bool pick(const QStringList& preset);
    RouteRecord routeAt(int row) const;
    int firstRow() const;
    void showPlaces();

    QList<PlacesInput*> m_places;
    int m_first = 0; // the row whose places they show
    frmSelectRosen* m_picker = nullptr;
};
