// Which of the clipboard's picture formats is pasted.
#pragma once

#include "ClipboardPictures.h"

#include <QDialog>

#include <optional>

class QListWidget;

class frmSelectClipboardFormat : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectClipboardFormat(QWidget* owner = nullptr);

    // Nothing when the user cancels.
    std::optional<ClipboardPictures::Format> SelectFormat() const;

    void accept() override;

private:
    const QList<ClipboardPictures::Format> m_formats;
    QListWidget* m_list;
};
