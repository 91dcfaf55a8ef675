/*
 * Turns codes into texts by means of the master databases and marks the texts that may be wrong.
 * Simple codes go through find(), which opens the master for each query and gives an empty text on
 * failure. For an orderer, a record is found first, then setOrderer() compares its names with the
 * one already in the Karte. That name has to be filled in beforehand, or what is taken from the
 * record counts as doubtful.
 */
#include "CodeTexts.h"

#include "Dates.h"
#include "Failure.h"
#include "InputHost.h"
#include "Text.h"

QString shownDate(const QString& digits) {
    return Dates::ofStored(digits).toString("yyyy/MM/dd");
}

// The tables that hold the codes as the systems publish them. The others are ours: there a real file's code
// may stand for something else.
static bool isOfficial(const QString& table) {
    return table == "tAddress2" || table == "tGyomuNaiyo";
}

KarteText CodeTexts::find(Master master, const QString& table, const QString& column, const QString& rest,
                          const QVariantList& codes) const {
    const QString text = attemptOr(QString(), [&] {
        const auto file = Database::open(m_host.masterPath(master), Database::Mode::ReadOnly);
        // Table, column and condition become part of the SQL as they stand, since names can't be
        // bound; only the codes are bound, one for each question mark, in their order.
        return file.text(QString("SELECT %1 FROM %2 WHERE %3").arg(column, table, rest), codes);
    });
    // The mark depends on the table alone, so an empty text from one of our tables carries it too.
    return {.text = text, .isDoubtful = !isOfficial(table)};
}

KarteText CodeTexts::fieldOfWorks(const QString& code) const {
    return find(Master::Corins, "tBunya", "Name", "ID = ? ORDER BY ViewNo", {code});
}

KarteText CodeTexts::trade(const QString& code) const {
    return find(Master::Corins, "tGyoshu", "Name", "ID = ? ORDER BY ViewNo", {code});
}

KarteText CodeTexts::workType(const QString& code) const {
    // Both queries on tKoho use the same condition and order, so method and kind agree on the
    // lowest Code1 when a code stands under several kinds.
    const QString order = "Code2 = ? ORDER BY Code1";
    KarteText method = find(Master::Corins, "tKoho", "Koshu2", order, {code});
    const QString kind = find(Master::Corins, "tKoho", "Code1", order, {code}).text;
    // Here the code field carries the name of the work type, not a code, and the text that of the
    // method.
    method.code = find(Master::Corins, "tKoshu", "Koshu1", "Code1 = ?", {kind}).text;
    return method;
}

KarteText CodeTexts::keyword(const QString& code) const {
    return find(Master::Tecris, "tKeyword2", "keyword2", "Code2 = ? ORDER BY Code1", {code});
}

KarteText CodeTexts::mainContent(const QString& code) const {
    return find(Master::Tecris, "tGyomuNaiyo", "Name", "ID = ? ORDER BY ViewNo", {code});
}

KarteText CodeTexts::route(const QString& code) const {
    // The first two digits are a level each and the rest is the third: "12345" is looked up as 1,
    // 2 and 345.
    KarteText route = find(Master::Tecris, "tRosen3", "rosen3", "Code1 = ? AND Code2 = ? AND Code3 = ?",
                           {code.left(1), code.mid(1, 1), code.mid(2)});
    route.code = code;
    return route;
}

KarteText CodeTexts::place(const QString& code) const {
    const QString region = code.left(2);
    const QString prefecture = find(Master::Address, "tAddress1", "Address1", "Code1 = ?", {region}).text;
    // Two digits for the prefecture, the rest for the municipality: "12345" becomes 12 and 345.
    KarteText place =
        find(Master::Address, "tAddress2", "Address2", "Code1 = ? AND Code2 = ?", {region, code.mid(2)});
    // The text needs both names; if either is missing it is empty, while the code is kept in any
    // case.
    if (prefecture.isEmpty()) place.text.clear();
    if (!place.text.isEmpty()) place.text.prepend(prefecture);
    place.code = code;
    return place;
}

// --- orderers --------------------------------------------------------------------------------------------

// Whether two names may mean the same office: one contains the other.
static bool agree(const QString& one, const QString& other) {
    const auto plain = [](const QString& name) { return Text::toWide(name).remove(u'　'); };
    const QString a = plain(one), b = plain(other);
    // Every string contains the empty one, so without the first two checks a missing name would
    // agree with any office.
    return !a.isEmpty() && !b.isEmpty() && (a.contains(b) || b.contains(a));
}

void CodeTexts::setOrderer(Karte& karte, const QString& code, bool isOwnCode,
                           const std::optional<Orderer>& orderer) const {
    // A code of the job's own system is kept even if no orderer is found for it; a foreign one
    // leaves the field empty until the record supplies its counterpart.
    karte.Ji_hacode = {.text = isOwnCode ? code : QString()};
    if (!orderer) return;
    const auto& classes = orderer->classes;
    const QString office = OrdererMaster::nameOf({classes[1], classes[2], classes[3]});
    const QString& given = karte.Ji_haname.text;
    // The file may give the name as the lower three classes joined or as the master's full name,
    // so a match with either is enough.
    const bool isDoubtful = !agree(given, office) && !agree(given, orderer->name);
    // The job takes the other system's code, which comes from our record and so shares its doubt.
    // A code from the file itself isn't marked.
    if (!isOwnCode)
        karte.Ji_hacode = {.text = m_isEngagement ? orderer->tecrisCode : orderer->corinsCode,
                           .isDoubtful = isDoubtful};
    // The classes are filled in only for works, not for an engagement.
    if (m_isEngagement) return;
    karte.Ji_haorder2 = {.text = classes[1], .isDoubtful = isDoubtful};
    karte.Ji_haorder3 = {.text = classes[2], .isDoubtful = isDoubtful};
    karte.Ji_haorder4 = {.text = classes[3], .isDoubtful = isDoubtful};
}

void CodeTexts::setCorinsOrderer(Karte& karte, const QString& code, bool hasOldCodes) const {
    const bool isOld = hasOldCodes && !m_isEngagement;
    const auto orderer = attemptOr(std::optional<Orderer>(), [&] {
        const OrdererMaster master(Database::open(m_host.masterPath(isOld ? Master::Order : Master::Order3),
                                                  Database::Mode::ReadOnly));
        // An old code is the classes themselves, 1, 2, 2 and 3 digits long: "12345678" is looked
        // up as 1, 23, 45 and 678.
        return isOld ? master.at({code.left(1), code.mid(1, 2), code.mid(3, 2), code.mid(5)})
                     : master.withCorinsCode(code);
    });
    setOrderer(karte, code, !m_isEngagement, orderer);
}

void CodeTexts::setTecrisOrderer(Karte& karte, const QString& code) const {
    const auto orderer = attemptOr(std::optional<Orderer>(), [&] {
        const OrdererMaster master(
            Database::open(m_host.masterPath(Master::Order3), Database::Mode::ReadOnly));
        return master.withTecrisCode(code);
    });
    setOrderer(karte, code, m_isEngagement, orderer);
}
