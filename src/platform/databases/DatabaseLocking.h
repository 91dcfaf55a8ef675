// SQLite's own way to files, but for the locks of a database: those are the DatabaseFile's.
#pragma once

#include <QByteArray>

class DatabaseFile;
struct sqlite3;

// As sqlite3_open_v2. The file must live as long as the handle.
int OpenLocking(DatabaseFile& file, const QByteArray& path, int flags, sqlite3** handle);
// As sqlite3_close_v2, which keeps the handle until its last query has ended: without locks by then.
void CloseLocking(sqlite3* handle);
