// The window in which the user decides what a check demands: of the works or the engagement, together with
// the supplement that some standards have, or of the photos.
#pragma once

#include "CheckSettings.h"

#include <QDialog>

class QCheckBox;
class QComboBox;
class QGroupBox;
class QLabel;
class QTabWidget;

class frmCheckSettings : public QDialog {
    Q_OBJECT

public:
    frmCheckSettings(CheckGroup group, int code, QWidget* owner);

    // Show it for a job or a medium. Without an index file the works are those that the photo file tells of.
    static void showForIndex(int indexC, int indexD, QWidget* owner);
    static void showForPhotos(int photo, QWidget* owner);

    void accept() override;

private:
    struct Row {
        const CheckSetting* setting;
        CheckGroup group;
        int page;
        QWidget* control;
        int value; // what the user wants, also while it is greyed
    };

    void addRows(CheckGroup group);
    void addControl(const CheckSetting& setting, CheckGroup group);
    void addGuide();
    void showGuide();
    void explainLevels();
    void change(const QWidget* control, int value);
    bool isLocked(const CheckSetting& setting) const; // by the standard
    void refresh();
    void resetPage();

    const CheckGroup m_group;
    const int m_code;
    QList<Row> m_rows; // each below those on which it hangs

    QCheckBox* chkDataCheck; // the standard holds
    QTabWidget* tabMain;
    QLabel* lblGuide = nullptr;           // of photos
    QComboBox* cboFolderTypeJS = nullptr; // null where the kind of the works makes no difference
};
