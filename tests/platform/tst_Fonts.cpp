/*
 * Checks which installed faces stand in for the Japanese ones named in stored data, the lists that
 * fill font pickers, and how fonts are kept in the settings. A saved font is looked at twice, as
 * the raw text of its entry and as read back, so a change of the stored form shows even if both
 * directions agree. The expected names need the IPA fonts to be installed.
 */
#include "basRegCtrlEx.h"
#include "mdlFontSetting.h"
#include "mdlLXFont.h"

#include <QtTest>

class FontsTest : public QObject {
    Q_OBJECT

private slots:
    void japaneseFacesAreDrawnByInstalledOnes();
    void listsFillPickers();
    void settingsKeepFonts();
    void brokenSettingsGiveTheDefault_data();
    void brokenSettingsGiveTheDefault();
};

void FontsTest::japaneseFacesAreDrawnByInstalledOnes() {
    const std::pair<QString, QString> faces[] = {{"ＭＳ ゴシック", "IPAGothic"},
                                                 {"ＭＳ Ｐ明朝", "IPAPMincho"},
                                                 {"HG正楷書体-PRO", "IPAPGothic"},
                                                 {"IPAMincho", "IPAMincho"}};
    for (const auto& [stored, installed] : faces) {
        QCOMPARE(Fonts::installedFace(stored), installed);
        // The font keeps the stored name although another face draws it, so saving it again
        // doesn't lose the original.
        QCOMPARE(Fonts::font(stored, 9).family(), stored);
    }
    // QFontInfo tells the family really used, so this holds for a plain QFont too.
    QCOMPARE(QFontInfo(QFont("ＭＳ 明朝")).family(), "IPAMincho");

    CFont font;
    font.Bold = true;
    QCOMPARE(Fonts::toQFont(font).weight(), int(QFont::Bold));
    // Red sits in the lowest byte here, while Qt's own numbers keep blue there.
    QCOMPARE(Fonts::rgb(Fonts::color(0x0000ff)), 0x0000ffu);
    QCOMPARE(Fonts::color(0x0000ff), QColor(Qt::red));
}

void FontsTest::listsFillPickers() {
    const auto names = mdlLXFont::GetScreenFonts();
    QCOMPARE(mdlLXFont::GetScreenFonts(), names);
    QStringList all;
    for (int i = 0; i < names->Count(); ++i)
        all += names->Item(i);
    QVERIFY(all.contains("ＭＳ ゴシック") && all.contains("IPAGothic"));
    QVERIFY(std::is_sorted(all.begin(), all.end(), [](const QString& a, const QString& b) {
        return a.compare(b, Qt::CaseInsensitive) < 0;
    }));
    QCOMPARE(names->Item(-1) + names->Item(names->Count()), QString());

    const auto sizes = mdlLXFont::GetStdFontSizes();
    QCOMPARE(sizes->Count(), 17);
    // The first size is 6, the last 72, and one past the end is empty: "6" + "72" + "" = "672".
    QCOMPARE(sizes->Item(0) + sizes->Item(16) + sizes->Item(17), "672");

    mdlLXFont::ReleaseFontLists();
    // Until the release every call returns the same list; afterwards a new one is made.
    QVERIFY(mdlLXFont::GetScreenFonts() != names);
}

void FontsTest::settingsKeepFonts() {
    using namespace mdlFontSetting;
    CFont font{.Bold = true, .Name = "Arial", .Size = 10.5, .Underline = true, .Color = 255};
    QVERIFY(SaveAlbumItemFont(font, 1, true));
    // True is stored as -1, and the size keeps its point.
    QCOMPARE(basRegCtrlEx::GetAppSettingText("Album", "PrtFontA01"), "Arial,10.5,-1,0,-1,255");
    QCOMPARE(GetAlbumItemFont(1, true), font);
    QCOMPARE(GetAlbumItemFont(1, false), CFont());

    QVERIFY(SaveAlbumExtraItemFont(font, 51, false) && SaveThumbnailExtraItemFont(font, 55));
    QCOMPARE(GetAlbumExtraItemFont(51, false), font);
    // Extra items are stored under their number plus 50: 51 becomes 101, 55 becomes 105.
    QCOMPARE(basRegCtrlEx::GetAppSettingText("Album", "PrtFontB101"), "Arial,10.5,-1,0,-1,255");
    QCOMPARE(basRegCtrlEx::GetAppSettingText("Thumbnail", "PrtFontB105"), "Arial,10.5,-1,0,-1,255");

    // Strike-out isn't kept.
    CFont struck = font;
    struck.Strikethrough = true;
    QVERIFY(SaveThumbnailItemFont(struck, 30));
    QCOMPARE(GetThumbnailItemFont(30), font);

    // Plain items run from 1 to 30 and extra ones start at 51, so these are neighbours just
    // outside, and one far off.
    for (const int item : {0, 31, 50, 99}) {
        QVERIFY(!GetAlbumItemFont(item, true) && !GetAlbumExtraItemFont(item, true));
        QVERIFY(!GetThumbnailItemFont(item) && !GetThumbnailExtraItemFont(item));
        QVERIFY(!SaveAlbumItemFont(font, item, true) && !SaveThumbnailExtraItemFont(font, item));
    }
    QVERIFY(!SaveAlbumItemFont(std::nullopt, 1, true));
    QVERIFY(!SaveItemFont(font, 1, true, {}));
}

void FontsTest::brokenSettingsGiveTheDefault_data() {
    QTest::addColumn<QString>("text");
    QTest::newRow("missing") << QString();
    // A whole entry has six fields and five commas. A broken one must not be used in part, so
    // neither Arial nor the size survives.
    QTest::newRow("four commas") << "Arial,12,-1,0,255";
    QTest::newRow("colour out of range") << "Arial,12,-1,0,0,99999999999";
}

void FontsTest::brokenSettingsGiveTheDefault() {
    QFETCH(QString, text);
    basRegCtrlEx::SaveAppSetting("Album", "PrtFontA07", text);
    QCOMPARE(mdlFontSetting::GetAlbumItemFont(7, true), CFont());
}

QTEST_MAIN(FontsTest)
#include "tst_Fonts.moc"
