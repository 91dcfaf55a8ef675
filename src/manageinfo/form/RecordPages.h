// The pages of a record's form, made from its rows for one standard.
#pragma once

#include "FieldControl.h"

#include <QTabWidget>

class BoundaryInput;
class QGridLayout;
class QLabel;
class QPushButton;
class RouteInput;
class frmSelectOrder;

class RecordPages : public QTabWidget {
    Q_OBJECT

public:
    RecordPages(const RecordForm& form, int standard, InputHost& host);

    const RecordForm& form() const { return m_form; }

    void show(const JobRecord& record);
    JobRecord record() const;
    // All, or all but what stays open in a job whose record belongs to another system; only that is then
    // given back by record().
    void lock(bool isLinked);

    // A value from elsewhere for a field, by its name; of several names the first one that the form has
    // counts.
    bool canAdd(const QString& names) const;
    void add(const QString& names, const QString& code, const QString& text);
    // The question before impossible coordinates are saved; empty when there are none.
    QString warnings() const;
    // Candidates that the user has typed go into the master.
    void addWords(const Database& master) const;

    // The field to which a control belongs; null when it is none.
    const Field* fieldOf(const QWidget* control) const;
    QWidget* controlOf(const Field& field) const;
    QString help(const Field& field) const;
    // Turns to the page of an item of the check; its control, or null.
    QWidget* openItem(int item, int route);
    // Where the Tab key begins on the page, and where it ends; null when nothing takes it.
    QWidget* tabStop(bool first) const;

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Row {
        const Field* field;
        int page;
        FieldControl control;
    };
    const FieldControl* controlAt(const QString& names) const;
    void addPage(const Field& field);
    void addHeading(const Field& field);
    void addField(const Field& field);
    QLabel* makeLabel(const Field& field, QWidget* control);
    QPushButton* makeAid(const Field& field, QWidget* control);
    void finishPage();
    void fillCandidates(const Database& master, const char* table, const Field& field);
    void pickProjectNumber(QWidget* box);
    void pickWorkKinds(QWidget* box);
    void takeOrderer(const frmSelectOrder& orderer);
    void keepOrdererName();

    const RecordForm& m_form;
    int m_standard;
    InputHost& m_host;
    QList<Row> m_rows;
    QGridLayout* m_page = nullptr; // in the making
    BoundaryInput* m_boundary = nullptr;
    RouteInput* m_routes = nullptr;
    bool m_isLinked = false;
};
