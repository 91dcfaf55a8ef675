// The folders that a job begins with: each photo standard prescribes its own.
#pragma once

#include "JobRecords.h"
#include "ToolStates.h"

#include <QStringList>

class JobSession;
class QWidget;

namespace DefaultFolders {

// Folders as paths: "工事/施工状況写真". Those above come first.
struct Options {
    bool hasMachineMaking = false; // sewage works: photos from the making of machines
    bool isMechanical = false;     // equipment of buildings: mechanical, not electrical
};
QStringList For(const StandardSettings& standard, Options options = {});

// Asks whether a job that has no folders yet shall get them. False when none were added.
bool Offer(JobSession& session, QWidget* owner, LinkMode linkMode = LinkMode::None);

} // namespace DefaultFolders
