/*
 * Picks the list of folders for a job's standards and, when the user agrees, writes it into the
 * job. Lists are built as paths with a parent ahead of what lies in it, and the writing relies on
 * that order to find the parent's number. Offer first rules out jobs that need no folders, then
 * collects the options by asking, and only then has the list built with them and added in one
 * transaction.
 */
#include "DefaultFolders.h"

#include "ChoiceDialog.h"
#include "Failure.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "Standards.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"
#include "frmSelectJSKojiType.h"

#include <QHash>

namespace {

constexpr int equipmentOfBuildings = 8;

// The top itself comes first, then its children: "工事" with {"災害写真"} gives "工事", "工事/災害写真". A name
// must not contain a slash, or add() would split it there.
QStringList under(const QString& top, const QStringList& names) {
    QStringList paths{top};
    for (const QString& name : names)
        paths << top + u'/' + name;
    return paths;
}

// Photo standards that bring their own sections, whatever the rest of the job follows.
QStringList highway() {
    return under("工事", {"着手前写真", "施工状況写真", "検査写真", "安全管理写真", "完成写真", "災害写真",
                          "その他写真"});
}

// The optional names are put in at their places in the order, and "その他" stays last.
QStringList works(bool hasMachineMaking, bool hasAccidents) {
    QStringList names{"着手前及び完成写真", "施工状況写真"};
    if (hasMachineMaking) names << "機器製作写真";
    names << "安全管理写真"
          << "使用材料写真"
          << "品質管理写真"
          << "出来形管理写真"
          << "災害写真";
    if (hasAccidents) names << "事故写真";
    return under("工事", names << "その他");
}

// Public buildings: what all have in common, each building by its name, and the grounds.
QStringList building(const QStringList& common, const QStringList& inside, const QStringList& outside) {
    // The common part has "一般事項" even when the list passed in is empty, as for architecture. With
    // the three tops, each building list therefore has at least four paths.
    return under("共通", QStringList{"一般事項"} + common) + under("(建物名称)", inside) +
           under("屋外", outside);
}

QStringList architecture() {
    return building({},
                    {"仮設工事",
                     "土工事",
                     "地業工事",
                     "鉄筋工事",
                     "コンクリート工事",
                     "鉄骨工事",
                     "コンクリートブロック工事",
                     "ALCパネル工事",
                     "押出成形セメント板工事",
                     "防水工事",
                     "石工事",
                     "タイル工事",
                     "木工事",
                     "屋根及びとい工事",
                     "金属工事",
                     "左官工事",
                     "建具工事",
                     "塗装工事",
                     "内装工事",
                     "カーテンウォール工事",
                     "ユニット工事"},
                    {"舗装工事", "排水工事", "植栽工事", "工作物"});
}

QStringList electrical() {
    return building({},
                    {"配管工事", "配線工事", "電灯設備", "動力設備", "受変電設備", "自家発電設備", "避雷設備",
                     "構内交換設備", "電気時計設備", "拡声設備", "表示設備", "インターホン設備",
                     "テレビ共同受信設備", "火災報知設備"},
                    {"構内配電線路", "構内通信線路"});
}

QStringList mechanical() {
    return building({"総合調製"},
                    {"スリーブ・インサート工事", "配管工事", "ダクト工事", "保温・塗装工事", "機器基礎工事",
                     "搬入据付工事", "自動制御設備工事", "ガス設備工事", "昇降機設備工事"},
                    {"屋外・土工事", "さく井設備工事", "し尿浄化槽設備工事"});
}

void add(ProjectDatabase& job, const QStringList& paths) {
    JobTransaction transaction(job);
    QHash<QString, int> ids;
    for (const QString& path : paths) {
        // For "工事/災害写真" the slash is at 2: the parent is "工事", the name starts at 3. For "工事"
        // there is none, so end is -1: the maximum makes the parent path empty, the lookup gives
        // 0, and mid(0) is the whole name. A parent that wasn't added earlier would also give 0.
        const qsizetype end = path.lastIndexOf(u'/');
        ids[path] = JobFolders::Add(job.RequireConnection(),
                                    ids.value(path.left(std::max<qsizetype>(end, 0))), path.mid(end + 1));
    }
    // Reached only when each folder was added; a failure in the loop leaves before the commit.
    transaction.commit();
}

} // namespace

QStringList DefaultFolders::For(const StandardSettings& standard, Options options) {
    // The photo standard goes before the index standards. Those count only when its number has no
    // case here.
    switch (standard.Photo) {
    case 3:
    case 4:
    case 10:
        return highway();
    case 7:
        return architecture();
    case equipmentOfBuildings:
        return options.isMechanical ? mechanical() : electrical();
    case 12:
    case 13:
    case 15:
    case 16: // sewage works
        return works(options.hasMachineMaking, standard.Photo == 16);
    }
    // For example, a photo number without a case and IndexC 20 give the list with accidents but
    // without machine making. IndexD is looked at only when IndexC isn't above 0.
    if (standard.IndexC > 0) return works(false, standard.IndexC == 20);
    // Paths without a slash, so all six get the parent number 0.
    if (standard.IndexD > 0) return {"測量", "調査", "地質", "広報", "設計", "その他"};
    return {};
}

bool DefaultFolders::Offer(JobSession& session, QWidget* owner, LinkMode linkMode) {
    const QString title = "既定フォルダの追加";
    ProjectDatabase& job = session.database();
    const StandardSettings standard = job.GetStandardSettings();
    Options options;
    const bool hasFolders = attemptOr(
        true, [&] { return job.RequireConnection().number("SELECT count(*) FROM tPicInfoFolder") > 0; });
    // Default options suffice here: they change which folders a list has, but never whether it is
    // empty.
    if (hasFolders || job.IsReadOnly() || For(standard).isEmpty()) return false;

    if (standard.Photo == equipmentOfBuildings) {
        // Choosing a set counts as consent, so the yes-or-no question below is left to the other
        // standards. Button 1 keeps isMechanical false, 2 sets it, 0 gives up.
        const int choice = ChoiceDialog::choose(owner, title, "追加する既定のフォルダを選択してください。",
                                                {"電気設備工事(&E)", "機械設備工事(&M)"}, 1);
        if (choice == 0) return false;
        options.isMechanical = choice == 2;
    } else if (!Messages::ask(owner, "適用要領・基準(案)に沿った既定のフォルダを追加しますか?", title)) {
        return false;
    }
    // Elsewhere the kind of works was asked for together with the standard.
    const bool isLinked = linkMode == LinkMode::HestrelKoji || linkMode == LinkMode::HestrelGyomu;
    // The dialog opens only when both conditions before it hold; cancelling it cancels the whole
    // offer.
    if (isLinked && Standards::hasWorkKinds(standard.Photo) &&
        frmSelectJSKojiType(owner).exec() != QDialog::Accepted)
        return false;
    // Set for whatever standard the job has, but For() uses it only for photo standards 12, 13, 15
    // and 16.
    options.hasMachineMaking = basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0) != 0;

    const PointerHourglass hourglass;
    if (!basErrTrap::reported([&] { add(job, For(standard, options)); })) return false;
    emit session.foldersChanged();
    return true;
}
