#include "CheckPHOTO03.h"

#include "Codes.h"
#include "FileComment.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "basFileExist.h"
#include "basRegCtrlEx.h"
#include "mdlCheckXMLString.h"

#include <algorithm>

using EntryGuide::Mark;

namespace {

// The last element of a meaning, in whatever group of the photo it stands; null when there is none.
const DeliveredElement* find(const DeliveredElement& group, ElementRule::Meaning meaning) {
    for (auto child = group.children.rbegin(); child != group.children.rend(); ++child) {
        if (!child->element) continue;
        if (child->element->rule.meaning == meaning) return &*child;
        if (const DeliveredElement* inner = find(*child, meaning)) return inner;
    }
    return nullptr;
}

QString textOf(const DeliveredElement& photo, ElementRule::Meaning meaning) {
    const DeliveredElement* element = find(photo, meaning);
    return element ? element->text : QString();
}

bool isLevel(ElementRule::Meaning meaning) {
    return meaning >= ElementRule::FirstLevel && meaning <= ElementRule::ThirdLevel;
}

// The job tells it. Where it doesn't, or names works of both classes, the user's choice counts. The equipment
// of buildings belongs to them.
EntryGuide::Works worksOf(const QString& kinds) {
    using enum EntryGuide::Works;
    const bool isCivil = kinds.contains(u"土木") || kinds.contains(u"建築");
    const QString others = QString(kinds).remove("建築機械").remove("建築電気");
    const bool isMachinery = others.contains(u"機械"), isElectrical = others.contains(u"電気");
    if (isCivil != (isMachinery || isElectrical))
        return isCivil ? Civil : isMachinery ? Machinery : Electrical;
    const int works = basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0);
    return works == 1 || works == 2 ? EntryGuide::Works(works) : EntryGuide::Works::Civil;
}

} // namespace

CheckPHOTO03::CheckPHOTO03(int code, const QString& fileName, CheckRun& run)
    : DocumentCheck(DocumentKind::Photo, code, fileName, run),
      m_worksSettings(CheckGroup::WorksOfPhotos, code == 1 ? 8 : 9, run.Rules),
      m_works(worksOf(run.WorkKind)),
      m_majorClasses(EntryGuide::majorClasses(code)),
      m_classes(EntryGuide::classes(code, m_works)),
      m_hasMarks(includes(run.CheckWizard ? PhotoCodes::marked : PhotoCodes::land2008, code)) {
    findMembers(*DocumentTable::root(DocumentKind::Photo, code));
}

bool CheckPHOTO03::Check() {
    return DocumentCheck::Check() && PhotoFileCheck(m_run, m_settings, m_path).Check(m_files);
}

void CheckPHOTO03::judgeChild(const DeliveredElement& child) {
    if (isOfWorks(child) && m_run.HasIndex) return; // that it is there is the fault
    if (!child.element || child.element->name != u"写真情報") return DocumentCheck::judgeChild(child);
    judgePhoto(child);
    m_serial = 0;
}

void CheckPHOTO03::judgeGroup(const DeliveredElement& group) {
    DocumentCheck::judgeGroup(group);
    if (isOfWorks(group)) judgePeriod(group);
}

// By its serial number the user finds a photo: one without is only told.
void CheckPHOTO03::judgePhoto(const DeliveredElement& photo) {
    m_serial = takeSerialNumber(photo);
    if (m_serial == 0) return reportUnknown(photo);
    m_drawings = 0;
    m_medium = numberOf(textOf(photo, ElementRule::Medium));
    readClass(photo);
    fill(*m_run.PicInfos->Item(QString::number(m_serial)), photo);
    judgeGroup(photo);
}

int CheckPHOTO03::takeSerialNumber(const DeliveredElement& photo) {
    static const QString name = "シリアル番号";
    const QString group = "写真ファイル情報";
    const DeliveredElement* file = photo.element->child(group) ? photo.last(group) : &photo;
    if (!file) {
        add(ElementRule::Warning, group + "を記入して下さい。", 0, photo);
        return 0;
    }
    const DeliveredElement* element = file->last(name);
    if (!element || element->text.isEmpty()) {
        add(ElementRule::Warning, name + "を記入して下さい。", 0, element ? *element : *file);
        return 0;
    }
    const int number = numberOf(element->text);
    if (number <= 0) {
        add(ElementRule::Warning, mdlCheckXMLString::GetCheckMessage(mdlCheckXMLString::WrongValue, name), 0,
            *element);
        return 0;
    }
    if (m_run.PicInfos->AddNew(QString::number(number))) return number;
    m_serial = number;
    add(ElementRule::Warning, QString("%1 '%2' が重複しています。").arg(name).arg(number), 0, *element);
    return 0;
}

