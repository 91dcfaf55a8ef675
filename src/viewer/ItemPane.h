// What is known of the selected photo, beside the list: the items that the table shows.
#pragma once

#include "FlexGrid.h"
#include "PicInfo3.h"
#include "mdlLX5RegView.h"

class ItemPane : public FlexGrid {
    Q_OBJECT

public:
    explicit ItemPane(QWidget* parent = nullptr);

    void showPhoto(const PicInfo3& photo, mdlLX5RegView::View table);

protected:
    void resizeEvent(QResizeEvent* event) override;
};
