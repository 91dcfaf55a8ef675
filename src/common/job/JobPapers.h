// What a user fills in for a job beside its database: the labels of its media, and sheets for the orderer.
#pragma once

#include <QStringList>

namespace JobPapers {

// The sheets lie in the job's folder under these names.
enum Sheet { PreConsultation, InspectionResult, Registration };
inline const QStringList sheets{"電子納品事前協議チェックシート.xls", "電子成果品検査結果表.xls",
                                "技術関係資料登録票.xls"};
// The labels lie in a folder of their own.
inline const QString labelFolder = "style", labels = "*.ztd";

// Those that are there, as paths below the job's folder. What a link leads to elsewhere isn't the job's.
QStringList of(const QString& jobFolder);
// Whether such a path is one, in any letter case.
bool isPaper(const QString& file);
// Gives another job those that it lacks. Returns what couldn't be copied.
QStringList copy(const QString& jobFolder, const QString& otherFolder);

} // namespace JobPapers
