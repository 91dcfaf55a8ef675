// The lists of words that are offered for the fields of a job's record and of photos. All changes wait for
// OK.
#pragma once

#include "Database.h"
#include "ListEditor.h"
#include "WordLists.h"

#include <map>
#include <optional>

class NameDialog;
class QComboBox;
class QTabBar;

class frmCandidate : public ListEditor {
    Q_OBJECT

public:
    // Without the master of jobs only the words of photos are offered.
    frmCandidate(const Database& kojiInfo, const Database& picInfo, QWidget* owner = nullptr);

    void choose(WordList list);

protected:
    void addEntry() override;
    void editEntry(QTreeWidgetItem* row) override;
    bool deleteEntry(QTreeWidgetItem* row) override;
    bool moveEntry(int from, int to) override;
    bool canAdd() const override { return m_current && m_current->stored; }
    QString changed() const override;
    void keepChanges() override;

private:
    struct Words {
        std::optional<QStringList> stored; // nothing when the master can't be read
        QStringList names;
        bool isChanged() const { return stored && names != *stored; }
    };

    const Database& masterOf(const WordListInfo& info) const {
        return info.isOfJob() ? m_kojiInfo : m_picInfo;
    }
    void chooseTab();
    void chooseList();
    bool accepts(QWidget* owner, QString& name, int place) const; // place -1: a new word
    void reset();

    Database m_kojiInfo;
    Database m_picInfo;
    std::map<WordList, Words> m_lists; // those that were shown
    const WordListInfo* m_info = nullptr;
    Words* m_current = nullptr;

    QTabBar* tabClass;
    QLabel* lblClass;
    QComboBox* cboClass;
    QPushButton* cmdReset;
};
