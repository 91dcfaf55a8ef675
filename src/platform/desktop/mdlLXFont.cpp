/*
 * Builds each list on first request and hands the same object to later callers until it is
 * released. Releasing drops only the reference held here: whoever still has a list keeps it, and
 * the next request takes a new snapshot of the fonts.
 */
#include "mdlLXFont.h"

#include "CFont.h"

#include <QFontDatabase>

#include <algorithm>
#include <iterator>

namespace {

constexpr const char* sizes[] = {"6",  "8",  "9",  "10", "11", "12", "14", "16", "18",
                                 "20", "22", "24", "26", "28", "36", "48", "72"};

std::shared_ptr<const ScreenFonts> screenFonts;
std::shared_ptr<const StdFontSize> stdFontSizes;

} // namespace

ScreenFonts::ScreenFonts() : m_names(Fonts::windowsFaces()) {
    for (QString family : QFontDatabase::families()) {
        if (QFontDatabase::isPrivateFamily(family)) continue;
        // Qt adds the foundry where several have a face of one name.
        const qsizetype foundry = family.indexOf(u" [");
        // "Name [Foundry]" becomes "Name"; above 0, so that no name is cut down to nothing.
        if (foundry > 0) family.truncate(foundry);
        m_names += family;
    }
    // Names cut short above can now be equal, or repeat one that the list began with.
    m_names.removeDuplicates();
    std::sort(m_names.begin(), m_names.end(),
              [](const QString& a, const QString& b) { return a.compare(b, Qt::CaseInsensitive) < 0; });
}

QString StdFontSize::Item(int index) const {
    // Index 0 gives "6" and 16 gives "72"; -1 and 17 give a null string.
    return index >= 0 && index < Count() ? QString::fromLatin1(sizes[index]) : QString();
}

int StdFontSize::Count() const {
    return int(std::size(sizes));
}

namespace mdlLXFont {

std::shared_ptr<const ScreenFonts> GetScreenFonts() {
    if (!screenFonts) screenFonts = std::make_shared<ScreenFonts>();
    return screenFonts;
}

std::shared_ptr<const StdFontSize> GetStdFontSizes() {
    if (!stdFontSizes) stdFontSizes = std::make_shared<StdFontSize>();
    return stdFontSizes;
}

void ReleaseFontLists() {
    screenFonts.reset();
    stdFontSizes.reset();
}

} // namespace mdlLXFont
