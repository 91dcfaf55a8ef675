// The lists that fill the pickers of font names and sizes; all pickers share them.
#pragma once

#include <QStringList>

#include <memory>

// The faces that can be chosen, sorted without regard to letter case: a snapshot of its making.
class ScreenFonts {
public:
    ScreenFonts();
    QString Item(int index) const { return m_names.value(index); } // empty when out of range
    int Count() const { return int(m_names.size()); }

private:
    QStringList m_names;
};

class StdFontSize {
public:
    QString Item(int index) const;
    int Count() const;
};

namespace mdlLXFont {

// Made on first use.
std::shared_ptr<const ScreenFonts> GetScreenFonts();
std::shared_ptr<const StdFontSize> GetStdFontSizes();
void ReleaseFontLists();

} // namespace mdlLXFont
