// The property window of a designer: a small window beside it with a row for each value of what is selected.
#pragma once

#include "Deferred.h"

#include <QStringList>
#include <QWidget>

#include <functional>
#include <optional>

class FlexGrid;

struct Property {
    QString caption;
    QString value;
    // Takes what the user typed or chose. When it answers false, having told why, the editor stays open. A
    // property without it is only shown.
    std::function<bool(const QString& text)> set = {};
    QStringList choices = {};
    bool free = false;                 // other texts than the choices will do
    std::function<void()> button = {}; // a button "..." behind the value
};

struct PropertyPage {
    QString title;
    QList<Property> rows;
};

class frmProperty : public QWidget {
    Q_OBJECT

public:
    // The window's place is kept in that section of the settings.
    frmProperty(QWidget* owner, const QString& section, std::function<PropertyPage()> read);

    ~frmProperty() override;

    void ShowProperty(); // soon, once for many calls
    void take();         // what is still being typed
    void editFirst();    // shows the window with the first value's editor open

signals:
    void readOnlyChosen(); // the user would change what is only shown

protected:
    bool event(QEvent* event) override;
    void showEvent(QShowEvent* event) override;

private:
    void fill();
    void clicked(int row, int column);
    void focusMoved(const QWidget* to);

    std::function<PropertyPage()> m_read;
    PropertyPage m_page;
    FlexGrid* faProperty;
    Deferred m_fill;
    Deferred m_comeBack; // from a message that refused a value, once desktop and program have settled
    int m_clickedRow = -1;
    std::optional<QString> m_refused; // what is still in the editor
};
