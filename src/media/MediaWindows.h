// Asks the user for the discs and the missing files of a delivery.
#pragma once

#include "MediaPrompts.h"

#include <QPointer>
#include <QWidget>

class MediaWindows : public MediaPrompts {
public:
    // The text names what is read from the discs, with its particle, where the user may not know. Work that
    // can be stopped offers it when a file is missing.
    explicit MediaWindows(QWidget* owner, const QString& files = {}, bool canStop = false)
        : m_owner(owner), m_files(files), m_canStop(canStop) {}

    Disc insertDisc(int number, QString& folder) override;
    void refuseDisc(int number, const QString& job) override;
    Missing missingFile(const QString& message) override;

private:
    QPointer<QWidget> m_owner;
    const QString m_files;
    const bool m_canStop;
};
