// Asks the user for the discs and the missing files of a delivery.
#pragma once

#include "MediaPrompts.h"

#include <QPointer>
#include <QWidget>

class MediaWindows : public MediaPrompts {
public:
    explicit MediaWindows(QWidget* owner) : m_owner(owner) {}

    Disc insertDisc(int number, QString& folder) override;
    Missing missingFile(const QString& message) override;

private:
    QPointer<QWidget> m_owner;
};
