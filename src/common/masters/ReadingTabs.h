// Tabs for the rows of the syllabary, by which a list of names is filtered: あ, か, さ, … and all.
#pragma once

#include <QTabBar>

class ReadingTabs : public QTabBar {
    Q_OBJECT

public:
    explicit ReadingTabs(QWidget* parent = nullptr); // all are shown first

    // Whether the reading, in katakana, begins in the row of the selected tab.
    bool accepts(const QString& reading) const;
};
