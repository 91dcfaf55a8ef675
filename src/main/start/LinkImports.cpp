/*
 * Writes what three kinds of linked databases tell of a job into the job's tables. The portal and
 * the plan go column by column through writeRecord() into the one row of tManageInfo, with texts
 * cut to the column's length; the third kind replaces that row and its lists by copying whole
 * rows. They differ in what an absent value does: the portal import mostly overwrites with an
 * empty text or today's date, while the plan import leaves the job's own value alone. Nothing here
 * opens a transaction, so a failure halfway leaves it to the caller to undo the earlier steps.
 */
#include "LinkImports.h"

#include "Dates.h"
#include "JobRecord.h"
#include "ReadableCopy.h"
#include "RowCopy.h"

#include <QDate>

using Row = QHash<QString, QVariant>;
using Values = QList<std::pair<QString, QVariant>>;

namespace {

// A column of the record, the source's column, and how much of it fits.
struct Field {
    const char* column;
    const char* source;
    int longest;
};

} // namespace

static QString cut(QString text, qsizetype longest) {
    // Lengths count UTF-16 units. A character made of two units isn't split: with a limit of 4 and
    // a pair at indexes 3 and 4, only three units stay. The limit must be at least 1.
    if (text.size() > longest) text.truncate(text[longest - 1].isHighSurrogate() ? longest - 1 : longest);
    return text;
}

// The first row; nothing when there is none. Null values are invalid.
static std::optional<Row> firstRow(const Database& source, const QString& sql,
                                   const QVariantList& values = {}) {
    Query query(source, sql, values);
    if (!query.next()) return {};
    Row row;
    for (int i = 0; i < query.columnCount(); ++i)
        row.insert(query.columnName(i), query.value(i));
    return row;
}

// Finds the row that holds the job's record, the one with the lowest ID. A job without a record
// gets one with ID 1, so the updates that follow have a row to hit.
static int recordOf(const Database& job) {
    const int id = job.number("SELECT ID FROM tManageInfo ORDER BY ID");
    if (id > 0) return id;
    job.insert("tManageInfo", {{"ID", 1}, {"DataType", 1}});
    return 1;
}

static void writeRecord(const Database& job, const Values& values) {
    const int record = recordOf(job);
    // Columns not in the list keep their values. The column name becomes part of the SQL text, so
    // it must come from the fixed tables here and not from imported data; the values are bound.
    for (const auto& [column, value] : values)
        job.execute(QString("UPDATE tManageInfo SET %1 = ? WHERE ID = ?").arg(column), {value, record});
}

// --- the portal ------------------------------------------------------------------------------------------

static QDate read(const QVariant& stored) {
    // Ten characters leave out a time behind the date: "2024-04-01 00:00:00" is read as
    // 2024-04-01. Any other form gives an invalid date, which the callers replace.
    return QDate::fromString(stored.toString().left(10), "yyyy-MM-dd");
}

static QString dateOf(const QVariant& stored) {
    const QDate date = read(stored);
    // A missing or unreadable date becomes today's.
    return Dates::stored(date.isValid() ? date : QDate::currentDate());
}

// The year itself is stored as a date.
static QString yearOf(const QVariant& stored) {
    const QDate date = read(stored);
    // "2024-04-01" gives "2024"; without a valid date the current fiscal year is taken.
    return QString::number(date.isValid() ? date.year() : Dates::fiscalYear());
}

static void importLists(const Row& details, const Database& job) {
    const auto text = [&](const QString& column, int longest) {
        return cut(details.value(column).toString(), longest);
    };
    // One value of the pair is enough for a row; the other is then stored as an empty text.
    const auto isThere = [&](const QString& a, const QString& b) {
        return details.value(a).isValid() || details.value(b).isValid();
    };
    // Counts only the addresses that are there: when just the second one is filled, it gets number
    // 1.
    int order = 0;
    for (int i = 1; i <= 2; ++i) {
        const QString code = QString("C_住所コード%1").arg(i), place = QString("C_住所%1").arg(i);
        if (isThere(code, place))
            job.insert("tManageAddr",
                       {{"AddrCode", text(code, 5)}, {"Addr", text(place, 64)}, {"vno", ++order}});
    }
    for (int i = 1; i <= 5; ++i) {
        const QString kind = QString("C_工種%1").arg(i), method = QString("C_工法型式%1").arg(i);
        if (isThere(kind, method))
            job.insert("tManageKosyu", {{"Kosyu", text(kind, 64)}, {"Koho", text(method, 64)}, {"vno", 1}});
    }
}

