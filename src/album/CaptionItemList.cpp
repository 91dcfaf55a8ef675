/*
 * Shows caption items as rows that the user can check and shift, and gives them back in the order
 * he leaves. A row keeps its item's ID in Qt::UserRole, so its text is for show and items()
 * rebuilds the list from ID, check mark and position alone. The buttons follow the current row
 * through updateButtons, which both the list's signal and move() call.
 */
#include "CaptionItemList.h"

#include "PhotoItems.h"

#include <QGridLayout>
#include <QListWidget>
#include <QPushButton>

CaptionItemList::CaptionItemList(QWidget* parent)
    : QWidget(parent),
      lstKomoku(new QListWidget),
      cmdUp(new QPushButton("上へ移動(&U)")),
      cmdDown(new QPushButton("下へ移動(&O)")) {
    lstKomoku->setObjectName("lstKomoku");
    cmdUp->setObjectName("cmdUp");
    cmdDown->setObjectName("cmdDown");
    cmdUp->setAutoDefault(false);
    cmdDown->setAutoDefault(false);
    auto* layout = new QGridLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(lstKomoku, 0, 0, 3, 1);
    layout->addWidget(cmdUp, 0, 1);
    layout->addWidget(cmdDown, 1, 1);
    layout->setRowStretch(2, 1);
    connect(lstKomoku, &QListWidget::currentRowChanged, this, &CaptionItemList::updateButtons);
    connect(cmdUp, &QPushButton::clicked, this, [this] { move(-1); });
    connect(cmdDown, &QPushButton::clicked, this, [this] { move(1); });
}

void CaptionItemList::setItems(const QList<mdlLX5RegView::CommentItem>& items) {
    lstKomoku->clear();
    for (const auto& item : items) {
        auto* row = new QListWidgetItem(PhotoItems::info(PhotoItem(item.ID)).captionText(), lstKomoku);
        row->setData(Qt::UserRole, item.ID);
        row->setCheckState(item.Printed ? Qt::Checked : Qt::Unchecked);
    }
    lstKomoku->setCurrentRow(0);
}

QList<mdlLX5RegView::CommentItem> CaptionItemList::items() const {
    QList<mdlLX5RegView::CommentItem> items;
    for (int place = 0; place < lstKomoku->count(); ++place) {
        const QListWidgetItem* row = lstKomoku->item(place);
        // Printed goes out as -1 or 0, although setItems takes other non-zero values as checked
        // too.
        items << mdlLX5RegView::CommentItem{row->data(Qt::UserRole).toInt(),
                                            row->checkState() == Qt::Checked ? -1 : 0, 0};
    }
    return items;
}

void CaptionItemList::move(int step) {
    const int place = lstKomoku->currentRow();
    if (place < 0 || place + step < 0 || place + step >= lstKomoku->count()) return;
    // Taking the row out lets the list choose another current row while it is one short, so the
    // moved row is made current again and the buttons are set once more for the final order.
    QListWidgetItem* row = lstKomoku->takeItem(place);
    lstKomoku->insertItem(place + step, row);
    lstKomoku->setCurrentItem(row);
    updateButtons();
}

void CaptionItemList::updateButtons() {
    const int place = lstKomoku->currentRow();
    cmdUp->setEnabled(place > 0);
    cmdDown->setEnabled(place >= 0 && place < lstKomoku->count() - 1);
}
