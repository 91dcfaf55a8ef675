/*
 * Reads a job's management record with its lists and routes into one value, writes such a value
 * back, and merges it with what others have stored meanwhile. The first route stands twice, in the
 * route tables and in columns of tManageInfo, and write() copies it from the routes into the
 * record. storeToldRoute() and followToldRoute() go the other way, from the record into the
 * tables. Lists and routes are replaced as a whole and numbered anew from 1, so their IDs hold
 * only until the next write.
 */
#include "JobRecord.h"

#include "Database.h"
#include "JobSettings.h"
#include "MergedList.h"

#include <algorithm>

// Their columns, in the order of the texts of a row.
static const QMap<QString, QStringList> listColumns{{"tManageAddr", {"AddrCode", "Addr"}},
                                                    {"tManageKosyu", {"Kosyu", "Koho"}},
                                                    {"tManageBunyaCode", {"BunyaCode"}},
                                                    {"tManageKeyword", {"Keyword"}},
                                                    {"tManageReserve", {"Reserve"}}};

// --- reading ---------------------------------------------------------------------------------------------

static QList<QStringList> readRows(const Database& job, const QString& table, const QStringList& columns,
                                   const QString& rest, const QVariantList& values = {}) {
    QList<QStringList> rows;
    // Table, columns and the rest become part of the statement's text, so they must be names from
    // this code; whatever varies goes into the values, which are bound.
    for (Query query(job, QString("SELECT %1 FROM %2 %3").arg(columns.join(','), table, rest), values);
         query.next();) {
        QStringList row;
        for (int column = 0; column < columns.size(); ++column)
            row << query.text(column);
        rows << row;
    }
    return rows;
}

static QStringList readTexts(const Database& job, const QString& table, const QString& column, int route) {
    QStringList texts;
    // Empty texts are dropped, so a place in the list may differ from vno: "A", "" and "B" become
    // two texts, and writing them numbers "B" as 2.
    for (const QStringList& row : readRows(job, table, {column}, "WHERE RosenID = ? ORDER BY vno", {route}))
        if (!row[0].isEmpty()) texts << row[0];
    return texts;
}

static QList<StationPair> readPairs(const Database& job, const QString& table, const QStringList& columns,
                                    int route) {
    QList<StationPair> pairs;
    for (const QStringList& row : readRows(job, table, columns, "WHERE RosenID = ? ORDER BY vno", {route})) {
        const StationPair pair{row[0], row[1], row[2], row[3]};
        if (!pair.isEmpty()) pairs << pair;
    }
    return pairs;
}

static const QStringList stationColumns{"PlacePSn", "PlacePSm", "PlacePEn", "PlacePEm"};
static const QStringList markColumns{"PlaceMSn", "PlaceMSm", "PlaceMEn", "PlaceMEm"};

static QStringList routeColumns() { // of the record
    return QStringList("KojiRosen") + stationColumns + markColumns;
}

static QList<RouteRecord> readRoutes(const Database& job,
                                     JobRecord::Numbers numbers = JobRecord::Numbers::Padded) {
    QList<RouteRecord> routes;
    for (Query query(job, "SELECT ID, RosenCode, Rosen, RoadDivision FROM tManageRosen ORDER BY vno, ID");
         query.next();) {
        // The lists that hang on a route name it by this ID in their RosenID, not by its vno.
        const int id = query.number(0);
        RouteRecord route{query.text(1), query.text(2), query.text(3), {}, {}, {}, {}};
        route.KasenCodes = readTexts(job, "tManageKasenCode", "KasenCode", id);
        for (const QString& code : readTexts(job, "tManageLRCode", "LRCode", id))
            route.LRCodes << (numbers == JobRecord::Numbers::Padded ? paddedNumber(code, 2) : code);
        route.Sokuten = readPairs(job, "tManageSokuten", stationColumns, id);
        route.Kyorihyo = readPairs(job, "tManageKyorihyo", markColumns, id);
        routes << route;
    }
    return routes;
}

