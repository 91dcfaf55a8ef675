// Which of the house's products runs: its settings lie apart from those of the others, and its messages bear
// its title.
#pragma once

#include <QString>

namespace Product {

// Said before anything is read; a program that says nothing belongs to Lumidex itself.
void set(const QString& settingsKey, const QString& title);

QString settingsKey(); // below the house's
QString title();       // empty when the settings tell it

} // namespace Product
