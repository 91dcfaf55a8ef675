/*
 * Turns the settings of a job's standard into the tree of folders that a new structure starts
 * with. For tests the photo standard first and the two indexes after it, and the first match
 * decides which helper builds the tree. The helpers put plain lists of names below one or more top
 * folders, inside an outer outline without a name. The result is only data: no job is read or
 * changed here.
 */
#include "DefaultFolders.h"

#include "Codes.h"

namespace {

FolderOutline under(const QString& top, const QStringList& names) {
    return {top, FolderOutline::named(names)};
}

// Photo standards that bring their own sections, whatever the rest of the job follows.
FolderOutline highway() {
    return {{},
            {under("工事", {"着手前写真", "施工状況写真", "検査写真", "安全管理写真", "完成写真", "災害写真",
                            "その他写真"})}};
}

// The order of the names is the order of the folders, so the optional ones are put in while the
// list grows. With both flags set, 機器製作写真 comes third, 事故写真 follows 災害写真, and その他 stays last.
FolderOutline works(bool hasMachineMaking, bool hasAccidents) {
    QStringList names{"着手前及び完成写真", "施工状況写真"};
    if (hasMachineMaking) names << "機器製作写真";
    names << "安全管理写真"
          << "使用材料写真"
          << "品質管理写真"
          << "出来形管理写真"
          << "災害写真";
    if (hasAccidents) names << "事故写真";
    return {{}, {under("工事", names << "その他")}};
}

// Public buildings: what all have in common, each building by its name, and the grounds.
FolderOutline building(const QStringList& common, const QStringList& inside, const QStringList& outside) {
    // 一般事項 goes in front of the common names, so 共通 has a folder below it even when the caller
    // passes an empty list, as architecture does.
    return {{},
            {under("共通", QStringList{"一般事項"} + common), under(DefaultFolders::anyBuilding, inside),
             under("屋外", outside)}};
}

FolderOutline architecture() {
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

FolderOutline electrical() {
    return building({},
                    {"配管工事", "配線工事", "電灯設備", "動力設備", "受変電設備", "自家発電設備", "避雷設備",
                     "構内交換設備", "電気時計設備", "拡声設備", "表示設備", "インターホン設備",
                     "テレビ共同受信設備", "火災報知設備"},
                    {"構内配電線路", "構内通信線路"});
}

FolderOutline mechanical() {
    return building({"総合調製"},
                    {"スリーブ・インサート工事", "配管工事", "ダクト工事", "保温・塗装工事", "機器基礎工事",
                     "搬入据付工事", "自動制御設備工事", "ガス設備工事", "昇降機設備工事"},
                    {"屋外・土工事", "さく井設備工事", "し尿浄化槽設備工事"});
}

} // namespace

FolderOutline DefaultFolders::For(const StandardSettings& standard, Options options) {
    if (includes(PhotoCodes::motorways, standard.Photo)) return highway();
    // The equipment standard depends on a choice of the user, so it is asked by its own number
    // before the set of buildings, where a match would give the folders of architecture.
    if (standard.Photo == EquipmentOfBuildings) return options.isMechanical ? mechanical() : electrical();
    if (includes(PhotoCodes::buildings, standard.Photo)) return architecture();
    if (includes(PhotoCodes::agency, standard.Photo))
        return works(options.hasMachineMaking, includes(PhotoCodes::marked, standard.Photo));
    // A set difference: codes of since2008 that aren't also in agency get 事故写真, the others go
    // without it.
    constexpr Codes withAccidents = WorksCodes::since2008 & ~WorksCodes::agency;
    if (standard.IndexC > 0) return works(false, includes(withAccidents, standard.IndexC));
    // These six names stand at the top level themselves, not below a folder 工事 as in the trees
    // above.
    if (standard.IndexD > 0)
        return {{}, FolderOutline::named({"測量", "調査", "地質", "広報", "設計", "その他"})};
    // An outline without folders: adding it to a job creates nothing.
    return {};
}
