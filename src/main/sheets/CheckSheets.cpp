/*
 * Fills spreadsheet templates with the job's record and saves the result in the job's folder.
 * make() chooses a Form by the sheet and the codes of the job's standard, loads its template as an
 * XlsForm, lets the form's fill function put in the texts, and saves under the job's own file
 * name. A file that is already there is only compared with the record and never written. The fill
 * functions address cells by sheet number and name, so each is bound to the layout of its
 * template. open() then hands the file to the user's program.
 */
#include "CheckSheets.h"

#include "Dates.h"
#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "XlsForm.h"
#include "basShell.h"
#include "mdlLX6App.h"

#include <QFileInfo>
#include <QPointer>
#include <QWidget>

#include <algorithm>
#include <array>
#include <initializer_list>
#include <optional>

using namespace CheckSheets;

namespace {

// The job's record, and the form that is filled from it.
struct Filling {
    // References to objects that live in make(), so a Filling must not outlast the call of the
    // fill function.
    XlsForm& form;
    const ProjectDatabase& job;
    // Already stands on its row: make() calls next() before it fills anything.
    const Query& record;
    StandardSettings standard;

    QString operator[](const char* column) const { return record.text(QString(column)); }
    // Can be const although it writes, because the form is only referred to. Sheets count from 1.
    void put(int sheet, std::initializer_list<std::pair<const char*, QString>> cells) const {
        for (const auto& [cell, text] : cells)
            form.setText(sheet, cell, text);
    }
};

constexpr const char* applies = "■";
constexpr const char* appliesNot = "□";
constexpr const char* agency = "日本下水道事業団";

// --- the inspection result table -------------------------------------------------------------------------

void markWorkTypes(const Filling& job, int sheet, std::initializer_list<const char*> cells) {
    // The order matters: the cells passed in belong to these types one by one. With "土木,電気" and
    // B6, F6, J6, N6, R6, V6, the cells B6 and V6 are marked.
    static constexpr const char* types[] = {"土木", "建築", "建築機械", "建築電気", "機械", "電気"};
    // Split and compared as whole entries, so "建築機械" doesn't also mark the cell of "機械".
    const QStringList own = job["KojiTypeJS"].split(u',');
    // Moves on with each cell, whether it is marked or not, so no more cells may be passed than
    // there are types. Cells that don't apply keep what the template has.
    const char* const* type = types;
    for (const char* cell : cells)
        if (own.contains(*type++)) job.put(sheet, {{cell, applies}});
}

// The two sheets show nearly the same data in different cells, so a change to one usually concerns
// the other, too.
void inspectWorks(const Filling& job) {
    job.put(2, {{"B5", job["KojiName"]},
                {"Q7", job["OrderName2"]},
                {"Q8", job["OrderName3"]},
                {"R9", job["OrderChargeName"]},
                {"B7", job["KojiNo"]}});
    markWorkTypes(job, 2, {"B6", "F6", "J6", "N6", "R6", "V6"});
    job.put(1, {{"C3", job["KojiName"]},
                {"O5", job["OrderName2"]},
                {"O6", job["OrderName3"]},
                {"P7", job["CompName"]},
                {"C5", job["KojiNo"]}});
    markWorkTypes(job, 1, {"C4", "E4", "I4", "M4", "Q4", "U4"});
}

// In this form both sheets have the name and the number in the same cells, and nothing else is
// filled in.
void inspectOldWorks(const Filling& job) {
    for (const int sheet : {2, 1})
        job.put(sheet, {{"B4", job["KojiName"]}, {"B5", job["KojiNo"]}});
}

// The same idea as inspectWorks, but from the Gyomu columns of the record and without work types.
void inspectEngagement(const Filling& job) {
    job.put(2, {{"B5", job["GyomuName"]},
                {"B6", job["GyomuCode"]},
                {"Q6", job["GyomuOrderName"]},
                {"R8", job["OrderChargeName"]}});
    job.put(1, {{"C5", job["GyomuName"]},
                {"C6", job["GyomuCode"]},
                {"O6", job["GyomuOrderName"]},
                {"P8", job["CompName"]}});
}

// --- the check sheet before the consultation -------------------------------------------------------------

struct Guideline {
    // Either applies or appliesNot, which goes into column A.
    const char* mark;
    const char* name;
    const char* issuer;
    std::array<const char*, 3> editions; // by the version of the job's standard; null: as the template has it
};

// From row 12 on, in columns A and B, and in those of issuer and edition.
void listGuidelines(const Filling& job, std::initializer_list<Guideline> guidelines, size_t version,
                    const QString& issuerColumn, const QString& editionColumn) {
    // Counts on for skipped guidelines, too, so each keeps its own row in the template. The fourth
    // one is always row 15.
    int row = 12;
    for (const Guideline& guideline : guidelines) {
        const QString number = QString::number(row++);
        // Leaves all four cells of the row alone, not just the edition.
        if (!guideline.editions[version]) continue;
        job.form.setText(1, "A" + number, guideline.mark);
        job.form.setText(1, "B" + number, guideline.name);
        job.form.setText(1, issuerColumn + number, guideline.issuer);
        job.form.setText(1, editionColumn + number, guideline.editions[version]);
    }
}

void consultOnWorks(const Filling& job) {
    job.put(1, {{"C6", job["KojiName"]},
                {"C7", job["KojiNo"]},
                {"P7", job["RsvProCodeJS"]},
                {"F8", job["OrderName2"] + job["OrderName3"]},
                {"S8", job["OrderChargeName"]},
                {"F9", job["CompName"]},
                {"M27", "Zentrova Lumidex Ver8.0"}});
    // Chooses the edition: 19 gives 0, 21 gives 1, and 22, the remaining code that formOf lets
    // through, gives 2. For 21 the fourth guideline has no edition, so row 15 stays as the
    // template has it.
    const int code = job.standard.IndexC;
    listGuidelines(
        job,
        {{applies, "工事完成図書電子納品要領(案)", agency, {"平成19年8月", "平成20年4月", "平成21年6月"}},
         {appliesNot, "下水道施設CAD製図基準(案)", agency, {"平成19年8月", "平成20年4月", "平成21年6月"}},
         {appliesNot,
          "土木CAD製図基準(案)",
          "(社)土木学会",
          {"平成17年12月", "平成17年12月", "平成17年12月"}},
         {applies, "工事記録写真電子納品要領(案)", agency, {"平成19年8月", nullptr, nullptr}}},
        code == 19   ? 0
        : code == 21 ? 1
                     : 2,
        "N", "T");
}

void consultOnEngagement(const Filling& job) {
    constexpr const char* ministry = "国土交通省";
    job.put(1, {{"D6", job["GyomuName"]},
                {"D7", job["GyomuCode"]},
                {"Q7", job["RsvProCodeJS"]},
                {"G8", job["GyomuOrderName"]},
                {"T8", job["OrderChargeName"]},
                {"G9", job["CompName"]},
                {"N30", mdlLX6App::GetFormalTitle()}});
    // Here the codes 14, 16 and 17 give the versions 0, 1 and 2. All six guidelines have an
    // edition in each version, so rows 12 to 17 are always written. With code 16, U15 gets
    // "平成18年1月".
    const int code = job.standard.IndexD;
    listGuidelines(
        job,
        {{applies, "実施設計業務等電子納品要領(案)", agency, {"平成19年8月", "平成20年4月", "平成21年6月"}},
         {appliesNot, "下水道施設CAD製図基準(案)", agency, {"平成19年8月", "平成20年4月", "平成21年6月"}},
         {appliesNot,
          "土木CAD製図基準(案)",
          "(社)土木学会",
          {"平成17年12月", "平成17年12月", "平成17年12月"}},
         {applies, "デジタル写真管理情報基準(案)", ministry, {"平成18年1月", "平成18年1月", "平成20年5月"}},
         {appliesNot, "測量成果電子納品要領(案)", ministry, {"平成16年6月", "平成16年6月", "平成20年12月"}},
         {appliesNot,
          "地質・土質調査成果電子納品要領(案)",
          ministry,
          {"平成16年6月", "平成16年6月", "平成20年12月"}}},
        code == 14   ? 0
        : code == 16 ? 1
                     : 2,
        "O", "U");
}

// --- the registration of technical documents -------------------------------------------------------------

QString prefectureOf(const QString& address) {
    // Two letters before the ending are tried first. "神奈川県横浜市" has none at position 2 but 県 at 3,
    // which gives "神奈川県". The other order would turn "東京都府中市" into "東京都府".
    for (const int length : {2, 3})
        if (address.size() > length && QStringView(u"都道府県").contains(address[length]))
            return address.left(length + 1);
    // An address without the prefecture in front gives an empty text, which is what then goes into
    // the cell.
    return {};
}

// What both registration forms share, so a change here affects registerEngagement and
// registerWorks alike. The date is that of the day the file is made.
void registerCommon(const Filling& job) {
    const QString address =
        job.job.RequireConnection().text("SELECT Addr FROM tManageAddr ORDER BY vno, ID LIMIT 1");
    job.put(1, {{"C4", prefectureOf(address)},
                {"Y1", Dates::format(QDate::currentDate(), "ggg　e年 m月 d日")},
                {"C6", job["ShisetsuName"]},
                {"Q4", job["CompName"]}});
}

void registerEngagement(const Filling& job) {
    registerCommon(job);
    job.put(1, {{"C8", job["GyomuName"]},
                {"Q1", job["GyomuOrderName"]},
                {"Q10", job["GyomuCode"]},
                {"C25", job["GyomuGaiyo"]}});
}

// The record separates the work types by commas, the form by "、": "土木,電気" becomes "建設工事（土木、電気）".
// The replacement works on a copy and leaves the record alone.
void registerWorks(const Filling& job) {
    registerCommon(job);
    job.put(1, {{"C8", job["KojiName"]},
                {"Q1", job["OrderName3"]},
                {"P6", "建設工事（" + job["KojiTypeJS"].replace(",", "、") + "）"},
                {"Q10", job["KojiNo"]},
                {"C25", job["KojiNaiyo"]}});
}

// --- which form for which job ----------------------------------------------------------------------------

struct Form {
    Sheet sheet;
    // A code in one of the two lists is enough. An empty list matches nothing, so that code of the
    // standard plays no part.
    std::initializer_list<int> indexC, indexD; // of either
    const char* file;
    // How many sheets the fill function writes to. make() compares it with the template before
    // filling.
    int sheetCount;
    void (*fill)(const Filling&);
};

// The first that fits counts.
const Form* formOf(Sheet sheet, const StandardSettings& standard) {
    // A new standard needs its code here and in the choice of editions in the fill function. A
    // combination that isn't listed has no form: Registration with IndexC 19, for example, gives
    // null.
    static const Form forms[] = {
        {PreConsultation, {19, 21, 22}, {}, "advShtJS_C1908.xls", 1, consultOnWorks},
        {PreConsultation, {}, {14, 16, 17}, "advShtJS_D1908.xls", 1, consultOnEngagement},
        {InspectionResult, {19, 21, 22}, {}, "chkShtJS_C1908.xls", 2, inspectWorks},
        {InspectionResult, {17}, {}, "chkShtJS.xls", 2, inspectOldWorks},
        {InspectionResult, {}, {14, 16, 17}, "chkShtJS_D1908.xls", 2, inspectEngagement},
        {Registration, {}, {17}, "regShtJS_D2106.xls", 1, registerEngagement},
        {Registration, {22}, {}, "regShtJS_C2106.xls", 1, registerWorks},
    };
    const auto holds = [](std::initializer_list<int> codes, int code) {
        return std::ranges::find(codes, code) != codes.end();
    };
    const auto* form = std::ranges::find_if(forms, [&](const Form& candidate) {
        return candidate.sheet == sheet &&
               (holds(candidate.indexC, standard.IndexC) || holds(candidate.indexD, standard.IndexD));
    });
    // Points into the static table, so it stays valid after the call.
    return form == std::end(forms) ? nullptr : form;
}

// The user completes the file in another program, so it stays as it is.
void tellOfCorrections(const QString& file, const Query& record, const StandardSettings& standard,
                       QWidget* owner) {
    // A nonzero IndexD selects the Gyomu columns, otherwise the Koji columns are used.
    const bool isEngagement = standard.IndexD != 0;
    const QString name = record.text(QString(isEngagement ? "GyomuName" : "KojiName"));
    const QString number = record.text(QString(isEngagement ? "GyomuCode" : "KojiNo"));
    // A file that can't be read counts as current: the user gets no warning, and the file is
    // opened all the same.
    const bool isCurrent = attemptOr(true, [&] {
        const XlsForm form(file);
        // Looks for the texts anywhere in the file rather than in certain cells, so it needs no
        // knowledge of the form.
        return form.holds(name) && form.holds(number);
    });
    if (isCurrent) return;
    Messages::warn(
        owner,
        QString("「%1」を作成した後で、名称または番号が変更されています。\n\n"
                "現在の名称: %2\n現在の番号: %3\n\n"
                "以前に作成したファイルをそのまま開きます。ファイルを削除してからもう一度実行すると、"
                "現在の内容で新しく作成します。")
            .arg(QFileInfo(file).completeBaseName(), name, number),
        "チェックシート作成");
}

} // namespace

