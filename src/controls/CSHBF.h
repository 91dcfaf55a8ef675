// The folder chooser.
#pragma once

#include <QObject>
#include <QWidget>

class CSHBF : public QObject {
    Q_OBJECT

public:
    enum Flag {
        FileSystemOnly = 0x1,
        NewDialogStyle = 0x40,
        NoNewFolderButton = 0x200,
        BrowseIncludeFiles = 0x4000, // a file can be chosen too
    };

    using QObject::QObject;

    QString Title = QStringLiteral("保存先を選択してください。");
    int RootID = 0; // -1: the folder in Path is selected at first
    QString Path;   // the chosen folder afterwards; unchanged when the user cancels
    int Flags = FileSystemOnly;

    // The chosen folder; empty when the user cancels.
    QString Show(QWidget* owner = nullptr);
};
