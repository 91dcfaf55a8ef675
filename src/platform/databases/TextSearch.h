// Looking for a text in a database: the SQL function that every connection has beside LIKE.
//
//   HOLDS(text, part)   whether the text holds the part. The part is taken as it is, % and _ too; upper and
//                       lower case are the same, and so are full and half width, and marks such as ～ that
//                       systems write in different forms.
#pragma once

struct sqlite3;

namespace TextSearch {

int addTo(sqlite3* connection); // a result code of SQLite

} // namespace TextSearch
