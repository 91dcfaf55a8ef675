/*
 * Brings typed text into the form in which an item is stored, and writes it only when something
 * differs. convert picks the treatment by item, and save runs it for every item but the shooting
 * date, which goes through Dates instead. save then compares the plain and the rich text with the
 * stored ones, and only a difference reaches SetItem.
 */
#include "PhotoInput.h"

#include "Dates.h"
#include "RichText.h"
#include "Text.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <algorithm>

// The others are one line in every window.
static constexpr PhotoItem severalLines[] = {
    PhotoItem::PicFileTitle, PhotoItem::FolderNote, PhotoItem::DraFileTitle, PhotoItem::Place,
    PhotoItem::ShootNote,    PhotoItem::KanriText,  PhotoItem::KanriNote,    PhotoItem::PicInfoNote};

ConvertedText PhotoInput::convert(const ProjectDatabase& job, PhotoItem item, const QString& text) {
    const bool keepsLines = std::ranges::find(severalLines, item) != std::end(severalLines);
    const auto converted = [&](const QString& input) {
        return mdlStrConvMain::Convert(job, item, input, keepsLines);
    };
    switch (item) {
    case PhotoItem::KeyFlags:
    case PhotoItem::PresentFlags:
        return {Text::toNarrow(text.trimmed()) == u"1" ? "1" : "", {}};
    case PhotoItem::PicFileNameJP:
    case PhotoItem::DraFileNameJP:
        return converted(text.toUpper());
    default:
        return converted(text);
    }
}

PhotoInput::Saved PhotoInput::save(ProjectDatabase& job, int photo, PhotoItem item, const QString& text,
                                   const QString& rtf) {
    const QString before = mdlLXDBPicInfoData::GetItem(job, photo, item);
    ConvertedText after;
    if (item != PhotoItem::ShootDate) {
        // Tested before parsing, so that a date the user left alone isn't rewritten in another
        // form.
        after = convert(job, item, text);
    } else if (text == before || text == Dates::hyphenated(before)) {
        after.text = before; // as another program stored it
    } else {
        after.text = Dates::stored(Dates::parse(text, Dates::ofStored(before).year()));
        // Blank text isn't refused here, so a date can be cleared; other text that gives no date
        // leaves the record untouched.
        if (after.text.isEmpty() && !text.trimmed().isEmpty()) return {NoDate, before, {}};
    }
    // convert has made the name upper case before this test, so a typed "a.jpg" gets no second
    // extension.
    if (item == PhotoItem::PicFileNameJP && !after.text.isEmpty() && !after.text.endsWith(u".JPG"))
        after.text += ".JPG";
    QString newRtf;
    bool isSame = after.text == before;
    // An item without a rich twin has an empty column name, whose first character is the
    // terminating zero. Its rtf argument is ignored.
    if (*PhotoItems::info(item).rtfColumn) {
        const QString oldRtf = mdlLXDBPicInfoData::GetItemRTF(job, photo, item);
        // A text that was changed to conform has changed in its rich form, too.
        newRtf = rtf.isEmpty() || after.text == text
                     ? rtf
                     : RichText::fromPlain(after.text, RichText::firstFont(rtf));
        if (rtf.isEmpty() && !oldRtf.isEmpty())
            newRtf = isSame ? oldRtf : RichText::fromPlain(after.text, RichText::firstFont(oldRtf));
        isSame = isSame && newRtf == oldRtf;
    }
    // The changes are returned even so: the typed text may have become equal to the stored one
    // only by being made to conform.
    if (isSame) return {Unchanged, before, after.changes};
    if (!mdlLXDBPicInfoData::SetItem(job, photo, item, after.text, newRtf)) return {Gone, before, {}};
    return {Changed, after.text, after.changes};
}