// Brings the portal's data for one job number into the record. The fields are gathered first and
// written together, then the two lists are replaced. A missing main row isn't an error: its texts
// become empty and its dates today's.
void LinkImports::ImportPortalData(const Database& portal, int number, const Database& job) {
    static constexpr Field ofWorks[] = {
        {"KojiNo", "工事番号", 127}, {"KojiName", "工事名・正規", 127}, {"KojiGyoshu", "工事業種", 127}};
    static constexpr Field ofDetails[] = {
        {"CompCode", "請負者コード", 64},          {"KojiRosen", "C_路線水系名", 64},
        {"KojiBunya", "C_工事分野", 16},           {"PlacePSn", "起点側測点_n", 4},
        {"PlacePSm", "起点側測点_m", 4},           {"PlacePEn", "終点側測点_n", 4},
        {"PlacePEm", "終点側測点_m", 4},           {"PlaceMSn", "起点側距離標_n", 3},
        {"PlaceMSm", "起点側距離標_m", 3},         {"PlaceMEn", "終点側距離標_n", 3},
        {"PlaceMEm", "終点側距離標_m", 3},         {"PlaceDW", "西側境界座標経度", 7},
        {"PlaceDE", "東側境界座標経度", 7},        {"PlaceDN", "北側境界座標緯度", 7},
        {"PlaceDS", "南側境界座標緯度", 7},        {"OrderCode", "C_発注者コード", 8},
        {"OrderName1", "C_発注者_大分類名称", 16}, {"OrderName2", "C_発注者_中分類名称", 32},
        {"OrderName3", "C_発注者_小分類名称", 16}};
    const auto rowOf = [&](const char* table) {
        return firstRow(portal, QString("SELECT * FROM \"%1\" WHERE \"物件ＮＯ\" = ?").arg(table), {number});
    };
    const Row works = rowOf("物件管理１").value_or(Row());
    // Stays optional, since the lists below are filled only when this row exists. The record's
    // fields are written either way, as empty texts without it.
    const std::optional<Row> details = rowOf("物件管理３");

    const QString begin = dateOf(works.value("工期・着手日"));
    QString place;
    // The three parts are joined without a separator, and only the whole is cut to 60.
    for (const char* part : {"工事箇所１", "工事箇所２", "工事箇所３"})
        place += works.value(part).toString();
    Values values{{"DataType", 1},
                  {"KojiNendo", yearOf(works.value("工事年度"))},
                  {"KojiPlace", cut(place, 60)},
                  {"KojiBegin", begin},
                  {"KojiEnd", dateOf(works.value("工期・完了日"))}};
    for (const Field& field : ofWorks)
        values << std::pair(field.column, cut(works.value(field.source).toString(), field.longest));
    for (const Field& field : ofDetails)
        values << std::pair(field.column,
                            cut(details.value_or(Row()).value(field.source).toString(), field.longest));

    // A value that the portal leaves open is the job's own.
    const auto addUnlessOpen = [&](const char* column, const std::optional<Row>& row, const char* source) {
        if (row && !row->value(source).isValid()) return;
        values << std::pair(column, cut(row.value_or(Row()).value(source).toString(), 127));
    };
    const int company = works.value("会社ＮＯ").toInt();
    addUnlessOpen("CompName",
                  company == 0
                      ? std::nullopt
                      : firstRow(portal, "SELECT * FROM \"会社マスタ\" WHERE \"会社ＮＯ\" = ?", {company}),
                  "商号名称");
    addUnlessOpen("KojiNaiyo", rowOf("物件付加情報"), "工事詳細");

    writeRecord(job, values);
    // Gets nothing but the job, so the record must have been written before.
    JobRecord::followToldRoute(job);
    // Emptied even when the portal has no details, and before the insertion, so that importing
    // again doesn't double the rows.
    for (const char* table : {"tManageAddr", "tManageKosyu"})
        job.execute(QString("DELETE FROM ") + table);
    if (details) importLists(*details, job);
    job.execute("UPDATE tSYSINFO SET PortalFile = 1");
}

