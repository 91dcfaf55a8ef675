/*
 * Closes gaps and doubles in a single UPDATE: places 1, 5, 5 become 1, 2, 3, and the first row
 * isn't written at all.
 */
#include "NumberRows.h"

#include "Database.h"

void NumberRows(const Database& job, const NumberedRows& rows, int group) {
    job.execute(QString("UPDATE %1 SET %3 = newNo FROM (SELECT %2 AS numbered, "
                        "row_number() OVER (ORDER BY %3, %2) AS newNo FROM %1 WHERE %4 = ?) "
                        "WHERE %2 = numbered AND %3 IS NOT newNo")
                    .arg(rows.table, rows.key, rows.place, rows.group),
                {group});
}
