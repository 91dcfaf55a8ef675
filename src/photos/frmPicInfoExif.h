// The shooting data of a photo, in two groups that fold.
#pragma once

#include "GroupedItems.h"

class frmPicInfoExif : public GroupedItems {
    Q_OBJECT

public:
    explicit frmPicInfoExif(QWidget* owner = nullptr);

    // Empty texts where the file has no shooting data.
    void setPicFileName(const QString& path);
};
