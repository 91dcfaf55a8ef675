// The folders with which a job begins, by its standard.
#pragma once

#include "ToolStates.h"

class JobSession;
class QWidget;

// Asks whether a job that has no folders yet shall get them. False when none were added.
bool AddDefaultFolders(JobSession& session, QWidget* owner, LinkMode linkMode = LinkMode::None);
