/*
 * Turns a group number and an item number into the text that a label shows. One table, built on
 * first use, ties each item to its two names and to the place of its value: a field of LabelData,
 * a slot of the reserve, or something worked out on demand. Names and texts are both looked up by
 * filtering that table by group, so the position of a name in its list is the number by which
 * GetDataText finds the item.
 */
#include "basGetData.h"

#include "Dates.h"
#include "OrdererMaster.h"

#include <variant>

namespace {

enum class Special { AddressCode, Address, PageNumber, FiscalYear };

// A date has a pattern.
struct Item {
    int source;
    QString worksName, engagementName;
    // GetDataText asks for int, then Special, then LinkedText, and takes the rest for a plain
    // QString. A further alternative needs a branch of its own there, or std::get throws.
    std::variant<LinkedText LabelData::*, QString LabelData::*, int, Special> value; // int: of the reserve
    // Null leaves the text as it is stored; otherwise it passes through dateText.
    const char* pattern = nullptr;
};

constexpr const char* era = "ggge年m月d日";
constexpr const char* western = "yyyy年m月d日";
constexpr const char* slashes = "yyyy/m/d";

// In the order of their numbers.
QList<Item> makeItems() {
    using enum basGetData::Source;
    using D = LabelData;
    const auto same = [](int source, const char* name, auto value, const char* pattern = nullptr) {
        return Item{source, QString::fromUtf8(name), QString::fromUtf8(name), value, pattern};
    };
    // An item's number is its place within its own group, counted from 0: 施工箇所:住所 is number 6 of
    // Job. A new item in the middle moves the numbers of those after it, and a number kept
    // elsewhere then means another text.
    QList<Item> items{
        same(Job, "発注年度(西暦表示)", &D::KojiNendo),
        {Job, "工事番号", "TECRIS番号", &D::KojiNo},
        same(Job, "路線水系名等", &D::KojiRosen),
        {Job, "工事名称", "業務名称", &D::KojiName},
        {Job, "工事箇所", "設計書コード", &D::KojiPlace},
        same(Job, "施工箇所:住所コード", Special::AddressCode),
        same(Job, "施工箇所:住所", Special::Address),
        {Job, "工期開始日:年月日(平成15年1月1日)", "履行期間-着手:年月日(平成20年1月1日)", &D::KojiBegin,
         era},
        {Job, "工期開始日:年月日(2003年1月1日)", "履行期間-着手:年月日(2008年1月1日)", &D::KojiBegin,
         western},
        {Job, "工期開始日:年月日(2003/1/1)", "履行期間-着手:年月日(2008/1/1)", &D::KojiBegin, slashes},
        {Job, "工期終了日:年月日(平成15年1月1日)", "履行期間-完了:年月日(平成20年1月1日)", &D::KojiEnd, era},
        {Job, "工期終了日:年月日(2003年1月1日)", "履行期間-完了:年月日(2008年1月1日)", &D::KojiEnd, western},
        {Job, "工期終了日:年月日(2003/9/1)", "履行期間-完了:年月日(2008/1/1)", &D::KojiEnd, slashes},
        same(Job, "発注年度(年号表示)", Special::FiscalYear),

        same(Parties, "発注者コード", &D::OrderCode),
        same(Parties, "発注者大分類", &D::OrderL),
        same(Parties, "発注者中分類", &D::OrderM),
        same(Parties, "発注者小分類", &D::OrderS),
        same(Parties, "発注者名", &D::OrderLbl),
        same(Parties, "担当者名", &D::OrderChargeName),
        same(Parties, "E-Mail", &D::OrderChargeEmail),
        same(Parties, "発注者備考", &D::OrderNote),
        {Parties, "請負者コード", "受注者コード", &D::CompCode},
        {Parties, "請負者名", "受注者名", &D::CompName},
        {Parties, "請負者備考", "受注者備考", &D::CompNote},

        same(DiskLabel, "作成年月日:年月(平成15年1月)", &D::CreateDate, "ggge年m月"),
        same(DiskLabel, "作成年月日:年月(2003年1月)", &D::CreateDate, "yyyy年m月"),
        same(DiskLabel, "作成年月日:年月(2003/1)", &D::CreateDate, "yyyy/m"),
        same(DiskLabel, "ページ", Special::PageNumber),
        same(DiskLabel, "総ページ数", &D::Page),
        same(DiskLabel, "ウイルス対策ソフト", &D::VirusSoft),
        same(DiskLabel, "ウイルス定義", &D::VirusDef),
        same(DiskLabel, "チェック年月日:年月日(平成15年1月1日)", &D::CheckDate, era),
        same(DiskLabel, "チェック年月日:年月日(2003年1月1日)", &D::CheckDate, western),
        same(DiskLabel, "チェック年月日:年月日(2003/1/1)", &D::CheckDate, slashes),
        same(DiskLabel, "フォーマット形式", &D::Format),
    };
    // The names count from 1 and the slots from 0, so 予備1 reads KojiReserve[0].
    for (int i = 0; i < int(LabelData().KojiReserve.size()); ++i) {
        const QString name = QStringLiteral("予備%1").arg(i + 1);
        items.append({Reserve, name, name, i});
    }
    return items;
}

QList<const Item*> itemsOf(int source) {
    // The table is static and const, so the pointers handed out stay valid.
    static const QList<Item> items = makeItems();
    QList<const Item*> result;
    for (const Item& item : items)
        if (item.source == source) result << &item;
    return result;
}

QString dateText(const QString& stored, const char* pattern) {
    const QDate date = Dates::ofStored(stored);
    return date.isValid() ? Dates::format(date, QString::fromUtf8(pattern)) : QString();
}

QString specialText(const LabelData& data, Special special, int startRow, int page) {
    switch (special) {
    case Special::AddressCode:
        // Rows count from 1 and the list from 0. A row outside the list gives a default entry
        // instead of a failure.
        return data.KojiAddress.List.value(startRow - 1).Code;
    case Special::Address:
        return data.KojiAddress.List.value(startRow - 1).Name;
    case Special::PageNumber:
        return QString::number(page);
    case Special::FiscalYear: {
        // A year alone is no date, so January 1 is added: 2003 becomes 2003/1/1. When the result
        // can't be read as a date, the label shows nothing.
        const QDate newYear = Dates::parse(data.KojiNendo.Value + QStringLiteral("/1/1"));
        return newYear.isValid() ? Dates::format(newYear, QStringLiteral("ggge年度")) : QString();
    }
    }
    return {};
}

} // namespace

