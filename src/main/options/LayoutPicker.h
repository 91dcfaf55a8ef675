// Chooses a page layout: one that ships with the program, or one of the user's own, which he makes, edits and
// deletes from here. What these buttons do is mdlStyleFileIO's.
#pragma once

#include "Deferred.h"
#include "PageLayouts.h"

#include <QWidget>

class LayoutPicture;
class QListWidget;
class QListWidgetItem;
class QPushButton;
class QRadioButton;
class QStackedWidget;

class LayoutPicker : public QWidget {
    Q_OBJECT

public:
    explicit LayoutPicker(bool canDelete, QWidget* parent = nullptr);

    // A built-in layout that isn't there becomes the one for three photos; one of the user's leaves nothing
    // chosen.
    void choose(int id, const QString& key);
    bool hasChoice() const;
    int LayoutID() const;       // 1 to 4, or PageLayouts::UserLayout
    QString LayoutName() const; // key of the user's layout, else empty

    // The side that the picture shows the captions of built-in layouts on.
    void setCaptionsLeft(bool on);
    // Reads the user's layouts again; the one that is chosen stays so.
    void InitLayoutList();

protected:
    void showEvent(QShowEvent* event) override;

signals:
    void CreateLayout();
    void EditLayout(const QString& key);
    void DeleteLayout(const QString& key);

private:
    QPushButton* addButton(const char* name, const QString& caption, const QString& tip);
    void readUserLayouts();
    void switchLists();
    void showState();
    void tellOfDamage();
    static QString keyOf(const QListWidgetItem* item);
    bool select(const QString& key);

    PageLayouts m_layouts;
    bool m_captionsLeft = true;
    bool m_hasToldDamage = false;
    Deferred m_damageNotice; // when the window is there

    QRadioButton* optDefined;
    QRadioButton* optUser;
    QListWidget* lstDefLayout;
    QListWidget* lstUserLayout;
    QStackedWidget* m_lists;
    LayoutPicture* imgLayout;
    QPushButton* cmdNew = nullptr;
    QPushButton* cmdEdit = nullptr;
    QPushButton* cmdDel = nullptr;
};
