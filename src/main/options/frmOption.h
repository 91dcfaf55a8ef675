// The options of the program, on pages. They are made from the table of options; only what isn't an option
// stands here: the buttons that do something at once, and the choice of a page layout.
#pragma once

#include "OptionFields.h"
#include "mdlLX5RegView.h"

#include <QDialog>

class JobSession;
class LayoutPicker;
class QListWidget;
class QStackedWidget;

class frmOption : public QDialog {
    Q_OBJECT

public:
    frmOption(JobSession& session, QWidget* owner);

    LayoutPicker* const layouts; // of new albums; its buttons need mdlStyleFileIO::serve
    void showPage(OptionPage page);

signals:
    void StartBackup(); // now, with what the page says, which is stored

protected:
    void accept() override;

private:
    void addPages();
    void addViewButtons(QWidget* page);
    void addHistoryButtons(QWidget* page);
    void addBackupButton(QWidget* page);
    void turnPage(int step);
    void showStates();
    void reset();
    bool confirmExifDate();
    void store();
    void storeJob(std::optional<OptionPage> only = {});

    bool canChangeJob() const;

    JobSession& m_session;
    OptionFields m_fields;
    std::map<mdlLX5RegView::View, QList<mdlLX5RegView::ViewColumn>> m_columns;
    QListWidget* lvwTab;
    QStackedWidget* tabMain;
};