QStringList basGetData::GetSourceNames(int showType) {
    if (showType == Engagement)
        return {QStringLiteral("業務情報"), QStringLiteral("発注者・請負者情報"),
                QStringLiteral("ウイルスチェック情報"), QStringLiteral("その他")};
    return {QStringLiteral("工事件名等"), QStringLiteral("発注者/請負者"), QStringLiteral("ディスクラベル"),
            QStringLiteral("予備")};
}

QStringList basGetData::GetItemNames(int showType, int shNo) {
    QStringList names;
    for (const Item* item : itemsOf(shNo))
        names << (showType == Engagement ? item->engagementName : item->worksName);
    return names;
}

QString basGetData::GetDataText(const LabelData& data, int shNo, int dtNo, int startRow, int page) {
    // A number out of range, also a negative one, gives null here, and so does an unknown group.
    const Item* item = itemsOf(shNo).value(dtNo);
    if (!item) return {};
    if (const auto* reserve = std::get_if<int>(&item->value)) return data.KojiReserve[size_t(*reserve)];
    if (const auto* special = std::get_if<Special>(&item->value))
        return specialText(data, *special, startRow, page);
    const auto* linked = std::get_if<LinkedText LabelData::*>(&item->value);
    const QString text = linked ? (data.**linked).Value : data.*std::get<QString LabelData::*>(item->value);
    if (item->pattern) return dateText(text, item->pattern);
    // The mark for no class is hidden in the whole group of the parties, whichever field holds it;
    // other groups show such a text unchanged.
    return shNo == Parties && text == OrdererMaster::NoClass ? QString() : text;
}
