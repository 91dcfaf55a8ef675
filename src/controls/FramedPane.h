// A pane of a window with a caption and, if wanted, a button that closes it.
#pragma once

#include <QFrame>

class QToolButton;

class FramedPane : public QFrame {
    Q_OBJECT

public:
    explicit FramedPane(const QString& caption, QWidget* content = nullptr, QWidget* parent = nullptr);

    void setContent(QWidget* content);
    void setClosable(bool closable);

signals:
    void closeClicked();

private:
    QToolButton* m_close;
};
