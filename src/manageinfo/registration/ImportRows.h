// What each kind of record takes from a registration file.
#pragma once

#include "Karte.h"

#include <QStringView>

#include <span>

struct ImportRow {
    QStringView caption;
    // What a file of either system offers; null when it has nothing for this field.
    KarteText Karte::*corins;
    KarteText Karte::*tecris;
    const char* field; // where it lands; forms differ in some names, the first one that a form has counts
};

std::span<const ImportRow> worksImport();
std::span<const ImportRow> photoWorksImport();
std::span<const ImportRow> engagementImport();