// --- the construction plan --------------------------------------------------------------------------------

QStringList LinkImports::ImportSekouPlanData(const Database& plan, const Database& job, bool isNew) {
    static constexpr Field fields[] = {{"KojiNendo", "Nendo", 4},
                                       {"KojiNo", "KojiNo", 127},
                                       {"KojiRosen", "KasenName", 64},
                                       {"KojiName", "KojiName", 127},
                                       {"KojiBegin", "bkoki", 8},
                                       {"KojiEnd", "ekoki", 8},
                                       {"OrderCode", "OrderCode", 8},
                                       {"OrderName1", "OrderClass1", 16},
                                       {"OrderName2", "OrderClass2", 32},
                                       {"OrderName3", "OrderClass3", 16},
                                       {"OrderChargeName", "OrderKantoku", 32},
                                       {"OrderChargeEmail", "OrderEMail", 64},
                                       {"OrderNote", "OrderNote", 255},
                                       {"CompCode", "CompCode", 127},
                                       {"CompName", "CompName", 127},
                                       {"CompNote", "CompNote", 255}};
    QStringList missing;
    // Has to come before the query, which names both columns.
    if (!ReadableCopy::complete(plan, "tKojiOutline", {"KojiName1", "KojiName2"})) missing << "工事情報";
    // Joins the two parts of the name with a blank and trims the result. One part alone stands
    // without the blank; two empty parts give null, so the loop below skips the name and the job
    // keeps its own.
    const auto outline =
        firstRow(plan, "SELECT *, nullif(trim(ifnull(KojiName1, '') || ' ' || ifnull(KojiName2, '')), '') "
                       "AS KojiName FROM tKojiOutline ORDER BY rowid");
    Values values;
    // Null values are left out, so what the job already has in those columns stays. Dates are cut
    // to 8 characters and not converted.
    for (const Field& field : fields)
        if (const QVariant value = outline.value_or(Row()).value(field.source); value.isValid())
            values << std::pair(field.column, cut(value.toString(), field.longest));
    // Without this test, writeRecord() would create a record even for a plan that has no outline.
    if (outline) writeRecord(job, values);
    JobRecord::storeToldRoute(job);
    if (!isNew) return missing;
    if (!ReadableCopy::complete(plan, "tNo", {"id", "Name", "AddDistance", "DeleteCheck"})) missing << "測点";
    // The numbers are made after the deleted rows are dropped, so they have no gaps: of the ids 3,
    // 5 and 9, with 5 deleted, 3 gets ViewNo 1 and 9 gets 2. The rowid settles the order of equal
    // ids.
    CopyTableRows(plan, job, "tSysSokuten",
                  {.from =
                       "(SELECT row_number() OVER (ORDER BY id, rowid) AS ID, row_number() OVER (ORDER BY "
                       "id, rowid) AS ViewNo, Name AS Namae, AddDistance AS AddLength FROM tNo "
                       "WHERE ifnull(DeleteCheck, 0) = 0)",
                   .newIds = true});
    return missing;
}

// --- the delivery-data program ----------------------------------------------------------------------------

namespace {

// Pairs a list of the job with the source's table for each kind of job. A null name means that
// this kind has no such list, and the job's table is then left untouched.
struct List {
    const char* table;
    const char* works; // the names of its table, behind those of the record
    const char* engagement;
    // Its rows name a route by RosenID, which has to be changed to the route's new id.
    bool isOfRoute = false;
};
// tManageRosen must stand before the entries marked as lists of a route: copying it yields the ids
// that those need.
constexpr List lists[] = {
    {"tManageKosyu", "_KOSYU", nullptr},
    {"tManageAddr", "_ADDR", "_ADDR"},
    {"tManageRosen", "_ROSENINFO", "_ROSEN"},
    {"tManageKasenCode", "_ROSENINFO_KASENCODE", "_ROSENINFO_KASENCODE", true},
    {"tManageLRCode", "_ROSENINFO_LRCODE", "_ROSENINFO_LRCODE", true},
    {"tManageSokuten", "_ROSENINFO_SOKUTEN", "_ROSENINFO_SOKUTEN", true},
    {"tManageKyorihyo", "_ROSENINFO_KYORIHYO", "_ROSENINFO_KYORIHYO", true},
    {"tManageReserve", "_RESERVE", "_RESERVE"},
    {"tManageBunyaCode", nullptr, "_BUNYACODE"},
    {"tManageKeyword", nullptr, "_KEYWORD"},
};

} // namespace

