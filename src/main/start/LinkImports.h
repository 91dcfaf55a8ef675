// What linked products tell of a job becomes its record. Their databases are given as copies that can be
// searched; the caller's transaction holds all that is written. All throw.
#pragma once

class Database;

namespace LinkImports {

void ImportPortalData(const Database& portal, int number, const Database& job);
// The stations go into new jobs only.
void ImportSekouPlanData(const Database& plan, const Database& job, bool isNew);
void ImportHestrelData(const Database& index, const Database& job, bool isEngagement);

} // namespace LinkImports
