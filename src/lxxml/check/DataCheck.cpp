#include "DataCheck.h"

#include "MediaWindows.h"
#include "StandardVersion.h"

#include <algorithm>

void DataCheck::Start() {
    run(false, nullptr);
}

void DataCheck::StartonChkWizard(QWidget* owner, const QString& mediaDir) {
    StandardVersion medium;
    medium.GetVersion(mediaDir);
    PathIndex = medium.RootFile;
    PathPhoto = medium.PhotoFile;
    MediaWindows windows(owner);
    run(true, &windows);
}

void DataCheck::run(bool isMedium, MediaPrompts* prompts) {
    m_isComplete = false;
    const auto unit = std::make_shared<CheckUnit>(); // a handler may reset the check
    unit->StandardTypeIndexC = StandardTypeIndexC;
    unit->StandardTypeIndexD = StandardTypeIndexD;
    unit->StandardTypePhoto = StandardTypePhoto;
    unit->PathIndex = PathIndex;
    unit->PathPhoto = PathPhoto;
    unit->Rules = Rules;
    unit->CheckWizard = isMedium;
    unit->Prompts = prompts;
    unit->Progress = [this](double share) { emit UpdateProgress(share); };
    unit->UpdateInfo = [this](const QString& phase, const QString& detail) {
        emit UpdateStatus(phase, detail);
    };
    m_unit = unit;
    const bool isComplete = unit->CheckStart();
    m_isComplete = isComplete && m_unit == unit;
}

void DataCheck::Cancel() {
    if (m_unit) m_unit->Abort();
}

void DataCheck::ResetDataCheck() {
    m_unit.reset();
    m_isComplete = false;
}

int DataCheck::count(CheckList list) const {
    if (!m_unit) return 0;
    return int(std::ranges::count_if(*m_unit->ErrorLogs,
                                     [list](const auto& log) { return log->SrcID1 == int(list); }));
}
