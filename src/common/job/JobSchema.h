// The tables of a job database, told once: the empty template, the viewer's work database, the upgrade of
// older jobs and the tests are made from them.
#pragma once

#include <QStringList>

class Database;
struct Table;

namespace JobSchema {

// In the order in which an older job is brought to them.
const QList<Table>& tables();
// Those whose rows hang on a photo each, by the column PicInfoID: where it goes, they go. The slots of albums
// (tAlbumPics) aren't among them: an album goes its own ways.
const QStringList& photoTables();
// The viewer's work database: the same tables with a few columns of the viewer's own.
const QList<Table>& viewerTables();

// All tables in an empty database, and the record that identifies the file.
void create(const Database& database);
void createViewer(const Database& database);

// The record by which other programs know a job of ours.
void identify(const Database& database);

// Makes the tables that a repaired job has lost, empty: without them it would count as an old one.
void complete(const Database& database);

// Whether the job can be read as it is: upgrade would have nothing to do, and every photo has its folder.
bool isCurrent(const Database& database);

// Adds the tables, columns and indexes that an older job lacks and converts its older data. Each step is a
// transaction of its own: a failure leaves the steps before it in place. Ids and names are never changed.
void upgrade(const Database& database);

// Every photo's older folder columns follow its folder. FolderID1 may differ until the next opening: nobody
// relies on it.
void repairFolderIds(const Database& database);
bool lackFolderIds(const Database& database); // whether that has anything to do

} // namespace JobSchema
