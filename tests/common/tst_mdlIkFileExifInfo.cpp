/*
 * Compares the texts made from Exif values, mostly in Japanese, with exact strings. A hand-filled
 * Exif::Data goes through the table of Items and through the functions for flash and light source;
 * number and file size formats are called directly. No picture is read and no window is needed.
 */
#include "mdlIkFileExifInfo.h"

#include <QtTest>

using namespace mdlIkFileExifInfo;

class ExifTextsTest : public QObject {
    Q_OBJECT

private slots:
    void textsOfItems();
    void lightAndFlash();
    void rationals();
    void fileSizes();
};

void ExifTextsTest::textsOfItems() {
    Exif::Data data;
    data.DateTime = "2008:05:17 10:20:30";
    data.PixelXDimension = 4000;
    data.PixelYDimension = 3000;
    // The characters are stored in reverse: "1220" is shown as "0221".
    data.ExifVersion = "1220";
    data.ExposureTime = {1, 125};
    data.FNumber = {28, 10};
    data.XResolution = {720, 10};
    data.CompressedBitsPerPixel = {4, 1};
    // 6966/1000 is 6.966, which two decimals round to 6.97.
    data.ShutterSpeedValue = {6966, 1000};
    QStringList texts, bare;
    // Both lists follow the order of Items. The expected numbers count from 1, hence the index
    // number - 1 below.
    for (const Item& item : Items()) {
        texts += item.text(data, false);
        bare += item.text(data, true);
    }
    QCOMPARE(texts.size(), 26);
    const std::pair<int, const char*> expected[] = {
        {1, "2008/05/17 10:20:30"},
        {2, ""},
        {4, "4000 x 3000 pixel"},
        {9, "0221"},
        {10, "1/125.0 (秒)"},
        {13, ""},
        {14, "6.97 (APEX)"},
        {15, ""},
        {16, "不明"},
        {17, "720/10"},
        {18, ""},
        {21, "4/1 (bit/pixel)"},
        {22, "F2.8"},
    };
    for (const auto& [number, text] : expected)
        QCOMPARE(texts[number - 1], text);
    // With true as second argument the unit is left off: items 4 and 10 come without "pixel" and
    // "(秒)".
    QCOMPARE(bare[3] + bare[9], "4000 x 30001/125.0");
}

void ExifTextsTest::lightAndFlash() {
    Exif::Data data;
    // The value is a set of bits: 1 for fired, 2 and 4 for the return light, 8 and 16 for the
    // mode. So 25 = 1 + 8 + 16 is fired in automatic mode, and 15 = 1 + 2 + 4 + 8 is forced, with
    // return light.
    const std::pair<int, const char*> flashes[] = {{0, "オフ（発光の設定不明、リターン検出なし）"},
                                                   {25, "発光（自動発光、リターン検出なし）"},
                                                   {15, "発光（強制的に発光、リターン検出）"},
                                                   {16, "オフ（発光しない設定、リターン検出なし）"}};
    for (const auto& [value, text] : flashes) {
        data.Flash = value;
        QCOMPARE(GetFlash(data), text);
    }
    // 16 has no name of its own and reads like 0, unknown.
    const std::pair<int, const char*> lights[] = {
        {0, "不明"}, {16, "不明"}, {17, "標準光A"}, {255, "その他"}};
    for (const auto& [value, text] : lights) {
        data.LightSource = value;
        QCOMPARE(GetLightSource(data), text);
    }
}

void ExifTextsTest::rationals() {
    // A zero denominator gives an empty text. Reciprocal turns 0/5 round into 5/0, so that is
    // empty as well, though 0/5 itself is 0.0.
    QCOMPARE(FormatRational({5, 0}, Decimal, 1), "");
    QCOMPARE(FormatRational({0, 5}, Reciprocal, 1), "");
    QCOMPARE(FormatRational({0, 5}, Decimal, 1), "0.0");
    // -9/4 is -2.25; the half goes away from zero.
    QCOMPARE(FormatRational({-9, 4}, Decimal, 1), "-2.3");
    QCOMPARE(FormatRational({1, 3}, Automatic, 0), "1/3");
    QCOMPARE(FormatRational({7, 2}, PerOne, 2), "3.50/1");
}

void ExifTextsTest::fileSizes() {
    QCOMPARE(FormatFileSizeKB(0, false), "0");
    // A single byte counts as a whole KB, and an empty file as 0. Below, 3 << 20 bytes are 3 ×
    // 1024 KB.
    QCOMPARE(FormatFileSizeKB(1, false), "1");
    QCOMPARE(FormatFileSizeKB(3 << 20, true), "3,072 KB");
}

QTEST_GUILESS_MAIN(ExifTextsTest)
#include "tst_mdlIkFileExifInfo.moc"
