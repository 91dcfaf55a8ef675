// A pane of a window with a caption and, if wanted, a button that closes it.
#pragma once

#include <QFrame>

class QLabel;
class QToolButton;

class FramedPane : public QFrame {
    Q_OBJECT

public:
    explicit FramedPane(const QString& caption, QWidget* content = nullptr, QWidget* parent = nullptr);

    QString caption() const;
    void setCaption(const QString& caption);
    void setContent(QWidget* content);
    void setClosable(bool closable);

signals:
    void closeClicked();

private:
    QLabel* m_caption;
    QToolButton* m_close;
};
