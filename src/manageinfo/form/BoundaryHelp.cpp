// The boxes of the boundary's coordinates are explained alike in every form.
#include "RecordForm.h"

// The tenth character of the name has to be W, E, N or S, as the search has no other end.
QString boundaryHelp(const QString& name, BoundaryHelp kind) {
    struct Side {
        QChar letter;
        QString end, measure, negative;
    };
    static const Side sides[] = {{'W', "西", "西経", "西経"},
                                 {'E', "東", "東経", "西経"},
                                 {'N', "北", "北緯", "南緯"},
                                 {'S', "南", "南緯", "南緯"}};
    const Side* side = sides;
    while (side->letter != name[9]) // txtPlaceDWDo
        ++side;
    // For txtPlaceDWDo the letter is W and the ending Do, so ByUnits gives
    // 対象領域の最西端の外側境界の西経(度)を記入します。
    const QString measure = QString("対象領域の最%1端の外側境界の%2").arg(side->end, side->measure);
    const QString unit = name.endsWith("Do") ? "(度)" : name.endsWith("Fun") ? "(分)" : "(秒)";
    if (kind == BoundaryHelp::Whole) return measure + "を記入します。";
    if (kind == BoundaryHelp::ByUnits) return measure + unit + "を記入します。";

    const QString noArea = "を記入します。特定の地域に該当しない工事については、「%1」を入力します。";
    // Minutes and seconds get 99 for no area; only degrees get 9999 and the hint about the minus
    // sign.
    if (!name.endsWith("Do")) return measure + unit + noArea.arg("99");
    return measure + unit + noArea.arg("9999") +
           QString("また、対象領域が%1の場合は頭文字に「 - (マイナス)」を記入します。").arg(side->negative);
}
