// The items of captions: which are printed, and in which order.
#pragma once

#include "mdlLX5RegView.h"

#include <QWidget>

class QListWidget;
class QPushButton;

class CaptionItemList : public QWidget {
    Q_OBJECT

public:
    explicit CaptionItemList(QWidget* parent = nullptr);

    void setItems(const QList<mdlLX5RegView::CommentItem>& items);
    QList<mdlLX5RegView::CommentItem> items() const;

private:
    void move(int step);
    void updateButtons();

    QListWidget* lstKomoku;
    QPushButton* cmdUp;
    QPushButton* cmdDown;
};
