/*
 * Maps the selected tab to a range of first characters and tests readings against it.
 */
#include "ReadingTabs.h"

namespace {

struct Row {
    const char16_t* tab;
    char16_t first;
    char16_t last;
};

constexpr Row rows[] = {
    {u"あ", u'ア', u'オ'}, {u"か", u'カ', u'ゴ'}, {u"さ", u'サ', u'ゾ'}, {u"た", u'タ', u'ド'},
    {u"な", u'ナ', u'ノ'}, {u"は", u'ハ', u'ポ'}, {u"ま", u'マ', u'モ'}, {u"や", u'ヤ', u'ヨ'},
    {u"ら", u'ラ', u'ロ'}, {u"わ", u'ワ', u'ン'}, {u"全て", 0, 0xffff},
};

} // namespace

ReadingTabs::ReadingTabs(QWidget* parent) : QTabBar(parent) {
    for (const Row& row : rows)
        addTab(QString::fromUtf16(row.tab));
    // The tabs are added in the order of rows, so accepts can use the current index directly; the
    // last row takes everything.
    setCurrentIndex(count() - 1);
    setExpanding(false);
    setUsesScrollButtons(false);
    setDrawBase(false);
}

bool ReadingTabs::accepts(const QString& reading) const {
    const Row& row = rows[currentIndex()];
    // An empty reading counts as character 0, which only the last row (0 to 0xffff) contains.
    const QChar first = reading.isEmpty() ? QChar(0) : reading.front();
    return first >= QChar(row.first) && first <= QChar(row.last);
}