void CheckPHOTO03::reportUnknown(const DeliveredElement& group) {
    for (const DeliveredElement& child : group.children) {
        if (!child.element) {
            DocumentCheck::judgeChild(child);
            continue;
        }
        reportUnknown(child);
        const bool isDrawing = child.element->form == TextForm::DrawingFile;
        if (m_run.CheckWizard && (isDrawing || child.element->form == TextForm::PhotoFile))
            m_files << ListedFile{.name = withoutFolder(*child.element, child.text),
                                  .drawing = isDrawing}; // on no medium: only listed
    }
}

void CheckPHOTO03::readClass(const DeliveredElement& photo) {
    m_isOfWorks = textOf(photo, ElementRule::MajorClass) == u"工事";
    m_isUnclassed = m_isOfWorks && includes(PhotoCodes::land2008, m_code) &&
                    textOf(photo, ElementRule::Submitted) == u"0" && m_settings.isOn("PresentKubunData");
    m_marks = {};
    if (m_isUnclassed)
        std::ranges::fill(m_marks.levels, Mark::Empty);
    else if (m_isOfWorks && m_settings.isOn("FolderData"))
        m_marks = EntryGuide::marks(m_code, m_works, textOf(photo, ElementRule::PhotoClass));
    if (!m_isUnclassed && m_settings.isOn("FolderData2"))
        std::ranges::replace(m_marks.levels, Mark::Empty, Mark::Free);
}

void CheckPHOTO03::findMembers(const DocumentElement& group) {
    for (const DocumentElement& element : group.children) {
        findMembers(element);
        for (const auto& note : PhotoColumns::notes)
            if (QByteArrayView(element.source.table) == note.table) m_members[&element] = note.member;
        for (const auto& field : PhotoColumns::texts)
            if (QByteArrayView(element.source.column) == field.column) m_members[&element] = field.member;
    }
}

// Repeated notes are joined; of anything else the last one counts.
void CheckPHOTO03::fill(PicInfo3& record, const DeliveredElement& group) const {
    for (const DeliveredElement& child : group.children) {
        fill(record, child);
        const auto found = m_members.find(child.element);
        if (found == m_members.end()) continue;
        QString& text = record.*found->second;
        const bool mayBeNext = child.element->occurs == Occurs::AnyNumber || child.element->source.number > 1;
        const bool isNext = mayBeNext && !text.isEmpty();
        text = isNext ? text + "\r\n" + child.text : child.text;
    }
}

void CheckPHOTO03::judge(const Found& found) {
    const DocumentElement& element = found.element;
    const ElementRule::Meaning meaning = element.rule.meaning;
    if ((meaning == ElementRule::Representative || meaning == ElementRule::Submitted) && !m_hasMarks) return;
    if (element.name == u"工事情報") return judgeWorks(found);

    if (element.name == u"写真情報" && found.count == 0 && !m_run.CheckWizard && isRequired(found))
        return add(ElementRule::Warning, "提出写真が1枚もありません", 0, found.group);

    if (element.name == u"撮影情報" && found.count == 0) {
        QStringList missing;
        for (const DocumentElement& child : element.children)
            if (m_settings.isAnyOn(child.rule.requiredBy)) missing << child.name;
        if (!missing.isEmpty())
            add(element.rule.missing, missing.join("、") + "を記入して下さい。", 0, found.group);
        return;
    }
    if (isLevel(meaning) && found.count > 0 && markOf(element) == Mark::Empty)
        return add(ElementRule::Notice,
                   m_isUnclassed
                       ? QString("提出頻度写真ではない写真で%1が記入されています。").arg(element.name)
                       : element.name +
                             "を空欄にして下さい。写真を上位フォルダに移動することで空欄にできます。",
                   element.rule.item, found.place());
    DocumentCheck::judge(found);
}

// Either an index file tells of the works, or this one.
void CheckPHOTO03::judgeWorks(const Found& found) {
    const DeliveredElement place{.element = &found.element,
                                 .name = {},
                                 .text = {},
                                 .comment = {},
                                 .attribute = {},
                                 .line = found.place().line,
                                 .column = found.place().column,
                                 .children = {}};
    if (!m_run.HasIndex) {
        if (found.count > 0 || !isRequired(found)) return DocumentCheck::judge(found);
        add(found.element.rule.missing, found.element.name + "を記入して下さい。", 0, place);
    } else if (found.count > 0 && m_settings.isOn("Contents")) {
        add(ElementRule::Warning, found.element.name + "が記入されています。", 0, place);
    }
}

EntryGuide::Mark CheckPHOTO03::markOf(const DocumentElement& element) const {
    return m_marks.levels[element.rule.meaning - ElementRule::FirstLevel];
}

bool CheckPHOTO03::isRequired(const Found& found) const {
    const ElementRule::Meaning meaning = found.element.rule.meaning;
    if (meaning == ElementRule::PhotoClass) return m_isOfWorks && !m_isUnclassed && m_settings.isOn("Kubun");
    if (isLevel(meaning)) return markOf(found.element) == Mark::Required;
    if (meaning == ElementRule::DrawingType) // with the drawing whose name its own begins with
        return !found.group.lastText(found.element.name.section(u'-', 0, 0)).isEmpty();
    return DocumentCheck::isRequired(found);
}