QString CheckSheets::make(const ProjectDatabase& job, Sheet sheet, QWidget* owner) {
    const StandardSettings standard = job.GetStandardSettings();
    const Form* form = formOf(sheet, standard);
    // The standard has no such sheet. This ends quietly, before anything is read or written.
    if (!form) return {};
    const QString file = Paths::resolve(job.GetDataFolder() + u'/' + JobPapers::sheets[sheet]);
    const bool isThere = QFileInfo::exists(file);
    Query record(job.RequireConnection(), "SELECT * FROM tManageInfo");
    // Without a record there is nothing to fill in or to compare. An existing file can still be
    // opened, but no new one is made.
    if (!record.next()) return isThere ? file : QString();
    if (isThere) {
        tellOfCorrections(file, record, standard, owner);
        return file;
    }

    const QString made = sheet == Registration ? "技術関係資料登録票" : "電子成果品検査結果表"; // in messages
    const auto warn = [&](const QString& text) { Messages::warn(owner, text, made + "の作成"); };
    const QString shipped = Paths::resolve(mdlLX6App::GetAppPath() + "/doc/" + form->file);
    if (!QFileInfo::exists(shipped)) {
        warn("テンプレート ファイルが見つからなかったため、" + made +
             "の作成を中断します。\n"
             "この機能を使用するために必要なファイルが削除されてしまった可能性があります。\n"
             "アプリケーションを再インストールして下さい。");
        return {};
    }
    // Loading can throw, so the object is created within attempt() and needs a place that can be
    // empty until then.
    std::optional<XlsForm> cells;
    if (!attempt([&] { cells.emplace(shipped); })) {
        warn("テンプレート ファイルを開けませんでした。\n"
             "Excel またはテンプレート ファイルが別の作業で使用されているか、テンプレート ファイル破損のため"
             "読み込みできません。\n"
             "Excel "
             "の別作業を終了してから実行しても正常に動作しない場合は、アプリケーションを再インストールして"
             "下さい。");
        return {};
    }
    // Checked before filling, since setText() throws for a sheet number beyond the last.
    if (cells->sheetCount() < form->sheetCount) {
        warn("テンプレート ファイルが不正なため、ワークシートを取得できませんでした。\n"
             "アプリケーションを再インストールして下さい。");
        return {};
    }
    form->fill({*cells, job, record, standard});
    // Written under the job's file name, so the template stays unchanged for the next job.
    cells->save(file);
    return file;
}

void CheckSheets::open(const QString& file, QWidget* owner) {
    // The callback may run when the window is already gone. The QPointer is null by then instead
    // of dangling, and the file name is a copy.
    basShell::ShellOpen(file, [owner = QPointer(owner), file] {
        Messages::warn(
            owner,
            "Excel を起動できませんでした。この機能を使用するには、Excel 97 以上がインストールされて"
            "いる必要があります。\n\n作成したファイル: " +
                file,
            "チェックシート作成");
    });
}
