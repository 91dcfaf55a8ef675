/*
 * Judges the index document of a delivery: beyond what DocumentCheck finds, it compares the index
 * with the folders on its medium and its entries with one another. judge decides which elements
 * are judged and how, judgeText looks at single texts, and judgeGroup at whole groups by their
 * names. Facts that reach beyond one element are kept in m_run. judgeText sets MediaMax there, and
 * judgeMedium and judgeFolders read it, so they see the right count only once its text has been
 * judged.
 */
#include "CheckINDEX.h"

#include "Codes.h"
#include "Paths.h"
#include "SewageItems.h"
#include "Standards.h"
#include "basFileIO.h"
#include "mdlCheckNNCode.h"
#include "mdlCheckXMLString.h"

#include <QFileInfo>

#include <algorithm>

using mdlCheckXMLString::GetCheckMessage;

void CheckINDEX::judgeGroup(const DeliveredElement& group) {
    DocumentCheck::judgeGroup(group);
    const QString& name = group.element->name;
    if (name == u"基礎情報") {
        m_run.HasPhotos = !group.lastText(u"写真フォルダ名").isEmpty();
        judgeMedium(group);
        if (m_run.CheckWizard && m_settings.isOn("Contents")) judgeFolders(group);
    } else if (name == u"測点情報" || name == u"距離標情報") {
        judgePoints(group);
    } else if (name == u"境界座標情報" || name == u"場所情報") { // as the standard's generation has it
        judgeBounds(group, u"西側境界座標経度", u"東側境界座標経度");
        judgeBounds(group, u"南側境界座標緯度", u"北側境界座標緯度");
    } else if (name == u"工事件名等") {
        judgePeriod(group);
    }
}

void CheckINDEX::judgeMedium(const DeliveredElement& group) {
    const DeliveredElement* number = group.last(u"メディア番号");
    if (!number || number->text.isEmpty()) return;
    // The number is kept even when Contents is off; only the warning depends on that setting.
    // Number 3 of 2 media is told, and so is 0.
    m_run.MediaNumber = numberOf(number->text);
    if (m_settings.isOn("Contents") && (m_run.MediaNumber < 1 || m_run.MediaNumber > m_run.MediaMax))
        add(ElementRule::Warning, number->element->name + "が総枚数に収まっていません。",
            number->element->rule.item, *number);
}

// The folders of the medium and those that the index names are the same. That of the photos may be added
// later, and of several media each has but some.
void CheckINDEX::judgeFolders(const DeliveredElement& group) {
    const QString medium = basFileIO::GetParentPath(m_path);
    for (const DocumentElement& element : group.element->children) {
        const QStringList values = element.values();
        // An element with exactly one permitted value names its folder by it; otherwise the text
        // of its source does. When that is empty, the element stands for no folder.
        const QString folder = values.size() == 1 ? values[0] : QString::fromUtf16(element.source.text);
        if (folder.isEmpty()) continue;
        // For A/B the parent is A, and for A it is empty. When A is missing, A/B is passed over,
        // so that one missing folder isn't told again for each folder in it.
        const QString parent = folder.section('/', 0, -2); // with it all that is in it is missing
        if (!parent.isEmpty() && !QFileInfo(Paths::resolve(medium + '/' + parent)).isDir()) continue;
        const bool isThere = QFileInfo(Paths::resolve(medium + '/' + folder)).isDir();
        const DeliveredElement* named = group.last(element.name);
        // A folder that exists makes the name of a Voluntary or Known element needed after all, so
        // its absence is told here. Other shapes get nothing at this point.
        const bool isToldAnyway =
            element.rule.shape != ElementRule::Voluntary && element.rule.shape != ElementRule::Known;
        if (isThere && !isToldAnyway && (!named || named->text.isEmpty()))
            addMissing({element, group, named}, ElementRule::Warning);
        else if (!isThere && named && named->text == folder && m_run.MediaMax == 1 && folder != u"PHOTO" &&
                 element.source.kind != ElementSource::LedgerFolder)
            add(ElementRule::Warning, QString("フォルダ '%1' が見つかりません。").arg(folder),
                element.rule.item, *named);
    }
}

