// Names the files that couldn't be taken in, each with the reason.
#pragma once

#include "PhotoImport.h"

#include <QDialog>

class MissingFiles : public QDialog {
    Q_OBJECT

public:
    explicit MissingFiles(const QList<PhotoImport::Missing>& files, QWidget* owner = nullptr);
};
