// The code by which a job's record names its orderer. "column" reads the record; "own" is the column for
// works or for engagements. The agriculture ministry has codes of its own, unless the user wants the common
// ones.
#pragma once

#include "Database.h"

template <typename Column>
QString ordererCode(const Column& column, const char* own, bool isAgriculture) {
    const bool usesMinistryCode = isAgriculture && VariantToLong(column("UseKKOrderCode")) == 0;
    return column(usesMinistryCode ? "NNOrderCode" : own);
}

// Where the user chooses whose codes the job takes, those of CORINS or of TECRIS.
template <typename Column>
QString chosenOrdererCode(const Column& column) {
    constexpr int tecris = 2;
    return column(VariantToLong(column("DataType")) == tecris ? "GyomuOrderCode" : "OrderCode");
}
