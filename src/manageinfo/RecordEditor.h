// The window in which a job's record is edited. Its form, a table of fields, makes the difference between the
// families of standards.
#pragma once

#include "InputHost.h"
#include "JobRecord.h"

#include <QDialog>
#include <QMessageBox>
#include <QPointer>

#include <span>

class QLabel;
class QPushButton;
class RecordPages;
struct Field;
struct ImportRow;
struct RecordForm;

class RecordEditor : public QDialog, private InputHost {
    Q_OBJECT

public:
    // The code of the standard. Setting it lays the window out and loads the record; it comes first.
    int RuleType() const { return m_ruleType; }
    void setRuleType(int code);

    // The record can only be read, or only the orderer's person in charge be changed.
    bool ReadOnly() const { return m_readOnly; }
    void setReadOnly(bool readOnly);
    bool IsPortal() const { return m_portal; }
    void setIsPortal(bool portal);

    // Where the cursor begins: an item by the number that findings of the check give it. Routes count from 1.
    void SetFocusPos(int item, int route = 0);

    bool OKClick() const { return result() == Accepted; } // the record was saved

    void accept() override;
    void reject() override;

protected:
    RecordEditor(const RecordForm& form, std::span<const ImportRow> imports, QWidget* owner);
    // What has to be changed in a record of older versions before it is shown.
    virtual void modernize(JobRecord&) const {}

    bool focusNextPrevChild(bool next) override;
    void showEvent(QShowEvent* event) override;

private:
    QString convert(const QString& text, int mode, int limit) override;
    QString masterPath(Master master) const override;
    bool usesAgricultureCodes() const override;

    void layOut();
    void load();
    void begin();
    void focusMoved(QWidget* now);
    QWidget* leaveFor(QWidget& button) const;
    bool ask(const QString& question);
    bool save();

    const RecordForm& m_form;
    std::span<const ImportRow> m_imports; // what registration files have for the form
    int m_ruleType = 0;
    bool m_readOnly = false;
    bool m_portal = false;
    bool m_begun = false;
    JobRecord m_read;   // as the job had it
    JobRecord m_loaded; // as the form showed it first
    QPointer<QWidget> m_first;
    const Field* m_field = nullptr; // that has the focus
    QString m_entered;              // its text when it got it

    RecordPages* tabMain = nullptr;
    QLabel* lblContexts;
    QPushButton* cmdReadFileC;
    QPushButton* cmdReadFileT;
    QPushButton* cmdOK;
    QPushButton* cmdCancel;
};
