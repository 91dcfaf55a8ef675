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

    void show(const JobRecord& record);
    JobRecord record() const;
    // All but the orderer's person in charge, when that may still be changed.
    void lock(bool exceptContact);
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

    const RecordForm& m_form;
    int m_standard;
    InputHost& m_host;
    QList<Row> m_rows;
    QGridLayout* m_page = nullptr; // in the making
    BoundaryInput* m_boundary = nullptr;
    RouteInput* m_routes = nullptr;
};
