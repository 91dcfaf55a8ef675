// A file dialog that shows photos as pictures, also in a folder that holds thousands.
#pragma once

#include "Background.h"
#include "FilePlaces.h"
#include "PictureLoader.h"

#include <QDateTime>
#include <QFileDialog>
#include <QHash>
#include <QLabel>
#include <QSet>
#include <QTimer>

class QFileSystemModel;
class QListView;

class PhotoFileDialog : public QFileDialog {
    Q_OBJECT

public:
    PhotoFileDialog(QWidget* owner, const QString& folder, bool asPictures);

    // As they follow each other in the list. A range or a frame selects them in pieces, in any order.
    QStringList chosenFiles() const;

    // The picture of the file; null while there is none.
    QPixmap picture(const QString& path);

protected:
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void accept() override;

private:
    struct Folder {
        QString path;
        QDateTime made; // tells it from another one in its place
    };

    QStringList markedFiles() const;
    void watchReading();
    void watchCard();
    void followCard(const Folder& now);
    void tellOfHidden();
    bool waitsForRest();
    void showPictures();
    void wantVisible();

    FileIcons m_icons;
    QFileSystemModel* m_files = nullptr;
    QSet<QString> m_read;   // the folders that were read to their end
    QString m_wholeFolder;  // all its files are marked, also those that are still to be read
    bool m_takesIt = false; // and taken then
    QString m_place;        // where the user is
    Folder m_shown;         // that, or what is left of it while its card is out
    QTimer m_lookForCard;
    BackgroundReading<Folder> m_card{[this](const Folder& folder) { followCard(folder); }};
    QLabel* m_hint = new QLabel(this);
    BackgroundReading<QString> m_hidden{[this](const QString& why) {
        m_hint->setText(why);
        m_hint->setVisible(!why.isEmpty());
    }};
    PictureLoader m_pictures;
    QHash<QString, qint64> m_ids;
    QStringList m_paths; // by id
    QListView* m_list = nullptr;
    QTimer m_look;
};
