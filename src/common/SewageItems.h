// The sewage works agency's items of a job's record: city, project code and price.
#pragma once

struct JobRecord;

namespace SewageItems {

// They once stood at the head of the reserve, and do so on its older media: moves them to their own columns.
// Texts that aren't such items stay.
void takeFromReserve(JobRecord& record);

} // namespace SewageItems
