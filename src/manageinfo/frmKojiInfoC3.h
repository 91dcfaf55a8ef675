// The record of construction works.
#pragma once

#include "RecordEditor.h"

class frmKojiInfoC3 : public RecordEditor {
    Q_OBJECT

public:
    explicit frmKojiInfoC3(QWidget* owner = nullptr);

protected:
    void modernize(JobRecord& record) const override;
};
