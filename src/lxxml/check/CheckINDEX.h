// Checks an index file, of works or of an engagement, or the supplement that the sewage works agency adds to
// it, and tells the check of the photos the work period and the number of media.
#pragma once

#include "DocumentCheck.h"

class CheckINDEX : public DocumentCheck {
public:
    using DocumentCheck::DocumentCheck;

protected:
    void judgeGroup(const DeliveredElement& group) override;
    void judge(const Found& found) override;
    void judgeText(const Found& found, const QString& text) override;
    void excuse(const Found& found, int& findings, const QString& text) const override;
    bool isTextJudged(const DocumentElement& element) const override;

private:
    void judgeMedium(const DeliveredElement& group);
    void judgeFolders(const DeliveredElement& group);
    void judgeUnwanted(const Found& found);
    void judgePoints(const DeliveredElement& group);
    void judgeBounds(const DeliveredElement& group, QStringView smaller, QStringView bigger);
    void judgeAgencyReserve(const Found& found);
};