void CheckINDEX::judge(const Found& found) {
    // Unwanted goes first, so such an element gets no other judgement, even if it is the agency's
    // reserve. The 施設情報 of engagements is passed over unless Sisetsu is on or isStandard holds.
    if (found.element.rule.shape == ElementRule::Unwanted)
        judgeUnwanted(found);
    else if (found.element.source.kind == ElementSource::SewageReserve)
        judgeAgencyReserve(found);
    else if (m_kind != DocumentKind::Engagement || found.element.name != u"施設情報" ||
             m_settings.isOn("Sisetsu") || m_settings.isStandard())
        DocumentCheck::judge(found);
}

void CheckINDEX::judgeText(const Found& found, const QString& text) {
    DocumentCheck::judgeText(found, text);
    if (found.element.source.kind == ElementSource::MediaCount && !text.isEmpty()) {
        // Only a count above 0 replaces MediaMax; otherwise the former value stays, and the
        // warning comes only where the element's text is judged at all.
        if (const int count = numberOf(text); count > 0)
            m_run.MediaMax = count;
        else if (isTextJudged(found.element))
            add(ElementRule::Warning, GetCheckMessage(mdlCheckXMLString::WrongValue, found.element.label()),
                found.element.rule.item, found.place());
    }
    if (found.element.source.kind == ElementSource::StandardName)
        judgeStandard(found, QString::fromUtf16((m_kind == DocumentKind::Works ? Standards::works(m_code)
                                                                               : Standards::services(m_code))
                                                    ->name));
    readPeriod(found, text);
    if (found.element.name == u"工事種別") m_run.WorkKind = text;
    // Engagements that aren't registered have 0.
    if (found.element.name == u"TECRIS登録番号" && isTextJudged(found.element) && !text.isEmpty() &&
        text != u"0" && text.size() != 10)
        add(ElementRule::Notice, found.element.name + "は「0」記入以外は10文字で記入してください。",
            found.element.rule.item, found.place());
}

// The agriculture ministry has orderer codes of its own.
void CheckINDEX::excuse(const Found& found, int& findings, const QString& text) const {
    if (found.element.source.kind == ElementSource::OrdererCode)
        mdlCheckNNCode::CheckNNOrderCode(findings, text);
}

bool CheckINDEX::isTextJudged(const DocumentElement& element) const {
    // This number follows a setting of its own, in place of the base's decision.
    return element.name == u"工事実績システム登録番号" ? m_settings.isOn("CorinsRegisterNo")
                                                       : DocumentCheck::isTextJudged(element);
}

// The sewage works agency wants no routes and no points.
void CheckINDEX::judgeUnwanted(const Found& found) {
    if (found.count == 0 || found.element.isGroup()) return;
    const QString guideline = m_kind == DocumentKind::Works ? "工事完成図書" : "実施設計業務等";
    add(ElementRule::Notice,
        QString(
            "%1が記入されています。『日本下水道事業団　%2電子納品要領(案)』での提出の場合は記入不要です。")
            .arg(found.element.name, guideline),
        0, found.place());
}

// Both points of a section, or none: so until 2008.
void CheckINDEX::judgePoints(const DeliveredElement& group) {
    const ElementRule& rule = group.element->rule;
    const bool isNewer =
        includes(m_kind == DocumentKind::Works ? WorksCodes::since2008 : EngagementCodes::since2008, m_code);
    if (isNewer || rule.shape == ElementRule::Unwanted || !m_settings.isOn("Contents")) return;
    QStringList names;
    for (const DocumentElement& element : group.element->children)
        names << element.name;
    // Elements count by being there, even with an empty text: three of four bring the notice. The
    // message below has the number four written into it, so it must change along with the elements
    // of the group.
    const auto known = std::ranges::count_if(group.children, [](const auto& child) { return child.element; });
    if (known == names.size()) return;
    add(ElementRule::Notice,
        QString("%1を記入する場合は「%2」の4項目すべて記入して下さい。")
            .arg(group.element->name, names.join("」,「")),
        rule.item, group);
}

