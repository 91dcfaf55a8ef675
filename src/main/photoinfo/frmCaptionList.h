// Lets the user pick a word of a list, or one of the job's survey points. He can edit the list on the way.
#pragma once

#include "WordLists.h"

#include <QDialog>

#include <optional>

class ListView;
class ProjectDatabase;
class QPushButton;

class frmCaptionList : public QDialog {
    Q_OBJECT

public:
    // Without a list of words: the survey points. What they are for is called by the name; the present text
    // is selected when it is one of them.
    frmCaptionList(ProjectDatabase& job, std::optional<WordList> words, const QString& name,
                   const QString& present, QWidget* owner);

    QString SelCaption() const; // the chosen one

private:
    void fill();
    void select(const QString& name);
    void edit();

    ProjectDatabase& m_job;
    const std::optional<WordList> m_words;
    ListView* lvwList;
    QPushButton* cmdOK;
};
