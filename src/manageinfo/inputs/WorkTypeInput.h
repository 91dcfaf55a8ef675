// The work types of a works record, each with its method or model.
#pragma once

#include "ListInput.h"

class frmSelectKosyu;

class WorkTypeInput : public ListInput {
    Q_OBJECT

public:
    explicit WorkTypeInput(const Rules& rules, InputHost& host, QWidget* parent = nullptr);

    // Nothing happens when the list has the pair already.
    void AddKosyuRow(const QString& workType, const QString& method) { addOnce({workType, method}); }

protected:
    void pickNew() override;
    void pickInstead(int row) override;

private:
    bool pick(bool adding, const QStringList& preset);

    frmSelectKosyu* m_picker = nullptr;
};