static QMap<QString, QString> readColumns(const Database& job) {
    QMap<QString, QString> columns;
    // Takes whatever columns the table has, from the row with the lowest ID, which is also the row
    // that writeColumns() changes. Without a row the map stays empty.
    Query row(job, "SELECT * FROM tManageInfo ORDER BY ID LIMIT 1");
    if (row.next())
        for (int column = 0; column < row.columnCount(); ++column)
            columns[row.columnName(column)] = row.text(column);
    return columns;
}

// Older forms knew one route, which stands in the record itself.
static QList<RouteRecord> routeOfRecord(const QMap<QString, QString>& record,
                                        JobRecord::Numbers numbers = JobRecord::Numbers::Padded) {
    // Makes a list of one pair or none, so that a record without places doesn't give a route with
    // an empty pair.
    const auto pair = [&](const QStringList& columns, int digits) {
        StationPair pair{record.value(columns[0]), record.value(columns[1]), record.value(columns[2]),
                         record.value(columns[3])};
        if (numbers == JobRecord::Numbers::Padded) {
            completePlace(pair.startNumber, pair.startDistance, digits);
            completePlace(pair.endNumber, pair.endDistance, digits);
        }
        return pair.isEmpty() ? QList<StationPair>() : QList{pair};
    };
    RouteRecord route;
    route.Rosen = record.value("KojiRosen");
    route.Sokuten = pair(stationColumns, StationDigits);
    route.Kyorihyo = pair(markColumns, MarkDigits);
    // A record that tells nothing gives no route at all rather than an empty one; callers rely on
    // this when they ask isEmpty() or take value(0).
    return route == RouteRecord() ? QList<RouteRecord>() : QList{route};
}

