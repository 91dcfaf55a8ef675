// Changes chosen items of the photo information of many photos at once: the selected ones, all of the folder,
// or those of the folders below it, too.
#pragma once

#include "BatchChange.h"
#include "PhotoItems.h"

#include <QDialog>

#include <array>

class DateField;
class JobSession;
class QButtonGroup;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QLayout;
class QPushButton;
class TextBox;

class frmPicInfoInit : public QDialog {
    Q_OBJECT

public:
    enum Scope { Selected, InFolder, FromFolderDown };
    using Photos = std::array<QList<int>, 3>; // of each scope; an empty one isn't offered
    frmPicInfoInit(JobSession& session, const Photos& photos, Scope scope, QWidget* owner);
    ~frmPicInfoInit() override;

    void accept() override;

private:
    QLayout* makeScopes(Scope scope);
    QCheckBox* addItem(const char* name, const QString& caption, QLayout* editors);
    QLayout* makeText(TextBox*& box, const char* name, PhotoItem item);
    QLayout* makeDate();
    QLayout* makeValues();
    QLayout* makePrinting();
    void updateFields();
    void conform(TextBox* box);
    BatchChange::Changes changes() const;
    QString noticeOfCounts(const QList<int>& photos) const;

    JobSession& m_session;
    Photos m_photos;

    QButtonGroup* optScope;
    QGridLayout* m_items;
    QList<QCheckBox*> m_checks;
    QList<std::pair<TextBox*, PhotoItem>> m_texts;

    QCheckBox *chkTitle, *chkPlace, *chkDate, *chkKanri, *chkFlags, *chkPresentFlags, *chkPrint, *chkExport;
    TextBox *txtTitle, *txtPlace, *txtKanri;
    QButtonGroup *optDate, *optKanri, *optExport;
    DateField* dtpDate;
    QCheckBox *chkDateFlag, *chkKanriFlag, *chkPrintFlag;
    QComboBox *cboFlags, *cboPresentFlags, *cboPrint;
    QPushButton* cmdOK;
};
