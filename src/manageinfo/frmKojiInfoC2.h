// The record of construction works for the older standards.
#pragma once

#include "ImportRows.h"
#include "RecordEditor.h"
#include "RecordForm.h"

class frmKojiInfoC2 : public RecordEditor {
    Q_OBJECT

public:
    explicit frmKojiInfoC2(QWidget* owner = nullptr) : RecordEditor(olderWorksForm(), worksImport(), owner) {}
};
