#include "CheckPHOTO03.h"

#include "FileComment.h"
#include "PhotoColumns.h"
#include "basFileExist.h"
#include "basRegCtrlEx.h"
#include "mdlCheckXMLString.h"

#include <algorithm>

using EntryGuide::Mark;

namespace {

// The items with rules of their own.
enum Item {
    SerialNumber = 4,
    Medium = 7,
    MajorClass = 8,
    PhotoClass = 9,
    FirstLevel = 10, // 工種, 種別, 細別
    LastLevel = 12,
    ShootDate = 20,
    Representative = 21,
    Submitted = 25,
};

EntryGuide::Works chosenWorks() {
    const int works = basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0);
    return works == 1 || works == 2 ? EntryGuide::Works(works) : EntryGuide::Works::Civil;
}

} // namespace

CheckPHOTO03::CheckPHOTO03(int code, const QString& fileName, CheckRun& run)
    : DocumentCheck(DocumentKind::Photo, code, fileName, run),
      m_works(chosenWorks()),
      m_hasMarks(code == 14 || (code == 16 && run.CheckWizard)) {
    findMembers(*DocumentTable::root(DocumentKind::Photo, code));
}

bool CheckPHOTO03::Check() {
    return DocumentCheck::Check() && PhotoFileCheck(m_run, m_settings, m_path).Check(m_files);
}

void CheckPHOTO03::judgeChild(const CheckedElement& child) {
    if (!child.element || child.element->name != u"写真情報") return DocumentCheck::judgeChild(child);
    judgePhoto(child);
    m_serial = 0;
}

// By its serial number the user finds a photo: one without is only told.
void CheckPHOTO03::judgePhoto(const CheckedElement& photo) {
    m_serial = takeSerialNumber(photo);
    if (m_serial == 0) return reportUnknown(photo);
    m_drawings = 0;
    m_medium = numberOf(photo.last(u"写真ファイル情報")->lastText(u"メディア番号"));
    readClass(photo);
    fill(*m_run.PicInfos->Item(QString::number(m_serial)), photo);
    judgeGroup(photo);
}

