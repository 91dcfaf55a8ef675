// The names that the masters offer for a folder, to pick or to type: filtered by their readings, for a level
// and the folders above it.
#pragma once

#include <QWidget>

class ListView;
class ProjectDatabase;
class QCheckBox;
class QComboBox;
class QPushButton;
class ReadingTabs;

class FolderNamePicker : public QWidget {
    Q_OBJECT

public:
    // The standard of the job says how it writes the names of the masters.
    explicit FolderNamePicker(const ProjectDatabase& job, QWidget* parent = nullptr);

    // The names of the folders from the top down to the one that gets the new one.
    void showNames(const QStringList& above);
    void hideNames();
    void reload(); // a master was changed or exchanged

    int level() const { return m_level; } // of the new folder; 0: none
    QString levelName() const;
    QString name() const;
    void enterName(); // the keyboard goes there

signals:
    void chosen(); // by a double click

private:
    void build();
    void showList();
    QStringList usualNames() const;
    void edit();
    QStringList offered() const;
    QString asInJob(int level, const QString& name) const;

    const ProjectDatabase& m_job;
    int m_level = 0;
    QStringList m_above;

    ReadingTabs* tabQueryChar;
    ListView* lvName;
    QCheckBox* chkFilter;
    QComboBox* cboName;
    QPushButton* cmdEdit;
    QPushButton* cmdSwitch;
};
