/*
 * Gives data-driven tests a row for each choice of standards, and turns a choice into the codes a
 * delivery is made with.
 */
#include "DeliveryStandards.h"

#include "DocumentTable.h"

#include <QTest>

void addDeliveryStandards(bool withBuildingWorks) {
    // Qt Test wants the column before the first row.
    QTest::addColumn<int>("setting");
    for (const Standards::Setting& choice : Standards::settings())
        if (withBuildingWorks || DocumentTable::root(DocumentKind::Photo, choice.photo))
            QTest::addRow("photo%02d-%s%02d", choice.photo, choice.isEngagement() ? "engagement" : "works",
                          choice.indexC + choice.indexD)
                << choice.number;
}

StandardSettings codesOf(const Standards::Setting& choice) {
    return {.IndexC = choice.indexC, .IndexD = choice.indexD, .Photo = choice.photo};
}
