// The window of the quick search. It stays open beside the main window while the user goes from hit to hit.
#pragma once

#include "QuickSearch.h"

#include <QDialog>

class QButtonGroup;
class QCheckBox;
class QComboBox;
class QPushButton;

class frmSearch : public QDialog {
    Q_OBJECT

public:
    explicit frmSearch(QWidget* owner = nullptr);

    QuickSearch search() const;
    void showOptions(bool shown);
    void enterText(); // the keyboard goes there
    // What was found is out of date: the next search begins where the user is then.
    void beginAnew() { m_isNew = true; }

signals:
    // The user has changed something since the last time, or begins anew.
    void searchNext(bool isNew);

protected:
    void showEvent(QShowEvent* event) override;

private:
    QWidget* makeTargets();
    QWidget* makeItems();
    void next();

    QComboBox* cboSearchText;
    QButtonGroup* optSearchTarget;
    QWidget* m_items;
    QList<QCheckBox*> chkItem;
    QPushButton* cmdOption;
    QPushButton* cmdSearchNext;
    bool m_isNew = true;
};
