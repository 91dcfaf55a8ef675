/*
 * Judges one delivery file against the rows of its document table and reports to the shared
 * CheckRun. Check() judges the head first, then each child of the root as it is read, and at the
 * end the root as a whole, since missing, repeated and misplaced elements show only when a group
 * is complete. For each row judge() chooses by its shape between a missing, a repeated and a
 * present element; judgeText() then looks at characters, fixed values and form. Derived checks
 * step in through the virtual methods, and settings decide which rules hold.
 */
#include "DocumentCheck.h"

#include "Codes.h"
#include "Dates.h"
#include "DocumentType.h"
#include "Failure.h"
#include "MediumNames.h"
#include "Paths.h"
#include "Text.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "mdlCheckXMLString.h"
#include "mdlXMLDateFormat.h"
#include "mdlXMLFileName.h"

#include <QFileInfo>

using mdlCheckXMLString::GetCheckMessage;

namespace {

// Tabs and line breaks are no fault, and an empty text is told by the rule that requires one.
constexpr int unreported = mdlCheckXMLString::Empty | mdlCheckXMLString::Tab | mdlCheckXMLString::LineBreak;
// These bits are reported as notices, all others that remain as warnings.
constexpr int noticed = mdlCheckXMLString::WrongDateOrder | mdlCheckXMLString::XmlReserved;

bool isPossibleYear(int year) {
    return year >= 1900 && year < 2100;
}

// Of a text that is no number its characters are told.
bool isPossible(TextForm form, const QString& text) {
    // A row of digits too long for int counts as no number here and passes.
    bool isNumber = false;
    const int number = std::abs(text.toInt(&isNumber));
    if (!isNumber) return true;
    if (form == TextForm::Year) return isPossibleYear(number);
    // Degrees, minutes and seconds stand in one number: 1384530 is 138, 45 and 30. Seven
    // characters are needed, so a latitude of 35 degrees has a leading zero, as in 0351530. A text
    // of nines alone passes too, though 9999999 would be 999 degrees.
    const int degrees = number / 10'000, minutes = number / 100 % 100, seconds = number % 100;
    const int most = form == TextForm::Longitude ? 180 : 90;
    return text.size() >= 7 &&
           (text.count(u'9') == text.size() || (degrees <= most && minutes < 60 && seconds < 60));
}

bool isDamaged(const QString& text) {
    // U+FFFD stands in for bytes that couldn't be decoded, so what the file really said is lost.
    return text.contains(QChar::ReplacementCharacter);
}

// Characters that look like any other: the user is told which ones they are.
QString namesOf(const QString& text, int finding) {
    constexpr int rare = mdlCheckXMLString::VendorCharacter1 | mdlCheckXMLString::VendorCharacter2 |
                         mdlCheckXMLString::VendorCharacter3 | mdlCheckXMLString::UserDefinedCharacter;
    const QStringList names =
        finding & rare ? mdlCheckXMLString::CharactersWith(text, finding) : QStringList();
    return names.isEmpty() ? QString() : QString("（%1）").arg(names.join("、"));
}

} // namespace

// The table must have a root for this kind and code, for the pointer is dereferenced unchecked.
// The run is held by reference and has to outlive the check.
DocumentCheck::DocumentCheck(DocumentKind kind, int code, const QString& fileName, CheckRun& run)
    : m_run(run),
      m_kind(kind),
      m_code(code),
      m_path(fileName),
      m_settings(kind, code, run.Rules),
      m_root(*DocumentTable::root(kind, code)),
      m_fileName(basFileIO::GetFileName(fileName)) {}

CheckList DocumentCheck::list() const {
    if (m_kind == DocumentKind::Photo) return CheckList::Photos;
    return m_kind == DocumentKind::Works || m_kind == DocumentKind::Engagement ? CheckList::Index
                                                                               : CheckList::Supplement;
}

