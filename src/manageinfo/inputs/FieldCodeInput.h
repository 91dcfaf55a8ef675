// The field codes of an engagement record.
#pragma once

#include "ListInput.h"

class frmSelectBunya;

class FieldCodeInput : public ListInput {
    Q_OBJECT

public:
    // A fixed list takes as many as the older standards allow.
    FieldCodeInput(const TextRule& rule, bool isFixed, InputHost& host, QWidget* parent = nullptr);

    void AddBunyaCode(const QString& code) { addOnce({code}); }

protected:
    void pickNew() override;
    void pickInstead(int row) override;

private:
    // The picked code; empty when there is none.
    QString pick(const QString& preset);

    frmSelectBunya* m_picker = nullptr;
};
