// How the slots of albums look, what their captions hold, and in which fonts. It gives back what was changed
// for slots; captions and fonts are settings, for all albums.
#pragma once

#include "CLayouts2.h"

#include <QDialog>

class AlbumFontPage;
class CaptionItemTab;
class JobSession;
class QPushButton;
class QRadioButton;
class QTabWidget;
class SlotStyleTab;

class frmSelectImagePrint6 : public QDialog {
    Q_OBJECT

public:
    // Shows the looks of one slot. Without a selection they can only be meant for all.
    frmSelectImagePrint6(JobSession& session, const SlotStyles& styles, bool hasSelection, QWidget* owner);

    // The looks of slots (lines, frames, how pictures fit), the items of captions, their fonts.
    void SetSelectedTab(int tab);

    // After OK:
    bool TargetRange() const; // all slots of the album, not only those selected
    bool changesLooks() const { return !m_edited.isEmpty(); }
    void applyTo(SlotStyles& slot) const;
    bool CommentEdit() const; // captions must be made anew

    void accept() override;

signals:
    // All albums of the job have taken the settings of these looks, the open one not yet.
    void defaultsSpread(Looks looks);

private:
    SlotStyleTab* styleTab() const; // the one that is shown
    QString tabCaption() const;
    void setDefaults();
    void reset();
    void showButtons();

    JobSession& m_session;
    QTabWidget* atbMain;
    QList<SlotStyleTab*> m_looks;
    QList<const SlotStyleTab*> m_edited;
    CaptionItemTab* m_items;
    AlbumFontPage* m_fonts;
    QWidget* fraTargetRange;
    QRadioButton* optSelected;
    QRadioButton* optAll;
    QPushButton* cmdDefault;
};