bool DocumentCheck::Check() {
    const auto fail = [this](const QString& message, const CheckPlace& place) {
        m_run.addFileError(Failure::FileNotFound, message, list(), place);
        return false;
    };
    // Told here with the bare file name as its place, since there is no line to point to yet.
    if (!basFileExist::FileExists(m_path)) return fail("ファイルが見つかりません。", {m_fileName});

    static const QString reading = "管理ファイルをチェックしています・・・";
    DeliveredDocument document(Paths::resolve(m_path), [this](double share) {
        return m_run.goOn(share, m_kind == DocumentKind::Photo ? "写真" + reading : reading, m_fileName);
    });
    // Giving up is asked about before the error, so that a reading the user stopped isn't reported
    // as a broken file.
    if (m_run.AbortFlag()) return false;
    const auto failure = [&] {
        return fail(document.error(), {m_fileName, document.line(), document.column()});
    };
    if (!document.error().isEmpty()) return failure();
    // With another root no row of the table would fit, so this one finding replaces a flood of
    // unknown and missing elements.
    if (document.rootName != m_root.name) {
        add(ElementRule::Error,
            QString("ルート要素が '%1' ではなく '%2' です。").arg(m_root.name, document.rootName), 0,
            document.root);
        return false;
    }
    // Has to come before the children: it fills m_undeclared, which judge() consults for them.
    judgeHead(document);

    document.root.element = &m_root;
    std::vector<DeliveredElement> children;
    // next() also returns false on an error or when the user gives up, so the end of the loop
    // alone doesn't mean that the file was read through.
    for (DeliveredElement child; document.next(m_root, child); child = {}) {
        judgeAttribute(child);
        judgeChild(child);
        child.children = {}; // of a group the closing rules only count how often it is there
        children.push_back(std::move(child));
    }
    if (m_run.AbortFlag()) return false;
    if (!document.error().isEmpty()) return failure();
    // The children move to their final place before they are judged, because Found points into
    // this vector.
    document.root.children = std::move(children);
    judgeElements(document.root);
    return true;
}

// The version stands in the root and in the name of the document type, whose file lies beside the document.
void DocumentCheck::judgeHead(const DeliveredDocument& document) {
    // This setting covers the whole head, including the names of the files on the medium.
    if (!m_settings.isOn("Contents")) return;
    if (!document.isShiftJis())
        m_run.add(ElementRule::Error, "文字コードが Shift_JIS ではありません。", list(), 0,
                  {m_fileName, 1, 1});
    judgeAttribute(document.root);
    const bool hasType = document.dtdLine > 0;
    if (!hasType)
        m_run.add(ElementRule::Error, "文書型宣言(DOCTYPE)がありません。", list(), 0,
                  {m_fileName, document.root.line, 1});
    const auto fits = [&](const DocumentFile& file) {
        // The version has to match exactly, the DTD's name in any case. Without a document type
        // the version decides alone, as its absence has been told above.
        return document.version == file.version &&
               (!hasType || document.dtd.compare(file.dtd, Qt::CaseInsensitive) == 0);
    };
    // Either of the two files that the table offers for this code will do, but version and DTD
    // must come from the same one.
    if (fits(DocumentTable::file(m_kind, m_code)) || fits(DocumentTable::file(m_kind, m_code, true))) {
        if (m_run.CheckWizard) judgeFiles(document);
        return;
    }
    // Points to the culprit: the root if its version differs from the table's first file, else the
    // document type, whose DTD name must then be the wrong part.
    const bool isOfRoot = document.version != DocumentTable::file(m_kind, m_code).version;
    const int line = isOfRoot || document.dtdLine == 0 ? document.root.line : document.dtdLine;
    m_run.add(ElementRule::Error, "DTD バージョンが不明です。", list(), 0, {m_fileName, line, 1});
}

// The document's own name, and the files that it names.
void DocumentCheck::judgeFiles(const DeliveredDocument& document) {
    const QFileInfo file(Paths::resolve(m_path));
    const QString folder = file.path();
    const MediumNames names(folder);
    const auto add = [this](const QString& message, int line) {
        if (!message.isEmpty())
            m_run.add(ElementRule::Warning, message, list(), 0, {m_fileName, line, line ? 1 : 0});
    };
    const QString rightName = DocumentTable::file(m_kind, m_code).name;
    add(names.fault(file.fileName(), rightName), 0);
    // A difference in case alone isn't told here.
    if (file.fileName().compare(rightName, Qt::CaseInsensitive) != 0)
        add(QString("ファイル名 '%1' が正しくありません。正しい名前は '%2' です。")
                .arg(file.fileName(), rightName),
            0);
    if (m_kind == DocumentKind::Photo) add(names.fault(QFileInfo(folder).fileName(), "PHOTO"), 0);

    // Returns the path, or an empty text once the missing file has been told. A link that leads
    // out of the folder counts as missing, since the target isn't part of what is delivered there.
    const auto find = [&](const QString& name, int line) {
        const auto path = Paths::childFile(folder, name);
        const QFileInfo found(path.value_or(QString()));
        if (!path || !found.isFile() || !Paths::linkOutOf(folder, *path).isEmpty()) {
            add(QString("ファイル '%1' が見つかりません。").arg(name), line);
            return QString();
        }
        add(names.fault(found.fileName(), name), line);
        return *path;
    };
    if (!document.styleSheet.isEmpty()) find(document.styleSheet, document.styleSheetLine);
    if (document.dtd.isEmpty()) return; // which was told
    // The DTD is looked for under its upper-case name, and the spelling in the document is held
    // against that name too.
    const QString dtd = document.dtd.toUpper();
    add(names.fault(document.dtd, dtd), document.dtdLine);
    if (const QString path = find(dtd, document.dtdLine); !path.isEmpty()) judgeDeclarations(path, document);
}

