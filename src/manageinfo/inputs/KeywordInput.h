// The keywords of an engagement record.
#pragma once

#include "ListInput.h"

class frmSelectKeyword;

class KeywordInput : public ListInput {
    Q_OBJECT

public:
    // A fixed list takes as many as the older standards allow.
    KeywordInput(const TextRule& rule, bool isFixed, InputHost& host, QWidget* parent = nullptr);

    void AddKeyword(const QString& keyword) { addOnce({keyword}); }

protected:
    void pickNew() override;
    void pickInstead(int row) override;

private:
    // The picked keyword; empty when there is none.
    QString pick(const QString& preset);

    frmSelectKeyword* m_picker = nullptr;
};
