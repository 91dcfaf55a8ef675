// What linked products tell of a job becomes its record. Their databases are given as copies that can be
// searched; the caller's transaction holds all that is written. All throw.
#pragma once

#include <QStringList>

class Database;

namespace LinkImports {

void ImportPortalData(const Database& portal, int number, const Database& job);
// These tell what the product's file doesn't have at all, as the user knows it. The stations of a plan go
// into new jobs only.
QStringList ImportSekouPlanData(const Database& plan, const Database& job, bool isNew);
QStringList ImportHestrelData(const Database& index, const Database& job, bool isEngagement);

} // namespace LinkImports
