// The record of design and survey engagements.
#pragma once

#include "ImportRows.h"
#include "RecordEditor.h"
#include "RecordForm.h"

class frmGyomuInfo3 : public RecordEditor {
    Q_OBJECT

public:
    explicit frmGyomuInfo3(QWidget* owner = nullptr)
        : RecordEditor(engagementForm(), engagementImport(), owner) {}
};