// Its wording is free, for media carry the orderer's own. Of what it lacks only the elements count that the
// file has.
void DocumentCheck::judgeDeclarations(const QString& path, const DeliveredDocument& document) {
    // Kept for judge(), which may report an undeclared element long after this method has
    // returned.
    m_dtdPlace = {m_fileName, document.dtdLine, 1};
    const DocumentType::Declarations declared = DocumentType::read(path);
    const bool hasVersion = !DocumentTable::file(m_kind, m_code).version.isEmpty();
    // A DTD counts as foreign if it lacks the root, if it has a version where the table has none
    // or the reverse, or if the version it states differs from the document's. An empty stated
    // version is let through. The return leaves m_undeclared empty, so its elements aren't told as
    // well.
    if (!declared.elements.contains(m_root.name) || declared.hasVersion != hasVersion ||
        (!declared.version.isEmpty() && declared.version != document.version)) {
        m_run.add(
            ElementRule::Warning,
            QString("ファイル '%1' の内容が、適用している要領・基準のものではありません。").arg(document.dtd),
            list(), 0, m_dtdPlace);
        return;
    }
    // Walks the table, not the document, and collects rows by address, so equal names in different
    // groups stay apart.
    const std::function<void(const DocumentElement&)> compare = [&](const DocumentElement& group) {
        for (const DocumentElement& element : group.children) {
            if (!declared.elements.contains(element.name)) m_undeclared.insert(&element);
            compare(element);
        }
    };
    compare(m_root);
}

void DocumentCheck::judgeAttribute(const DeliveredElement& element) {
    // The root comes here from judgeHead() before it has its row. Its name shows that it is known,
    // and the file's own settings serve for it.
    const bool isUnknown = !element.element && element.name != m_root.name; // which is told
    const CheckSettings& settings = element.element ? settingsOf(*element.element) : m_settings;
    if (element.attribute.isEmpty() || isUnknown || !settings.isOn("Contents")) return;
    const QString& name = element.element ? element.element->name : element.name;
    add(ElementRule::Warning, QString("%1の '%2' は不明な属性です。").arg(name, element.attribute), 0,
        element);
}

void DocumentCheck::judgeChild(const DeliveredElement& child) {
    // Nothing inside an unknown element is judged, for there are no rows to judge it by.
    if (!child.element)
        add(ElementRule::Warning, QString("'%1' は不明なタグ名です。").arg(child.name), 0, child);
    else if (child.element->isGroup())
        judgeGroup(child);
    else if (isDamaged(child.text))
        add(ElementRule::Error, child.element->label() + "に文字コードの正しくない文字があります。",
            child.element->rule.item, child);
    else
        for (const DeliveredElement& inner : child.children) // texts hold no elements
            judgeChild(inner);
}

// The inner elements come first, down through nested groups by way of judgeChild(), then the rules
// for the group as a whole.
void DocumentCheck::judgeGroup(const DeliveredElement& group) {
    for (const DeliveredElement& child : group.children) {
        judgeAttribute(child);
        judgeChild(child);
    }
    judgeElements(group);
}

void DocumentCheck::judgeElements(const DeliveredElement& group) {
    // Text between the elements of a group has no place in the table.
    if (!group.text.isEmpty())
        add(ElementRule::Warning, GetCheckMessage(mdlCheckXMLString::MustBeEmpty, group.element->name), 0,
            group);
    if (settingsOf(*group.element).isOn("Contents")) judgeOrder(group);
    // Two passes: rows marked last wait until all others of the group are judged, wherever they
    // stand in the table.
    for (const bool last : {false, true})
        for (const DocumentElement& element : group.element->children) {
            if (element.rule.last != last) continue;
            // The loop runs over rows, not over children, so an element that is absent is judged
            // too, with count 0. Of several the last one counts.
            Found found{element, group};
            for (const DeliveredElement& child : group.children)
                if (child.element == &element) {
                    found.last = &child;
                    ++found.count;
                }
            judge(found);
        }
}

