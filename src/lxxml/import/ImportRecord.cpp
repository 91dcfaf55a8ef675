/*
 * Turns a record read from a medium into rows: one in tManageInfo, and the rest in the tables
 * nested in the record. First the record is completed in memory, so that different ways of telling
 * places, names and sewage items end in the same columns. The columns are gathered only from the
 * finished record, so these changes have to come first. Then all rows are written in one
 * transaction.
 */
#include "ImportRecord.h"

#include "Codes.h"
#include "Database.h"
#include "JobRecord.h"
#include "JobSettings.h"
#include "SewageItems.h"

#include <array>

namespace {

using Rows = std::vector<DocumentRecord>;
using Columns = std::array<const char*, 4>;

// Places on a route, by the tables that hold them. The record has those of the first route, too.
constexpr std::pair<const char*, Columns> places[] = {
    {"tManageSokuten", {"PlacePSn", "PlacePSm", "PlacePEn", "PlacePEm"}},
    {"tManageKyorihyo", {"PlaceMSn", "PlaceMSm", "PlaceMEn", "PlaceMEm"}},
};

QString nameOf(std::string_view text) {
    return QString::fromLatin1(text.data(), qsizetype(text.size()));
}

// Makes the row when the table has none, so that callers can write to it at once. A row that stays
// empty is skipped by writeRows.
DocumentRecord& firstOf(DocumentRecord& record, const char* table) {
    Rows& rows = record.records[table];
    return rows.empty() ? rows.emplace_back() : rows.front();
}

void copyTexts(const DocumentRecord& from, DocumentRecord& to, const Columns& columns) {
    for (const char* column : columns)
        if (const QString text = from.text(column); !text.isEmpty()) to.set(column, text);
}

// Older files tell of one place, and those of today of places on routes: either way a job has both.
void completePlaces(DocumentRecord& record) {
    // Each table is settled as a whole. One filled column in the record is enough for the record
    // to win: its filled columns go over those of the first route, which is made if there is none.
    // Only when all four are empty does the route fill the record.
    for (const auto& [table, columns] : places) {
        const auto has = [&record](const char* column) { return !record.text(column).isEmpty(); };
        if (std::ranges::any_of(columns, has))
            copyTexts(record, firstOf(firstOf(record, "tManageRosen"), table), columns);
        else if (!record.records["tManageRosen"].empty())
            copyTexts(firstOf(record.records["tManageRosen"].front(), table), record, columns);
    }
    if (record.text("KojiRosen").isEmpty() && !record.records["tManageRosen"].empty())
        record.set("KojiRosen", record.records["tManageRosen"].front().text("Rosen"));
}

// Lists of jobs and covers know an engagement by the texts of works.
void nameEngagement(DocumentRecord& record) {
    for (const auto& [own, common] :
         {std::pair{"GyomuName", "KojiName"}, {"GyomuBegin", "KojiBegin"}, {"GyomuEnd", "KojiEnd"}})
        if (const QString text = record.text(own); !text.isEmpty()) record.set(common, text);
}

// Lends the Reserve texts to a JobRecord, since SewageItems works on one. The rows are then built
// anew from what the list still holds, with Reserve as their only column.
void takeSewageItems(DocumentRecord& record) {
    JobRecord job;
    for (const DocumentRecord& row : record.records["tManageReserve"])
        job.lists["tManageReserve"] << QStringList(row.text("Reserve"));
    SewageItems::takeFromReserve(job);
    for (const char* column : {"RsvGroupJS", "RsvProCodeJS", "ContractPrice"})
        if (const QString text = job.columns.value(column); !text.isEmpty()) record.set(column, text);
    Rows rows;
    for (const QStringList& row : std::as_const(job.lists["tManageReserve"]))
        rows.emplace_back().set("Reserve", row.value(0));
    record.records["tManageReserve"] = std::move(rows);
}

QList<std::pair<QString, QVariant>> columnsOf(const DocumentRecord& record) {
    QList<std::pair<QString, QVariant>> columns;
    for (const auto& [column, text] : record.texts)
        columns << std::pair(nameOf(column), text);
    return columns;
}

// Numbers start afresh for each table below each parent, and empty rows use none: of A, an empty
// row and B, B gets vno 2. A row with tables of its own needs an ID, which its children carry as
// RosenID; others go without.
void writeRows(const Database& database, const DocumentRecord& record, int route = 0) {
    for (const auto& [name, rows] : record.records) {
        const QString table = nameOf(name);
        int number = 0;
        for (const DocumentRecord& row : rows) {
            if (row.isEmpty()) continue;
            auto columns = columnsOf(row);
            columns << std::pair("vno", ++number);
            if (route != 0) columns << std::pair("RosenID", route);
            const int id = row.records.empty() ? 0 : database.nextId(table, "ID");
            if (id != 0) columns << std::pair("ID", id);
            database.insert(table, columns);
            writeRows(database, row, id);
        }
    }
}

} // namespace

void ImportRecord::write(const Database& database, DocumentRecord record, const StandardSettings& codes,
                         DocumentReader::Target target) {
    constexpr Codes withSewageItems = ::codes(17);
    if (target == DocumentReader::Target::Job && includes(withSewageItems, codes.IndexC))
        takeSewageItems(record);
    completePlaces(record);
    nameEngagement(record);

    Transaction transaction(database);
    auto columns = columnsOf(record);
    columns.prepend({"ID", 1});
    database.execute("DELETE FROM tManageInfo");
    database.insert("tManageInfo", columns);
    writeRows(database, record);
    transaction.commit();
}
