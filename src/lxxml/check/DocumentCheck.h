// Checks one delivery file by its document table: which elements stand where, how often, and what their texts
// may be. What a row can't tell is added by the checks that derive from it. A fault never ends the check;
// only a file that isn't XML does.
#pragma once

#include "CheckRun.h"
#include "DeliveredDocument.h"

#include <set>

class DocumentCheck {
public:
    DocumentCheck(DocumentKind kind, int code, const QString& fileName, CheckRun& run);
    virtual ~DocumentCheck() = default;
    DocumentCheck(const DocumentCheck&) = delete;
    DocumentCheck& operator=(const DocumentCheck&) = delete;

    // False when the file can't be read to its end, or the user gave up.
    virtual bool Check();

protected:
    // The elements of one name in their group.
    struct Found {
        const DocumentElement& element;
        const DeliveredElement& group;
        const DeliveredElement* last = nullptr; // the one that counts
        int count = 0;

        QString text() const { return last ? last->text : QString(); }
        bool isFilled() const { return last && !last->text.isEmpty(); }
        const DeliveredElement& place() const { return last ? *last : group; }
    };

    virtual void judgeChild(const DeliveredElement& child); // as it is met
    virtual void judgeGroup(const DeliveredElement& group);
    virtual void judge(const Found& found);
    // One text: of an element that may be there once, or of each that a list has.
    virtual void judgeText(const Found& found, const QString& text);

    virtual bool isRequired(const Found& found) const;
    virtual int charactersOf(const DocumentElement& element) const;
    // What the standard makes of the faults that the character rule found.
    virtual void excuse(const Found& /*found*/, int& /*findings*/, const QString& /*text*/) const {}
    virtual bool isTextJudged(const DocumentElement& element) const {
        return settingsOf(element).isOn("Contents");
    }
    // The number by which lists know the subject of a finding.
    virtual int subjectOf(int item, const DeliveredElement& /*place*/) const { return item; }
    virtual CheckList listOf(const DeliveredElement& /*place*/) const { return list(); }
    virtual const CheckSettings& settingsOf(const DocumentElement& /*element*/) const { return m_settings; }

    void add(ElementRule::Severity severity, const QString& message, int item, const DeliveredElement& place);
    // What the file calls its standard; an empty name: anything.
    void judgeStandard(const Found& found, const QString& name);
    void addMissing(const Found& found, ElementRule::Severity severity);
    // The work period, which the check of the photos needs, and whether it ends after it begins.
    void readPeriod(const Found& found, const QString& text);
    void judgePeriod(const DeliveredElement& group);
    // Whether the text is a date in any form that the element's own isn't mistaken for, as yyyymmdd.
    static std::optional<int> dateNumber(const QString& text, TextForm form);
    // The whole number that the text begins with; 0 without one.
    static int numberOf(const QString& text);

    CheckRun& m_run;
    const DocumentKind m_kind;
    const int m_code;
    const QString m_path;
    const CheckSettings m_settings;

    CheckList list() const; // of the file

private:
    void judgeHead(const DeliveredDocument& document);
    void judgeFiles(const DeliveredDocument& document);
    void judgeDeclarations(const QString& path, const DeliveredDocument& document);
    void judgeAttribute(const DeliveredElement& element);
    void judgeOrder(const DeliveredElement& group);
    void judgeElements(const DeliveredElement& group);
    void judgeList(const Found& found);
    void judgeForm(const Found& found, const QString& text);
    void addFixed(const Found& found, const QString& value);

    const DocumentElement& m_root;
    const QString m_fileName;
    std::set<const DocumentElement*> m_undeclared; // by the document type that lies beside the file
    CheckPlace m_dtdPlace;
};
