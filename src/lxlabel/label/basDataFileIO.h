// How the texts of labels follow the record of their job.
#pragma once

#include "LabelData.h"

#include <optional>

namespace basDataFileIO {

// Of a new style. The software is the one that was last entered.
LabelData SetDefaultLabelData();
void RememberVirusSoft(const LabelData& data);

// What the job's record says now.
enum class OrdererCodes { Corins, Tecris, Agriculture };
struct JobTexts {
    LabelData data;
    OrdererCodes ordererCodes = OrdererCodes::Corins;
    bool hasRecord = false; // without one it has this year and today, but nothing else
};
// Nothing when the folder holds no job; throws when that can't be read.
std::optional<JobTexts> ReadJob(const QString& folder);

// Takes over what follows the job, or the calendar.
void LoadLabelData(LabelData& data, const JobTexts& job);
void LoadToday(LabelData& data);
// The texts that are as they were before become as they are now.
void TakeChanges(LabelData& data, const LabelData& before, const LabelData& now);
// Before saving: what is as the job has it follows it from now on, all else is the label's own.
void UpdateFollowFlags(LabelData& data, const JobTexts& job);

} // namespace basDataFileIO