JobRecord JobRecord::read(const Database& job, std::exception_ptr& failure, Numbers numbers) {
    JobRecord record;
    // Each part is read by itself, so that one unreadable table doesn't cost the others; the first
    // failure is kept for the caller. A list that failed gets no key and failed routes stay unset,
    // and write() leaves the tables of both alone.
    const auto step = [&](auto read) {
        try {
            read();
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    };
    // Must come before the routes, which may have to be taken from these columns.
    step([&] { record.columns = readColumns(job); });
    for (auto list = listColumns.begin(); list != listColumns.end(); ++list)
        step([&] { record.lists[list.key()] = readRows(job, list.key(), list.value(), "ORDER BY vno, ID"); });
    step([&] {
        record.routes = readRoutes(job, numbers);
        // Only a job without any rows of routes falls back to the route in the record.
        if (record.routes->isEmpty()) record.routes = routeOfRecord(record.columns, numbers);
    });
    return record;
}

QString JobRecord::placeOf(const Database& job) {
    // Where IndexD isn't 0, KojiPlace is passed over and the first address is taken, as it is when
    // KojiPlace is empty.
    const bool isEngagement = ReadStandardSettings(job).IndexD != 0;
    const QString place = isEngagement ? QString() : job.text("SELECT KojiPlace FROM tManageInfo LIMIT 1");
    return place.isEmpty() ? job.text("SELECT Addr FROM tManageAddr ORDER BY vno LIMIT 1") : place;
}

// --- writing ---------------------------------------------------------------------------------------------

// The rows take the place of all that the table holds.
static void replaceRows(const Database& job, const QString& table, const QStringList& columns,
                        const QList<QVariantList>& rows) {
    // Between this and the last insert the table is incomplete, so callers hold a transaction
    // around it.
    job.execute("DELETE FROM " + table);
    const QString places = QStringList(columns.size(), "?").join(',');
    for (const QVariantList& row : rows)
        job.execute(QString("INSERT INTO %1 (%2) VALUES (%3)").arg(table, columns.join(','), places), row);
}

static void replaceList(const Database& job, const QString& table, const QList<QStringList>& list) {
    QList<QVariantList> rows;
    for (const QStringList& texts : list) {
        // ID and vno are both the place in the list: the third entry gets 3 and 3, whatever it had
        // before.
        const int number = int(rows.size()) + 1;
        QVariantList row{number, number};
        for (const QString& text : texts)
            row << text;
        rows << row;
    }
    replaceRows(job, table, QStringList{"ID", "vno"} + listColumns[table], rows);
}

// What hangs on the routes: a list of texts for each entry.
template <typename Entries>
static void replaceEntries(const Database& job, const QString& table, const QString& idColumn,
                           const QStringList& columns, const QList<RouteRecord>& routes, Entries entries) {
    QList<QVariantList> rows;
    for (int route = 0; route < routes.size(); ++route) {
        int number = 0;
        for (const QStringList& texts : entries(routes[route])) {
            // The first number runs through the whole table, the last starts again for each route.
            // Two entries of the first route and one of the second give 1,1,1 then 2,1,2 then
            // 3,2,1. The middle one has to match the ID that replaceRoutes() gives the route.
            QVariantList row{int(rows.size()) + 1, route + 1, ++number};
            for (const QString& text : texts)
                row << text;
            rows << row;
        }
    }
    replaceRows(job, table, QStringList{idColumn, "RosenID", "vno"} + columns, rows);
}

static QList<QStringList> single(const QStringList& texts) {
    QList<QStringList> entries;
    for (const QString& text : texts)
        entries << QStringList(text);
    return entries;
}

static QList<QStringList> fourfold(const QList<StationPair>& pairs) {
    QList<QStringList> entries;
    for (const StationPair& pair : pairs)
        entries << QStringList{pair.startNumber, pair.startDistance, pair.endNumber, pair.endDistance};
    return entries;
}

static void replaceRoutes(const Database& job, const QList<RouteRecord>& routes) {
    QList<QVariantList> rows;
    for (const RouteRecord& route : routes) {
        // The place among the routes becomes the ID, and replaceEntries() counts the same list in
        // the same way. Both must get the routes in one order.
        const int number = int(rows.size()) + 1;
        rows << QVariantList{number, number, route.RosenCode, route.Rosen, route.RoadDivision};
    }
    replaceRows(job, "tManageRosen", {"ID", "vno", "RosenCode", "Rosen", "RoadDivision"}, rows);
    replaceEntries(job, "tManageKasenCode", "KasenCodeID", {"KasenCode"}, routes,
                   [](const RouteRecord& route) { return single(route.KasenCodes); });
    replaceEntries(job, "tManageLRCode", "LRCodeID", {"LRCode"}, routes,
                   [](const RouteRecord& route) { return single(route.LRCodes); });
    replaceEntries(job, "tManageSokuten", "PlacePID", stationColumns, routes,
                   [](const RouteRecord& route) { return fourfold(route.Sokuten); });
    replaceEntries(job, "tManageKyorihyo", "PlaceMID", markColumns, routes,
                   [](const RouteRecord& route) { return fourfold(route.Kyorihyo); });
}

// Covers, labels and older forms read the first route from the record itself.
static void mirrorFirstRoute(QMap<QString, QString>& columns, const QList<RouteRecord>& routes) {
    // Without routes this is an empty one, which clears the columns, so that the record doesn't go
    // on telling a deleted route.
    const RouteRecord route = routes.value(0);
    columns["KojiRosen"] = route.Rosen;
    const auto mirror = [&](const QStringList& names, const StationPair& pair, int digits) {
        const QString texts[] = {pair.startNumber, pair.startDistance, pair.endNumber, pair.endDistance};
        for (int i = 0; i < 4; ++i) {
            // Odd places are distances, even ones numbers. The width is never less than the text's
            // own length, so a longer text isn't asked to fit into fewer digits.
            const int width = std::max(i % 2 ? DistanceDigits : digits, int(texts[i].size()));
            columns[names[i]] = texts[i].isEmpty() ? QString() : paddedNumber(texts[i], width);
        }
    };
    mirror(stationColumns, route.Sokuten.value(0), StationDigits);
    mirror(markColumns, route.Kyorihyo.value(0), MarkDigits);
}

static void writeColumns(const Database& job, const QMap<QString, QString>& columns) {
    const QVariant id = job.value("SELECT ID FROM tManageInfo ORDER BY ID LIMIT 1");
    // The row is made even when there are no columns to store.
    if (!id.isValid()) job.execute("INSERT INTO tManageInfo (ID) VALUES (1)");
    QStringList changes;
    QVariantList values;
    for (auto column = columns.begin(); column != columns.end(); ++column) {
        changes << Database::quoted(column.key()) + " = ?";
        values << column.value();
    }
    if (changes.isEmpty()) return;
    values << (id.isValid() ? id : 1);
    job.execute("UPDATE tManageInfo SET " + changes.join(',') + " WHERE ID = ?", values);
}

void JobRecord::write(const Database& job) const {
    Transaction transaction(job);
    QMap<QString, QString> row = columns;
    // Unset routes mean "leave them": the route tables stay, and the record's own route columns
    // are written as they stand in the map. An empty list, in contrast, deletes all routes.
    if (routes) {
        replaceRoutes(job, *routes);
        mirrorFirstRoute(row, *routes);
    }
    writeColumns(job, row);
    for (auto list = lists.begin(); list != lists.end(); ++list)
        replaceList(job, list.key(), list.value());
    transaction.commit();
}

// Drops what the user left as it was shown but others have changed since it was read, so that it
// isn't written. Read and shown as "A", now "B" in the job: an own "A" is dropped and "B" stays,
// while an own "C" is kept and replaces "B". The own value is compared with the shown one, since a
// form may have reshaped what was read.
template <typename Items>
static void leaveToOthers(Items& items, const Items& asRead, const Items& asShown, const Items& now) {
    items.removeIf([&](typename Items::iterator item) {
        const auto& name = item.key();
        return item.value() == asShown.value(name) && now.value(name) != asRead.value(name);
    });
}

// Lists that others have edited, too. Forms show some items in another shape than the job has them.
template <typename Item>
static QList<Item> mergedList(const QList<Item>& own, const QList<Item>& asRead, const QList<Item>& asShown,
                              QList<Item> now) {
    // Nobody else has touched the list, so there is nothing to merge.
    if (now == asRead) return own;
    // Items are paired by their place, which works only while both lists are equally long. If "5"
    // was read and shown as "05", a present list of "5" and "7" becomes "05" and "7"; otherwise
    // the "5" would look like an item that another user had added.
    if (asShown.size() == asRead.size())
        for (Item& item : now)
            if (const qsizetype place = asRead.indexOf(item); place >= 0) item = asShown[place];
    return MergedList::of(own, asShown, now);
}

void JobRecord::write(const Database& job, const JobRecord& asRead, const JobRecord& asShown) const {
    // Reading the present state, merging and writing all happen within one transaction.
    Transaction transaction(job);
    std::exception_ptr failure;
    const JobRecord now = read(job, failure);
    // A part that couldn't be read would look as if others had emptied it, so nothing is merged
    // with a partial record.
    if (failure) std::rethrow_exception(failure);
    JobRecord own = *this;
    leaveToOthers(own.columns, asRead.columns, asShown.columns, now.columns);
    leaveToOthers(own.lists, asRead.lists, asShown.lists, now.lists);
    // What remains here was changed by the user or not by others; mergedList() sorts out lists
    // that both have changed.
    for (auto list = own.lists.begin(); list != own.lists.end(); ++list)
        *list = mergedList(*list, asRead.lists.value(list.key()), asShown.lists.value(list.key()),
                           now.lists.value(list.key()));
    // The user left the routes alone and others didn't: once unset, they are neither replaced nor
    // mirrored into the record by the write below.
    if (routes == asShown.routes && now.routes != asRead.routes)
        own.routes.reset();
    else if (routes && asRead.routes && asShown.routes && now.routes)
        own.routes = mergedList(*routes, *asRead.routes, *asShown.routes, *now.routes);
    own.write(job);
    transaction.commit();
}

// --- the route that the record tells ---------------------------------------------------------------------

bool JobRecord::lacksToldRoute(const Database& job) {
    // Both are needed: a route that the record tells, and no row of routes that already stands for
    // it.
    return !job.value("SELECT 1 FROM tManageRosen LIMIT 1").isValid() &&
           !routeOfRecord(readColumns(job)).isEmpty();
}

void JobRecord::storeToldRoute(const Database& job) {
    const QList<RouteRecord> told = routeOfRecord(readColumns(job));
    // A record that tells nothing must not empty routes that are there.
    if (told.isEmpty()) return;
    Transaction transaction(job);
    QList<RouteRecord> routes = readRoutes(job);
    // Gives the told route a place to go when the job has no routes yet.
    if (routes.isEmpty()) routes << RouteRecord();
    RouteRecord& first = routes.first();
    if (!told[0].Rosen.isEmpty()) first.Rosen = told[0].Rosen;
    // The told pair takes the place of the first one and the others stay: with T told, P1 and P2
    // become T and P2. Nothing told leaves both. Codes and further routes aren't touched.
    for (const auto pairs : {&RouteRecord::Sokuten, &RouteRecord::Kyorihyo})
        if (!(told[0].*pairs).isEmpty()) first.*pairs = told[0].*pairs + (first.*pairs).mid(1);
    replaceRoutes(job, routes);
    transaction.commit();
}

// What a linked product told the last time, in a row of its own among the job's settings: the record may have
// been edited since.
constexpr int lastToldType = 101;

static std::optional<RouteRecord> lastToldRoute(const Database& job) {
    const QVariant stored = job.value("SELECT DataSource FROM tSYSOPTION WHERE DataType = ?", {lastToldType});
    // No row means that nothing has been remembered yet. That differs from a row of empty texts,
    // which gives an empty route, and followToldRoute() treats the two differently.
    if (!stored.isValid()) return {};
    const QStringList texts = QString::fromUtf8(stored.toByteArray()).split(u'\n');
    const QStringList columns = routeColumns();
    QMap<QString, QString> record;
    // The texts have no names, only the order of routeColumns(), in which rememberToldRoute()
    // wrote them: the route's name, four station columns, four mark columns. Missing ones become
    // empty.
    for (int i = 0; i < columns.size(); ++i)
        record[columns[i]] = texts.value(i);
    return routeOfRecord(record).value(0);
}

static void rememberToldRoute(const Database& job) {
    const QMap<QString, QString> record = readColumns(job);
    QStringList texts;
    // Stored as the record has them. Both the remembered and the present texts go through
    // routeOfRecord() later, so they are compared in the same shape.
    for (const QString& column : routeColumns())
        texts << record.value(column);
    // Deleted first, so that one row of this type remains.
    job.execute("DELETE FROM tSYSOPTION WHERE DataType = ?", {lastToldType});
    job.insert("tSYSOPTION", {{"ID", std::max(lastToldType, job.nextId("tSYSOPTION", "ID"))},
                              {"DataType", lastToldType},
                              {"DataSource", texts.join(u'\n').toUtf8()}});
}

void JobRecord::followToldRoute(const Database& job) {
    Transaction transaction(job);
    // Has to be read before the next line replaces it with what the record tells now.
    const std::optional<RouteRecord> last = lastToldRoute(job);
    rememberToldRoute(job);
    // The first time there is nothing to compare with, so the told route only fills in or replaces
    // what it names, and nothing is removed.
    if (!last) {
        storeToldRoute(job);
        return transaction.commit();
    }
    const RouteRecord& before = *last;
    const RouteRecord told = routeOfRecord(readColumns(job)).value(0);
    QList<RouteRecord> routes = readRoutes(job);
    // Nothing was told before, yet the first route has a name, so it didn't come from the record.
    // The told route is then put in front of it instead of overwriting it.
    const bool isUsersOwn = before == RouteRecord() && !routes.value(0).Rosen.isEmpty();
    if (routes.isEmpty() || isUsersOwn) routes.prepend(RouteRecord());
    RouteRecord& first = routes.first();
    first.Rosen = told.Rosen;
    // Takes away as many pairs as were told before, none or one, and puts the present ones in
    // front. With T1 told before and T2 now, T1 and U become T2 and U; with nothing told before, U
    // becomes T2 and U; with nothing told now, only U is left.
    for (const auto pairs : {&RouteRecord::Sokuten, &RouteRecord::Kyorihyo})
        first.*pairs = told.*pairs + (first.*pairs).mid((before.*pairs).size());
    // Removes the route that is no longer told and holds nothing else, as well as an empty one put
    // in front above. A route with codes or further pairs of its own stays, though its name is
    // gone.
    if (first == RouteRecord()) routes.removeFirst();
    replaceRoutes(job, routes);
    transaction.commit();
}