// Some makers write it before the names of all files.
QString CheckPHOTO03::withoutFolder(const DocumentElement& element, const QString& name) const {
    const bool isDrawing = element.form == TextForm::DrawingFile;
    if (!m_run.CheckWizard || !(isDrawing || element.form == TextForm::PhotoFile)) return name;
    const QString folder = isDrawing ? "DRA/" : "PIC/";
    return Paths::toNative(name).startsWith(folder, Qt::CaseInsensitive) ? name.sliced(folder.size()) : name;
}

void CheckPHOTO03::judgeText(const Found& found, const QString& written) {
    const QString text = withoutFolder(found.element, written);
    if (text != written && m_settings.isOn("Contents") && !std::exchange(m_isFolderTold, true))
        add(ElementRule::Notice,
            QString("'%1' は%2の命名規則に従っていません。").arg(written, found.element.name),
            found.element.rule.item, found.place()); // one stands for all
    DocumentCheck::judgeText(found, text);
    if (found.element.source.kind == ElementSource::StandardName && !m_run.PhotoStandards.contains(text))
        judgeStandard(found, m_run.PhotoStandards.value(0));
    const bool contents = m_settings.isOn("Contents");
    const QString& name = found.element.name;
    readPeriod(found, text);
    switch (found.element.rule.meaning) {
    case ElementRule::SerialNumber:
        if (contents && m_code != 1 && text.startsWith(u'0'))
            add(ElementRule::Notice, name + "の先頭に '0' を付けてはいけません。", 0, found.place());
        break;
    case ElementRule::Medium:
        if (const int medium = numberOf(text); contents && (medium < 1 || medium > m_run.MediaMax))
            add(ElementRule::Notice, name + "が総枚数に収まっていません。", 0, found.place());
        break;
    case ElementRule::MajorClass:
    case ElementRule::PhotoClass:
        judgeClass(found, text);
        break;
    case ElementRule::ShootDate:
        if (const auto date = dateNumber(text, found.element.form);
            date && m_settings.isOn("DateData") && (*date < m_run.DateMin || *date > m_run.DateMax))
            add(ElementRule::Notice, name + "が工期内に収まっていません。", 0, found.place());
        break;
    default:
        if (found.element.form == TextForm::PhotoFile || found.element.form == TextForm::DrawingFile)
            judgeFile(found, text);
    }
}

void CheckPHOTO03::judgeClass(const Found& found, const QString& text) {
    const QString& name = found.element.name;
    const int item = found.element.rule.item;
    if (found.element.rule.meaning == ElementRule::MajorClass) {
        if (!m_settings.isOn("BunruiData") || m_majorClasses.contains(text)) return;
        const QString end =
            m_majorClasses.size() == 1 ? "」と記入して下さい。" : "」のいずれかを記入して下さい。";
        add(ElementRule::Notice, name + "には「" + m_majorClasses.join("・") + end, item, found.place());
        return;
    }
    if (m_isUnclassed) {
        if (found.count > 0)
            add(ElementRule::Notice, "提出頻度写真ではない写真で写真区分が記入されています。", item,
                found.place());
        return;
    }
    if (!m_isOfWorks || !m_settings.isOn("KubunData") || m_classes.contains(text)) return;
    add(ElementRule::Notice,
        QString("写真-大分類が「工事」の場合、%1には「%2」のいずれかを記入して下さい。")
            .arg(name, m_classes.join("・")),
        item, found.place());
}

void CheckPHOTO03::judgeRepeated(const Found& found, const QString& text) {
    int& photo = m_photoOf[text.toUpper()];
    if (photo != 0)
        add(ElementRule::Warning,
            QString("写真ファイル '%1' は、シリアル番号 '%2' の写真にも使用されています。")
                .arg(text, QString::number(photo)),
            found.element.rule.item, found.place());
    else
        photo = m_serial;
}

void CheckPHOTO03::judgeFile(const Found& found, const QString& text) {
    if (text.isEmpty()) return;
    if (found.element.form == TextForm::PhotoFile) judgeRepeated(found, text);
    ListedFile file{text, {}, m_medium, m_serial, 0, found.last->line, found.last->column};
    // A path is no name, which was told with its form, and is never followed.
    const bool isPath = text.contains(u'/') || text.contains(u'\\');
    if (m_run.CheckWizard && isPath && m_settings.isOn("Contents")) return;
    if (!m_run.CheckWizard) {
        file.path = FileComment::path(found.last->comment);
        if (!basFileExist::FileExists(file.path))
            return add(ElementRule::Warning, QString("ファイル '%1' が見つかりません。").arg(text), 0,
                       *found.last);
    }
    if (found.element.form == TextForm::DrawingFile) file.drawing = ++m_drawings;
    m_files << file;
}
