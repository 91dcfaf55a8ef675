/*
 * Keeps one font for each photo item as a line of text in the application settings. of() reads and
 * parses a single setting, and load() does so for all items. save() takes an index in the list as
 * the item's number, so a list must keep the order that load() gave it.
 */
#include "ItemFonts.h"

#include "basRegCtrlEx.h"

static const QString section = QStringLiteral("Options");

static QString settingOf(PhotoItem item) {
    return QString("PrtFontB%1").arg(int(item));
}

// "name,points,bold,italic,underline,colour"
static CFont fromText(const QString& text) {
    const QStringList parts = text.split(u',');
    // Both "True" in any case and a number other than 0, such as "-1", mean on.
    const auto isOn = [&parts](int part) {
        return parts[part].compare(u"True", Qt::CaseInsensitive) == 0 || parts[part].toInt() != 0;
    };
    CFont font;
    font.Size = 9.75;
    // A setting that is missing or has another number of parts gives the default font at 9.75
    // points.
    if (parts.size() != 6) return font;
    font.Name = parts[0];
    font.Size = parts[1].toDouble() > 0 ? parts[1].toDouble() : font.Size;
    font.Bold = isOn(2);
    font.Italic = isOn(3);
    font.Underline = isOn(4);
    font.Color = parts[5].toUInt();
    return font;
}

QStringList ItemFonts::captions() {
    QStringList captions;
    for (const PhotoItemInfo& info : PhotoItems::all())
        captions << info.captionText();
    return captions;
}

CFont ItemFonts::of(PhotoItem item) {
    return fromText(basRegCtrlEx::GetAppSettingText(section, settingOf(item)));
}

QList<CFont> ItemFonts::load() {
    QList<CFont> fonts;
    for (const PhotoItemInfo& info : PhotoItems::all())
        fonts << of(info.item);
    return fonts;
}

void ItemFonts::save(const QList<CFont>& fonts) {
    const auto truth = [](bool on) { return QString(on ? "True" : "False"); };
    for (int item = 0; item < fonts.size(); ++item) {
        const CFont& font = fonts[item];
        // An unchanged font isn't written, so an item that the user never set stays without a
        // setting.
        if (font == of(PhotoItem(item))) continue;
        basRegCtrlEx::SaveAppSetting(section, settingOf(PhotoItem(item)),
                                     QStringList{font.Name, QString::number(font.Size), truth(font.Bold),
                                                 truth(font.Italic), truth(font.Underline),
                                                 QString::number(font.Color)}
                                         .join(u','));
    }
}
