// Checks a photo management file, and then the pictures that it lists.
#pragma once

#include "DocumentCheck.h"
#include "EntryGuide.h"
#include "PhotoFileCheck.h"

class CheckPHOTO03 : public DocumentCheck {
public:
    CheckPHOTO03(int code, const QString& fileName, CheckRun& run);

    bool Check() override;

protected:
    void judgeChild(const DeliveredElement& child) override;
    void judgeGroup(const DeliveredElement& group) override;
    void judge(const Found& found) override;
    void judgeText(const Found& found, const QString& text) override;
    bool isRequired(const Found& found) const override;
    int subjectOf(int item, const DeliveredElement& place) const override {
        return isOfWorks(place) ? item : m_serial;
    }
    CheckList listOf(const DeliveredElement& place) const override {
        return isOfWorks(place) ? CheckList::Index : CheckList::Photos;
    }
    const CheckSettings& settingsOf(const DocumentElement& element) const override {
        return element.rule.ofWorks ? m_worksSettings : m_settings;
    }

private:
    static bool isOfWorks(const DeliveredElement& place) {
        return place.element && place.element->rule.ofWorks;
    }
    void judgeWorks(const Found& found);
    void judgePhoto(const DeliveredElement& photo);
    int takeSerialNumber(const DeliveredElement& photo);
    void reportUnknown(const DeliveredElement& group);
    void readClass(const DeliveredElement& photo);
    void findMembers(const DocumentElement& group);
    void fill(PicInfo3& record, const DeliveredElement& group) const;
    QString withoutFolder(const DocumentElement& element, const QString& name) const;
    void judgeClass(const Found& found, const QString& text);
    void judgeFile(const Found& found, const QString& text);
    void judgeRepeated(const Found& found, const QString& text);
    EntryGuide::Mark markOf(const DocumentElement& element) const;

    // Of the photo at hand.
    int m_serial = 0; // 0: none
    int m_medium = 0;
    int m_drawings = 0;
    bool m_isOfWorks = false;   // its major class is 工事
    bool m_isUnclassed = false; // it isn't submitted, and such ones are to have no class
    EntryGuide::Marks m_marks;

    const CheckSettings m_worksSettings;         // of what the file tells of the works
    const EntryGuide::Works m_works;             // their kind
    const QStringList m_majorClasses, m_classes; // that photos may have
    const bool m_hasMarks;                       // 代表写真 and 提出頻度写真 are judged
    std::unordered_map<const DocumentElement*, QString PicInfo3::*> m_members; // that texts fill
    bool m_isFolderTold = false; // that stands before the names of files
    QList<ListedFile> m_files;
    QHash<QString, int> m_photoOf; // by the names of the photo files, in capital letters
};
