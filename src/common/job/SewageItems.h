// The sewage works agency's items of a job's record: city, project code and price.
#pragma once

#include <QString>

struct JobRecord;

namespace SewageItems {

struct Items {
    QString city{}, code{}, price{};
    QString rest{}; // what the reserve itself holds
};

// The items at the head of a reserve. Commas separate them; the price may also end at a line break.
Items split(QString text);

// They once stood at the head of the reserve, and do so on its older media: moves them to their own columns.
// Texts that aren't such items stay.
void takeFromReserve(JobRecord& record);

} // namespace SewageItems