// Of elements that stand in the wrong order the first is told.
void DocumentCheck::judgeOrder(const DeliveredElement& group) {
    const DocumentElement* latest = nullptr; // the table has them in their order
    for (const DeliveredElement& child : group.children) {
        if (!child.element) continue;
        // Rows of one group lie in one array, so their addresses compare like their positions.
        // With rows A, B, C and a file that has A, C, B, the B is told to belong before C. Equal
        // addresses pass, as repetition is judge()'s concern.
        if (latest && child.element < latest)
            return add(ElementRule::Warning,
                       QString("%1は%2より前に記入して下さい。").arg(child.element->name, latest->name),
                       child.element->rule.item, child);
        latest = child.element;
    }
}

void DocumentCheck::judge(const Found& found) {
    const ElementRule& rule = found.element.rule;
    // Only elements that the file really has are held against its DTD, and only the first is told
    // in the whole file.
    if (found.count > 0 && m_undeclared.contains(&found.element)) {
        m_run.add(ElementRule::Warning,
                  QString("%1は、このファイルの DTD で宣言されていません。").arg(found.element.name), list(),
                  0, m_dtdPlace);
        m_undeclared.clear(); // one tells that it is a foreign one
    }
    const bool isRepeated = found.count > 1;
    // Used for groups and for elements whose text isn't judged; the other shapes don't ask the
    // table whether they may repeat.
    const bool mayRepeat =
        found.element.occurs == Occurs::OnceOrMore || found.element.occurs == Occurs::AnyNumber;
    const auto reportRepeated = [&](int item) {
        add(ElementRule::Warning, found.element.name + "が複数記入されています。", item, *found.last);
    };

    switch (rule.shape) {
    case ElementRule::Known:
    case ElementRule::Unwanted:
        // Such an element is never missed and its text isn't judged. Its repetition matters only
        // under the standard's own settings.
        if (isRepeated && !mayRepeat && settingsOf(found.element).isStandard()) reportRepeated(0);
        return;
    case ElementRule::Group:
        // What the group holds was judged when it was met; here only its presence and number
        // count.
        if (found.count == 0 && isRequired(found))
            addMissing(found, rule.missing);
        else if (isRepeated && !mayRepeat)
            reportRepeated(0);
        return;
    case ElementRule::List:
        return judgeList(found);
    case ElementRule::Voluntary:
        // With an empty last one nothing is told, not even that there are several.
        if (!found.isFilled()) return;
        break;
    case ElementRule::MustExist:
        // Absence is told whatever isRequired() says; an element that is there but empty still
        // goes through the common rules below.
        if (found.count == 0) return addMissing(found, rule.missing);
        break;
    case ElementRule::MayLack:
        // The reverse of MustExist: absence passes, while an empty element may still be told as
        // missing.
        if (found.count == 0) return;
        break;
    case ElementRule::Single:
    case ElementRule::LastCounts:
        break;
    }
    // At most one of the three happens. A repeated element is told as such and its text left
    // unjudged, except for LastCounts, where the last text is judged in silence about the others.
    // An absent element that isn't required reaches judgeText() with an empty text.
    if (!found.isFilled() && isRequired(found))
        addMissing(found, rule.missing);
    else if (isRepeated && rule.shape != ElementRule::LastCounts)
        reportRepeated(rule.item);
    else
        judgeText(found, found.text());
}

void DocumentCheck::judgeList(const Found& found) {
    const auto isOne = [&](const DeliveredElement& child) { return child.element == &found.element; };
    const auto isEmptyOne = [&](const DeliveredElement& child) {
        return isOne(child) && child.text.isEmpty();
    };
    // One empty entry is enough to call a required list incomplete. That is told once, at the last
    // entry or at the group if there is none, and the other texts are then not judged.
    if (isRequired(found) && (found.count == 0 || std::ranges::any_of(found.group.children, isEmptyOne)))
        return addMissing(found, found.element.rule.missing);
    for (const DeliveredElement& child : found.group.children)
        if (isOne(child)) judgeText({found.element, found.group, &child, 1}, child.text);
}

