/*
 * Brings what was entered into the form in which it is stored, and writes it only if text or rich
 * text differ from what is there. The conversion depends on the item; the saving compares its
 * result with the stored value, not with what was typed.
 */
#include "PhotoInput.h"

#include "Dates.h"
#include "RichText.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <algorithm>

// The others are one line in every window.
static constexpr PhotoItem severalLines[] = {
    PhotoItem::PicFileTitle, PhotoItem::FolderNote, PhotoItem::DraFileTitle, PhotoItem::Place,
    PhotoItem::ShootNote,    PhotoItem::KanriText,  PhotoItem::KanriNote,    PhotoItem::PicInfoNote};

QString PhotoInput::convert(const ProjectDatabase& job, PhotoItem item, const QString& text) {
    const bool keepsLines = std::ranges::find(severalLines, item) != std::end(severalLines);
    const auto converted = [&](const QString& input) {
        return mdlStrConvMain::Convert(job, item, input, keepsLines);
    };
    switch (item) {
    case PhotoItem::KeyFlags:
    case PhotoItem::PresentFlags:
        // Anything other than "1" clears the flag.
        return text == u"1" ? text : QString();
    case PhotoItem::ShootDate: {
        // Text that can't be read as a date is not lost but converted like ordinary text.
        const QDate date = Dates::parse(text);
        return date.isValid() ? date.toString(u"yyyyMMdd") : converted(text);
    }
    case PhotoItem::PicFileNameJP: {
        // Capitals come first, so that "a.jpg" is recognised as having its extension. An empty
        // name stays empty and doesn't turn into a bare ".JPG".
        const QString name = converted(text.toUpper());
        return name.isEmpty() || name.endsWith(u".JPG") ? name : name + ".JPG";
    }
    default:
        return converted(text);
    }
}

PhotoInput::Saved PhotoInput::save(ProjectDatabase& job, int photo, PhotoItem item, QString& text,
                                   const QString& rtf) {
    const QString before = mdlLXDBPicInfoData::GetItem(job, photo, item);
    const QString after = convert(job, item, text);
    // Set early, so that the caller sees the stored text again if nothing changes, the photo is
    // gone or storing throws.
    text = before;
    QString newRtf;
    // An empty column name means that the item has no rich text, and the text alone decides.
    if (*PhotoItems::info(item).rtfColumn) {
        const QString oldRtf = mdlLXDBPicInfoData::GetItemRTF(job, photo, item);
        newRtf = rtf;
        // Without new rich text, an unchanged text keeps the old one with all its formatting; a
        // changed one is set in the old one's first font. If there was none, it stays empty.
        if (rtf.isEmpty() && !oldRtf.isEmpty())
            newRtf = after == before ? oldRtf : RichText::fromPlain(after, RichText::firstFont(oldRtf));
        if (after == before && newRtf == oldRtf) return Saved::Unchanged;
    } else if (after == before) {
        return Saved::Unchanged;
    }
    if (!mdlLXDBPicInfoData::SetItem(job, photo, item, after, newRtf)) return Saved::Gone;
    text = after;
    return Saved::Changed;
}