int CheckPHOTO03::takeSerialNumber(const CheckedElement& photo) {
    static const QString name = "シリアル番号";
    const CheckedElement* file = photo.last(u"写真ファイル情報");
    if (!file) {
        add(ElementRule::Warning, "写真ファイル情報を記入して下さい。", 0, photo);
        return 0;
    }
    const CheckedElement* element = file->last(name);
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

void CheckPHOTO03::reportUnknown(const CheckedElement& group) {
    for (const CheckedElement& child : group.children) {
        if (!child.element) {
            DocumentCheck::judgeChild(child);
            continue;
        }
        reportUnknown(child);
        const bool isDrawing = child.element->form == TextForm::DrawingFile;
        if (m_run.CheckWizard && (isDrawing || child.element->form == TextForm::PhotoFile))
            m_files << ListedFile{.name = child.text, .drawing = isDrawing}; // on no medium: only listed
    }
}

void CheckPHOTO03::readClass(const CheckedElement& photo) {
    const CheckedElement* shootClass = photo.last(u"撮影工種区分");
    const auto textOf = [&](QStringView name) { return shootClass ? shootClass->lastText(name) : QString(); };
    m_isOfWorks = textOf(u"写真-大分類") == u"工事";
    m_isUnclassed = m_isOfWorks && m_code == 14 && photo.lastText(u"提出頻度写真") == u"0" &&
                    m_settings.isOn("PresentKubunData");
    m_marks = {};
    if (m_isUnclassed)
        std::ranges::fill(m_marks.levels, Mark::Empty);
    else if (m_isOfWorks && m_settings.isOn("FolderData"))
        m_marks = EntryGuide::marks(m_code, m_works, textOf(u"写真区分"));
    if (!m_isUnclassed && m_settings.isOn("FolderData2"))
        std::ranges::replace(m_marks.levels, Mark::Empty, Mark::Free);
}

void CheckPHOTO03::findMembers(const DocumentElement& group) {
    for (const DocumentElement& element : group.children) {
        findMembers(element);
        if (QByteArrayView(element.source.table) == PhotoColumns::folderNote.table)
            m_members[&element] = PhotoColumns::folderNote.member;
        for (const auto& field : PhotoColumns::texts)
            if (QByteArrayView(element.source.column) == field.column) m_members[&element] = field.member;
    }
}

// Repeated notes are joined; of anything else the last one counts.
void CheckPHOTO03::fill(PicInfo3& record, const CheckedElement& group) const {
    for (const CheckedElement& child : group.children) {
        fill(record, child);
        const auto found = m_members.find(child.element);
        if (found == m_members.end()) continue;
        QString& text = record.*found->second;
        const bool isNext = child.element->occurs == Occurs::AnyNumber && !text.isEmpty();
        text = isNext ? text + "\r\n" + child.text : child.text;
    }
}

void CheckPHOTO03::judge(const Found& found) {
    const DocumentElement& element = found.element;
    const int item = element.rule.item;
    if ((item == Representative || item == Submitted) && !m_hasMarks) return;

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
    if (item >= FirstLevel && item <= LastLevel && found.count > 0 && markOf(element) == Mark::Empty)
        return add(ElementRule::Notice,
                   m_isUnclassed
                       ? QString("提出頻度写真ではない写真で%1が記入されています。").arg(element.name)
                       : element.name +
                             "を空欄にして下さい。写真を上位フォルダに移動することで空欄にできます。",
                   item, found.place());
    DocumentCheck::judge(found);
}

EntryGuide::Mark CheckPHOTO03::markOf(const DocumentElement& element) const {
    return m_marks.levels[element.rule.item - FirstLevel];
}

bool CheckPHOTO03::isRequired(const Found& found) const {
    const int item = found.element.rule.item;
    if (item == PhotoClass) return m_isOfWorks && !m_isUnclassed && m_settings.isOn("Kubun");
    if (item >= FirstLevel && item <= LastLevel) return markOf(found.element) == Mark::Required;
    return DocumentCheck::isRequired(found);
}

void CheckPHOTO03::judgeText(const Found& found, const QString& text) {
    DocumentCheck::judgeText(found, text);
    if (found.element.source.kind == ElementSource::StandardName) judgeStandard(found, m_run.PhotoStandard);
    const bool contents = m_settings.isOn("Contents");
    const QString& name = found.element.name;
    switch (found.element.rule.item) {
    case SerialNumber:
        if (contents && text.startsWith(u'0'))
            add(ElementRule::Notice, name + "の先頭に '0' を付けてはいけません。", 0, found.place());
        break;
    case Medium:
        if (const int medium = numberOf(text); contents && (medium < 1 || medium > m_run.MediaMax))
            add(ElementRule::Notice, name + "が総枚数に収まっていません。", 0, found.place());
        break;
    case MajorClass:
    case PhotoClass:
        judgeClass(found, text);
        break;
    case ShootDate:
        if (const auto date = dateNumber(text);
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
    if (item == MajorClass) {
        const QStringList classes = EntryGuide::majorClasses(m_code);
        if (!m_settings.isOn("BunruiData") || classes.contains(text)) return;
        const QString end = classes.size() == 1 ? "」と記入して下さい。" : "」のいずれかを記入して下さい。";
        add(ElementRule::Notice, name + "には「" + classes.join("・") + end, item, found.place());
        return;
    }
    if (m_isUnclassed) {
        if (found.count > 0)
            add(ElementRule::Notice, "提出頻度写真ではない写真で写真区分が記入されています。", item,
                found.place());
        return;
    }
    const QStringList classes = EntryGuide::classes(m_code, m_works);
    if (!m_isOfWorks || !m_settings.isOn("KubunData") || classes.contains(text)) return;
    add(ElementRule::Notice,
        QString("写真-大分類が「工事」の場合、%1には「%2」のいずれかを記入して下さい。")
            .arg(name, classes.join("・")),
        item, found.place());
}

void CheckPHOTO03::judgeRepeated(const Found& found, const QString& text) {
    int& photo = m_photoOf[text.toUpper()];
    if (photo != 0)
        add(ElementRule::Warning,
            QString("写真ファイル '%1' は、シリアル番号 '%2' の写真にも使用されています。")
                .arg(text)
                .arg(photo),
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
