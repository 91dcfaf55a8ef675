// Asks the user for the discs and the missing files of a delivery.
#pragma once

#include "MediaPrompts.h"

#include <QPointer>
#include <QWidget>

class MediaWindows : public MediaPrompts {
public:
    // Work that reads all discs can go on without one; an import can be stopped when a file is missing.
    enum class Work { View, Check, Import };
    // The text names what is read from the discs, with its particle, where the user may not know.
    MediaWindows(QWidget* owner, Work work, const QString& files = {})
        : m_owner(owner), m_work(work), m_files(files) {}

    Disc insertDisc(int number, QString& folder) override;
    void refuseDisc(int number, const QString& job) override;
    bool takesOtherDelivery(int number) override;
    Missing missingFile(const QString& message) override;

private:
    QPointer<QWidget> m_owner;
    const Work m_work;
    const QString m_files;
};
