// The kinds of discs over which a delivery can be divided.
#pragma once

#include <QComboBox>

struct MediaKind {
    const char16_t* name;
    int size;   // megabytes
    int sector; // bytes
};

inline constexpr MediaKind mediaKinds[] = {
    {u"CD-R (650MB) 形式", 640, 2048},   {u"CD-R (700MB) 形式", 685, 2048},
    {u"DVD-R (4.7GB) 形式", 4600, 2048}, {u"DVD-R (9.4GB) 形式", 9200, 2048},
    {u"MO (1.3GB) 形式", 1280, 2048},    {u"MO (640MB) 形式", 620, 2048},
    {u"MO (540MB) 形式", 520, 512},      {u"MO (230MB) 形式", 220, 512},
    {u"MO (128MB) 形式", 120, 512},
};

// All kinds, and behind them the user's own sizes.
inline constexpr int customMedia = std::size(mediaKinds);

inline void listMediaKinds(QComboBox* list) {
    for (const MediaKind& kind : mediaKinds)
        list->addItem(QString::fromUtf16(kind.name));
    list->addItem("カスタマイズ");
    list->setMaxVisibleItems(15);
}
