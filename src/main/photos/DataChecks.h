// The check of the open job: runs it, shows its result list and the marks of photos with findings, and leads
// from a finding to what it is about.
#pragma once

#include "LXXMLX8.h"

#include <QHash>

#include <memory>

class CommandContext;

class DataChecks : public QObject {
    Q_OBJECT

public:
    explicit DataChecks(CommandContext& context);

    void RunDataCheck();
    void ToggleCheckList();

private:
    bool canCheck();
    void forget();
    void markPhotos();
    void followNumbers(const QHash<int, int>& numbers);
    void jump(LXXMLC8::DataCheck::List list, int item);
    void showLeftOut(int which, QWidget* report);
    void showWhetherListed();

    CommandContext& m_context;
    std::unique_ptr<LXXMLX8::XMLCheck> m_check; // of this job and its standards
    QHash<int, int> m_photos; // their ids by the serial numbers that they had when they were checked
    int m_folderLeftOut = 0;  // the last one in which photos were shown that aren't delivered
};
