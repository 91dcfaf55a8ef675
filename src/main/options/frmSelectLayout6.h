// Chooses the layout of an album's page, and how photos and captions lie in the layouts of all albums.
#pragma once

#include "OptionFields.h"

#include <QDialog>

class LayoutPicker;
class QCheckBox;
class QPushButton;
class QTabWidget;

class frmSelectLayout6 : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectLayout6(QWidget* owner);

    LayoutPicker* const layouts;  // the page's layout; its buttons need mdlStyleFileIO::serve
    bool ChangeAfterPage() const; // the pages behind take it, too
    // The user has said how photos and captions lie, but not which pages take the layout.
    bool changesOnlyPlaces() const { return m_changesPlaces && !m_choosesPages; }

protected:
    void accept() override;

private:
    void showStates();
    void makeUsual(); // the layout that new albums begin with
    void reset();
    bool ask(const QString& question); // about the tab that is shown

    OptionFields m_fields;
    QTabWidget* m_tabs;
    QCheckBox* chkAfterPage;
    QPushButton* cmdDefault;
    bool m_changesPlaces = false;
    bool m_choosesPages = false;
};
