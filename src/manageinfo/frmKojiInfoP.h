// The record of construction works that follow a photo standard alone.
#pragma once

#include "ImportRows.h"
#include "RecordEditor.h"
#include "RecordForm.h"

class frmKojiInfoP : public RecordEditor {
    Q_OBJECT

public:
    explicit frmKojiInfoP(QWidget* owner = nullptr)
        : RecordEditor(photoWorksForm(), photoWorksImport(), owner) {}
};
