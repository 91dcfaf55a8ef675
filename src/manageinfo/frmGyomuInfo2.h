// The record of design and survey engagements for the older standards.
#pragma once

#include "ImportRows.h"
#include "RecordEditor.h"
#include "RecordForm.h"

class frmGyomuInfo2 : public RecordEditor {
    Q_OBJECT

public:
    explicit frmGyomuInfo2(QWidget* owner = nullptr)
        : RecordEditor(olderEngagementForm(), engagementImport(), owner) {}
};
