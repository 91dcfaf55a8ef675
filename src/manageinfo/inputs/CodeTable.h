// The river codes of a route, or the codes of its banks and lines.
#pragma once

#include "RowTable.h"

#include <QStringList>

class InputHost;

class CodeTable : public RowTable {
    Q_OBJECT

public:
    enum Kind { Rivers, Sides };
    CodeTable(Kind kind, InputHost& host, QWidget* parent = nullptr);

    QStringList codes() const;
    void setCodes(const QStringList& codes);

protected:
    void edit() override;
    bool keyPressed(QKeyEvent* event) override;

private:
    void showMeaning(int row);

    Kind m_kind;
};
