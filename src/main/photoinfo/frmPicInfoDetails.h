// Everything that is known of a photo, in the order of the standards' photo management file. The user changes
// items in their cells; on closing they are saved together.
#pragma once

#include "GroupedItems.h"
#include "PhotoItems.h"

#include <QHash>
#include <QSet>

class FontBar;
class JobSession;
class TextBox;
class frmInputCalender;

class frmPicInfoDetails : public GroupedItems {
    Q_OBJECT

public:
    frmPicInfoDetails(JobSession& session, int photo, QWidget* owner);

    bool Edit() const { return m_isSaved; } // something new

    void done(int result) override;

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    void addItems();
    void listen();
    void showPhoto();
    QString stored(PhotoItem item) const; // as its cell shows it
    bool save();

    const PhotoItemInfo* itemAt(int row) const; // null for a group
    int rowOf(PhotoItem item) const;

    void prepareEditor(int row, QWidget* editor);
    void validate(int row, QString& text, bool& refuse);
    void change(int row, QString content);
    void pickWord(int row);
    void pickDate(int row);
    void run(const QString& command);
    TextBox* textEditor() const; // for text with fonts; null while none is open

    JobSession& m_session;
    int m_photo;                 // 0 once another program has deleted it
    QHash<int, QString> m_shown; // what was stored when the window opened, by rows
    QSet<int> m_changed;         // rows, by the user
    bool m_isSaved = false;
    CommandBars* atbRichEdit;
    FontBar* m_fonts;
    frmInputCalender* m_calendar = nullptr; // made when it is first shown
};