// The routes with the numbers by which other tables name them: when no column tells, their places in the
// file.
static QString routesOf(const Database& index, const QString& table) {
    // An ID column is used as it is, and RosenID comes next. With neither, the third row by rowid
    // gets number 3.
    if (index.hasColumn(table, "ID")) return table;
    const char* number = index.hasColumn(table, "RosenID") ? "RosenID" : "row_number() OVER (ORDER BY rowid)";
    // The rowid is selected by name because the copy orders by it, and a subquery has none of its
    // own.
    return QString("(SELECT %1 AS ID, rowid, * FROM %2)").arg(number, table);
}

static void importLists(const Database& index, const Database& job, const QString& record,
                        bool isEngagement) {
    IdMap routes; // they get new ids, and what hangs on them follows
    for (const List& list : lists) {
        const char* name = isEngagement ? list.engagement : list.works;
        if (!name) continue;
        // Done before looking for the source's table, so a list that the source lacks ends up
        // empty instead of keeping old rows.
        job.execute(QString("DELETE FROM ") + list.table);
        if (!index.hasTable(record + name)) continue;
        const bool areRoutes = QLatin1String(list.table) == QLatin1String("tManageRosen");
        // The copy orders by vno, so the column is seen to first. The result is ignored: a missing
        // order isn't told to the user.
        ReadableCopy::complete(index, record + name, {"vno"});
        RowCopy how{.order = "vno, rowid",
                    .from = areRoutes ? routesOf(index, record + name) : record + name,
                    .newIds = true};
        if (list.isOfRoute) how.references = {{"RosenID", routes}};
        const IdMap ids = CopyTableRows(index, job, list.table, how);
        if (areRoutes) routes = ids;
    }
}

// Replaces the record and its lists by those of the source, then the rows of tSYSOPTION. Each half
// is skipped when the source has no rows for it, and the job then keeps what it had.
QStringList LinkImports::ImportHestrelData(const Database& index, const Database& job, bool isEngagement) {
    const QString record = isEngagement ? "tGYOMU" : "tKOJI";
    QStringList missing;
    if (!ReadableCopy::complete(index, record, {"OrderCode", "OrderName"}))
        missing << (isEngagement ? "業務情報" : "工事情報");
    if (index.number("SELECT count(*) FROM " + record) > 0) {
        job.execute("DELETE FROM tManageInfo");
        // Only the first row by rowid is taken, however many there are. For an engagement, the
        // client's code and name are also offered under the names GyomuOrderCode and
        // GyomuOrderName.
        RowCopy how{.from = QString("(SELECT *%2 FROM %1 ORDER BY rowid LIMIT 1)")
                                .arg(record, isEngagement ? ", OrderCode AS GyomuOrderCode, "
                                                            "OrderName AS GyomuOrderName"
                                                          : ""),
                    .newIds = true,
                    .set = {{"DataType", isEngagement ? 2 : 1}}};
        // The code of an engagement is kept in GyomuOrderCode alone.
        if (isEngagement) how.set["OrderCode"] = "";
        CopyTableRows(index, job, "tManageInfo", how);
        importLists(index, job, record, isEngagement);
    }

    const QString standards = "DataType IN (2, 4, 9, 10, 11)";
    // A null or empty DataSource doesn't count as filled.
    const QString filled = standards + " AND length(DataSource) > 0";
    ReadableCopy::complete(index, "tSYSOPTION", {"DataType", "DataSource"});
    if (index.number("SELECT count(*) FROM tSYSOPTION WHERE " + filled) == 0) return missing;
    // One filled row is enough to replace the whole group: if the source fills only type 2, the
    // job's rows of types 4, 9, 10 and 11 go as well. Other types stay.
    job.execute("DELETE FROM tSYSOPTION WHERE " + standards);
    CopyTableRows(index, job, "tSYSOPTION", {.where = filled});
    return missing;
}
