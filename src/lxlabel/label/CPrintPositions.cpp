/*
 * Loads and saves the shared list of print positions and works out which of them applies to a
 * sheet. PosName names the position in force; LastPosName remembers one while the sheet has an
 * offset of its own. setMargin() switches between these two states, and marginOf() reads the
 * result.
 */
#include "CPrintPositions.h"

#include "Paths.h"
#include "QuotedRecords.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>

#include <algorithm>

const QString CPrintPosition::Standard = QStringLiteral("標準印刷位置");

static QString positionFile() {
    return Paths::resolve(mdlLX6App::GetMasterFolder() + QStringLiteral("/PrtPos.dat"));
}

CPrintPositions CPrintPositions::read() {
    CPrintPositions positions;
    if (QFile::exists(positionFile())) {
        const auto rows = QuotedRecords::fromFile(Paths::readFile(positionFile()), QuotedRecords::Own);
        for (const QStringList& row : rows.mid(1)) {
            bool isAcross = false, isDown = false;
            // value() gives an empty text for a missing field, which fails to convert. Rows that
            // are too short or lack whole numbers are therefore skipped, and row[0] exists in
            // those kept.
            const QPoint margin(row.value(1).toInt(&isAcross), row.value(2).toInt(&isDown));
            if (isAcross && isDown) positions.append({row[0], margin});
        }
    }
    // Also covers a file without a single usable row.
    if (positions.isEmpty()) positions.append({CPrintPosition::Standard, {}});
    return positions;
}

void CPrintPositions::write() const {
    // Whatever the headings say, the offset across comes first.
    QuotedRecords::Rows rows{{QStringLiteral("登録名"), QStringLiteral("上位置"), QStringLiteral("下位置")}};
    for (const CPrintPosition& position : *this)
        rows.append(
            {position.Name, QString::number(position.Margin.x()), QString::number(position.Margin.y())});
    QDir().mkpath(mdlLX6App::GetMasterFolder());
    Paths::writeFile(positionFile(), QuotedRecords::toFile(rows, QuotedRecords::Own));
}

QString CPrintPositions::CreateName() const {
    const QString name = QStringLiteral("印刷位置");
    // Fills gaps: with 印刷位置 and 印刷位置2 taken, the result is 印刷位置1.
    for (int number = 0;; ++number) {
        const QString wanted = number == 0 ? name : name + QString::number(number);
        if (std::ranges::none_of(*this, [&](const CPrintPosition& each) { return each.Name == wanted; }))
            return wanted;
    }
}

int CPrintPositions::placeOf(const QString& name) const {
    if (name.isEmpty()) return -1;
    // Searches from the end, so the last of several equal names wins. A match in the last of three
    // gives 3 - 1 = 2; no match gives 0 - 1 = -1.
    const auto found =
        std::find_if(rbegin(), rend(), [&](const CPrintPosition& each) { return each.Name == name; });
    return int(rend() - found) - 1;
}

int CPrintPositions::placeOf(const LabelSheet& sheet) const {
    return placeOf(sheet.PosName);
}

int CPrintPositions::lastPlaceOf(const LabelSheet& sheet) const {
    // An unknown or empty name counts as -1, so the maximum is the place of whichever name is
    // known.
    return std::max(placeOf(sheet.PosName), placeOf(sheet.LastPosName));
}

QPoint CPrintPositions::marginOf(const LabelSheet& sheet) const {
    const int place = placeOf(sheet);
    return place < 0 ? sheet.Margin : at(place).Margin;
}

// With a last position of 567 twips across, typing 600 clears PosName, keeps the name in
// LastPosName and stores 600 in the sheet; typing 567 again, with the same offset down, brings the
// position back and empties the sheet's own offset.
void CPrintPositions::setMargin(LabelSheet& sheet, const QPoint& margin) const {
    // Both names are looked up before either is overwritten below.
    const int place = lastPlaceOf(sheet);
    const QString name = place >= 0 ? at(place).Name : QString();
    const bool isPositions = place >= 0 && at(place).Margin == margin;
    sheet.PosName = isPositions ? name : QString();
    sheet.LastPosName = isPositions ? QString() : name;
    sheet.Margin = isPositions ? QPoint() : margin;
}