void DocumentCheck::judgeText(const Found& found, const QString& text) {
    const ElementRule& rule = found.element.rule;
    if (!isTextJudged(found.element) || isDamaged(text)) return;
    // A row with 0 characters has no character rule, and so no limit is tested for it either.
    if (const int characters = charactersOf(found.element); characters && !text.isEmpty()) {
        int findings = mdlCheckXMLString::CheckXMLString(text, characters, rule.limit);
        // What code page 932 can't encode is told like a vendor character, even if the character
        // rule found nothing.
        if (!Text::isCp932(text)) findings |= mdlCheckXMLString::VendorCharacter1;
        // A derived check may clear or set bits here, before the faults that are never told are
        // dropped.
        excuse(found, findings, text);
        findings &= ~unreported;
        // Each fault is a bit of its own and gets its own finding: findings of 5 give two, for 1
        // and for 4.
        for (int bit = 1; bit <= findings; bit <<= 1)
            if (findings & bit)
                add(bit & noticed ? ElementRule::Notice : ElementRule::Warning,
                    GetCheckMessage(bit, found.element.label()) + namesOf(text, bit), rule.item,
                    found.place());
    }
    // Rows with a list of values judge an empty text too: unless the list has an empty entry, it
    // is told. A text that matches is done and skips the form.
    if (*rule.values) {
        const QStringList values = found.element.values();
        if (values.contains(text)) return;
        // A single value is named in the message. The other wording speaks of 1 and 0, so a row
        // with several values should have just these.
        if (values.size() == 1)
            addFixed(found, values[0]);
        else
            add(ElementRule::Warning, found.element.name + "には「1」「0」のいずれかを記入してください。",
                rule.item, found.place());
    }
    if (!text.isEmpty()) judgeForm(found, text);
}

void DocumentCheck::judgeForm(const Found& found, const QString& text) {
    bool fits = true;
    switch (found.element.form) {
    case TextForm::Plain:
        return;
    case TextForm::HyphenDate:
        // The pattern alone isn't enough: the text must also be a real date of the years 1900 to
        // 2099.
        fits = mdlXMLDateFormat::IsHyphenDateFormat(text) && dateNumber(text, found.element.form);
        break;
    case TextForm::KanjiDate:
        fits = mdlXMLDateFormat::IsKanjiDateFormat(text) && dateNumber(text, found.element.form);
        break;
    case TextForm::DigitDate:
        fits = dateNumber(text, found.element.form).has_value();
        break;
    case TextForm::PhotoFile:
        // The file names allowed depend on the edition: code 1 has a rule of its own, for photos
        // and drawings alike.
        fits = m_code == 1 ? mdlXMLFileName::IsPhotoFileName80(text) : mdlXMLFileName::IsPhotoFileName(text);
        break;
    case TextForm::DrawingFile:
        fits = m_code == 1                              ? mdlXMLFileName::IsPhotoFileName80(text)
               : includes(PhotoCodes::land2008, m_code) ? mdlXMLFileName::IsRefDrawingFileNameAnyExt(text)
                                                        : mdlXMLFileName::IsRefDrawingFileName(text);
        break;
    case TextForm::JapanesePhotoFile:
        fits = mdlXMLFileName::IsPhotoFileName254(text);
        break;
    case TextForm::JapaneseDrawingFile:
        fits = mdlXMLFileName::IsRefDrawingFileName254(text);
        break;
    case TextForm::Year:
    case TextForm::Longitude:
    case TextForm::Latitude:
        // These are values, not names or dates. They get a warning of their own and must not run
        // on into the notice below.
        if (!isPossible(found.element.form, text))
            add(ElementRule::Warning, GetCheckMessage(mdlCheckXMLString::WrongValue, found.element.label()),
                found.element.rule.item, found.place());
        return;
    }
    // Only the kanji date is told as a matter of format; the other forms that get here are told as
    // breaking a naming rule.
    const QString rules = found.element.form == TextForm::KanjiDate ? "書式" : "命名規則";
    if (!fits)
        add(ElementRule::Notice,
            QString("'%1' は%2の%3に従っていません。").arg(text, found.element.name, rules),
            found.element.rule.item, found.place());
}

