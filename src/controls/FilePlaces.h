// What the windows that choose files and folders share: the places to start from, and the icons.
#pragma once

#include "Icons.h"

#include <QAbstractFileIconProvider>
#include <QList>

class QFileDialog;

struct FilePlace {
    QString name;
    QString icon;
    QString path;

    // The user's own folders, then camera cards, discs, sticks and shares, then the whole computer.
    static QList<FilePlace> all();
    // Where the desktop has no window of its own for files: Qt's knows of no drives.
    static void showIn(QFileDialog& dialog);
};

// Asked on another thread: it only hands out copies.
class FileIcons : public QAbstractFileIconProvider {
public:
    QIcon icon(IconType type) const override { return type == File ? m_file : m_folder; }
    QIcon icon(const QFileInfo& info) const override { return info.isDir() ? m_folder : m_file; }
    QString type(const QFileInfo& info) const override { // Qt has no Japanese word for it
        return info.isDir() ? QStringLiteral("フォルダ") : QAbstractFileIconProvider::type(info);
    }

private:
    QIcon m_folder = Icons::get(QStringLiteral("folder"));
    QIcon m_file = Icons::get(QStringLiteral("page"));
};