void CheckINDEX::judgeBounds(const DeliveredElement& group, QStringView smaller, QStringView bigger) {
    // A text of nothing but 9s stands for an unknown coordinate, and a pair with one isn't
    // compared.
    const auto isUnknown = [](const QString& text) { return text.count(u'9') == text.size(); };
    const DeliveredElement* low = group.last(smaller);
    const DeliveredElement* high = group.last(bigger);
    if (!low || !high) return;
    const auto isDemanded = [this](const DeliveredElement* place) {
        return m_settings.isOn(place->element->rule.requiredBy);
    };
    const bool isOlder = group.element->name == u"場所情報";
    // For works, the newer group is compared only if the settings demand at least one of the two;
    // the older group, and engagements, are compared regardless.
    if (m_kind == DocumentKind::Works && !isOlder && !isDemanded(low) && !isDemanded(high)) return;
    bool areNumbers = false;
    int values[2] = {low->text.toInt(&areNumbers)};
    // The second text is read only if the first was a number, so areNumbers ends true only for two
    // numbers. 1384500 against 1383000 is told; equal values pass.
    if (areNumbers) values[1] = high->text.toInt(&areNumbers);
    if (!areNumbers || values[0] <= values[1] || isUnknown(low->text) || isUnknown(high->text)) return;
    add(isOlder ? ElementRule::Notice : ElementRule::Plain,
        QString("%1が%2よりも大きく記入されています。").arg(smaller, bigger), low->element->rule.item, *low);
}

// The first element holds three texts, separated by commas.
void CheckINDEX::judgeAgencyReserve(const Found& found) {
    struct Part {
        const char* setting;
        const char* label;
        int item;
        int characters;
        int limit;
    };
    constexpr Part parts[] = {
        {"Reserve_JS1", "委託団体名", 82, mdlCheckXMLString::MixedText, 240},
        {"Reserve_JS2", "プロジェクトコード", 83, mdlCheckXMLString::HalfWidth, 9},
        {"Reserve_JS3", "契約金額", 84, mdlCheckXMLString::HalfWidth, 15},
    };
    static const QString names = "委託団体名、プロジェクトコード、契約金額";

    QList<const DeliveredElement*> texts;
    bool isFilled = false;
    for (const DeliveredElement& child : found.group.children)
        if (child.element == &found.element) {
            texts << &child;
            isFilled |= !child.text.isEmpty();
        }
    if (!isFilled) {
        if (m_settings.isAnyOn("Reserve Reserve_JS1 Reserve_JS2 Reserve_JS3"))
            add(ElementRule::Notice, QString("予備欄(%1)を記入して下さい。").arg(names), 0, found.place());
        return;
    }

    // isFilled makes sure that there is a first one. The reference points into the group, so it
    // outlives the removal from the list, which from here on holds just the further elements.
    const DeliveredElement& first = *texts.takeFirst();
    // An empty first element ends here too, when only a later one is filled.
    if (!first.text.contains(u',')) {
        add(ElementRule::Warning,
            QString("予備の項に入力されている内容(%1)が正しく入力されていません。　"
                    "※各内容が正しくカンマ「,」で区切られていない可能性があります。")
                .arg(names),
            0, first);
        return;
    }
    // Each part is judged as if it were an element of its own, with its own rule. The place is a
    // copy of the first element with the text exchanged, and the qualified call goes past this
    // class's judge.
    const auto judgePart = [&](const Part& part, const QString& text) {
        DocumentElement element;
        element.name = part.label;
        element.rule = {.item = part.item,
                        .shape = ElementRule::Single,
                        .requiredBy = part.setting,
                        .characters = part.characters,
                        .limit = part.limit};
        DeliveredElement place = first;
        place.text = text;
        DocumentCheck::judge({element, found.group, &place, 1});
    };
    const auto [city, code, price, rest] = SewageItems::split(first.text);
    judgePart(parts[0], city);
    judgePart(parts[1], code);
    judgePart(parts[2], price);

    // What follows the third text is free, and so are the further elements.
    const auto isFilledOne = [](const DeliveredElement* text) { return !text->text.isEmpty(); };
    // Text after the third part or in a further element fills the reserve, so the notice comes
    // only when both are empty.
    if (rest.isEmpty() && m_settings.isOn("Reserve") && std::ranges::none_of(texts, isFilledOne))
        add(ElementRule::Notice, "予備を記入して下さい。", found.element.rule.item, first);
    // The rest is judged as the text of the reserve element itself, at the place of the first one
    // and past this class's judgeText.
    DocumentCheck::judgeText({found.element, found.group, &first, 1}, rest);
    for (const DeliveredElement* text : texts)
        DocumentCheck::judgeText({found.element, found.group, text, 1}, text->text);
}