bool DocumentCheck::isRequired(const Found& found) const {
    const CheckSettings& settings = settingsOf(found.element);
    // A setting that demands the element wants it filled, so this holds for an absent and for an
    // empty one.
    if (settings.isAnyOn(found.element.rule.requiredBy)) return true;
    // An empty one is left to the settings. The element itself the standard demands.
    const Occurs occurs = found.element.occurs;
    // Bit n of freeFor releases the element for code n: with a value of 6, codes 1 and 2 are free,
    // as 6 >> 2 & 1 is 1. The table's demand also lapses when the settings differ from the
    // standard.
    return found.count == 0 && (occurs == Occurs::Once || occurs == Occurs::OnceOrMore) &&
           !(found.element.rule.freeFor >> m_code & 1) && settings.isStandard();
}

// A setting may narrow the characters of the works' number.
int DocumentCheck::charactersOf(const DocumentElement& element) const {
    // Only 1 up to HalfWidth is taken as a character rule; 0 or a number beyond it leaves the
    // row's own rule in force.
    const int type = settingsOf(element).number("KojiNoType");
    return element.name == u"工事番号" && type > 0 && type <= mdlCheckXMLString::HalfWidth
               ? type
               : element.rule.characters;
}

void DocumentCheck::add(ElementRule::Severity severity, const QString& message, int item,
                        const DeliveredElement& place) {
    // List and subject come from virtual methods, so a derived check can assign a finding by its
    // place without touching the rules here.
    m_run.add(severity, message, listOf(place), subjectOf(item, place),
              {m_fileName, place.line, place.column});
}

void DocumentCheck::judgeStandard(const Found& found, const QString& name) {
    // An empty element isn't told here, as the rule that requires it does that.
    if (!name.isEmpty() && found.isFilled() && found.text() != name && m_settings.isOn("Contents"))
        addFixed(found, name);
}

void DocumentCheck::addFixed(const Found& found, const QString& value) {
    add(ElementRule::Notice, QString("%1には '%2'(固定) を記入します。").arg(found.element.name, value),
        found.element.rule.item, found.place());
}

void DocumentCheck::addMissing(const Found& found, ElementRule::Severity severity) {
    const ElementRule& rule = found.element.rule;
    // A negative missingItem means that the row has no separate item for its absence. Without an
    // element the place is the group.
    add(severity, found.element.name + "を記入して下さい。",
        rule.missingItem < 0 ? rule.item : rule.missingItem, found.place());
}

void DocumentCheck::readPeriod(const Found& found, const QString& text) {
    // The end of the column's name tells which side of the period this is. For 2008-04-01 in a
    // column ending in Begin, DateMin becomes 20080401. A text that is no date leaves the earlier
    // value as it was.
    const QByteArrayView column = found.element.source.column;
    if (found.element.form != TextForm::HyphenDate && found.element.form != TextForm::DigitDate) return;
    if (!column.endsWith("Begin") && !column.endsWith("End")) return;
    if (const auto date = dateNumber(text, found.element.form))
        (column.endsWith("Begin") ? m_run.DateMin : m_run.DateMax) = *date;
}

// Needs both dates from readPeriod() first. As yyyymmdd they compare as plain numbers. The finding
// is placed at the begin date, and without that element nothing is told.
void DocumentCheck::judgePeriod(const DeliveredElement& group) {
    const DeliveredElement* begin = group.last(u"工期開始日");
    if (begin && settingsOf(*begin->element).isOn("DateData") && m_run.DateMax < m_run.DateMin)
        add(ElementRule::Notice, "工期開始日が工期終了日より後になっています。", begin->element->rule.item,
            *begin);
}

std::optional<int> DocumentCheck::dateNumber(const QString& text, TextForm form) {
    // Eight bare digits are a date only where the form asks for digits; in other forms 20080401 is
    // refused before parsing. An empty text is refused there as well, since all_of() is true for
    // it.
    const bool mayBeDate = form == TextForm::DigitDate
                               ? mdlXMLDateFormat::IsCompactDateFormat(text)
                               : !std::ranges::all_of(text, [](QChar c) { return c.isDigit(); });
    const QDate date = mayBeDate ? Dates::parse(text) : QDate();
    if (!date.isValid() || !isPossibleYear(date.year())) return {};
    // The year leads, then the month, then the day, so a later date always gives a larger number:
    // 2008-04-01 becomes 20080401.
    return date.year() * 10'000 + date.month() * 100 + date.day();
}

int DocumentCheck::numberOf(const QString& text) {
    // A conversion that fails gives 0, the same as a text without a number, so callers can't tell
    // the two apart.
    return attemptOr(0, [&text] { return Text::roundToLong(Text::leadingNumber(text)); });
}
