// The pages of the open album in a list, with what stands on them: a photo is told by one item of its
// information, which the user chose.
#pragma once

#include <QHash>
#include <QListView>

class JobSession;
class OpenAlbum;

class AlbumPageList : public QListView {
    Q_OBJECT

public:
    AlbumPageList(OpenAlbum& album, JobSession& session, QWidget* parent = nullptr);

    void showPage(int page); // from 1
    QString text(int page) const;

signals:
    // By a click, or by a drag that is over the page.
    void pageChosen(int page);
    void pageActivated(); // double click or Enter
    void menuWanted(const QPoint& screenPosition);

protected:
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;

private:
    class Pages;
    void readTexts();

    OpenAlbum& m_album;
    JobSession& m_session;
    Pages* m_pages;
    QHash<int, QString> m_texts; // of photos
    bool m_isShowing = false;
};
