#include "basDesignFileIO.h"

#include "Failure.h"
#include "Paths.h"
#include "RecordFile.h"

#include <QFile>

#include <algorithm>

namespace {

const QString tag = QStringLiteral("Vorn");
constexpr int imageTag = 8209; // of a list of bytes

struct Version {
    int major = 1, minor = 1;

    // 1.1 is current, 1.2 and 2.0 are newer, and 1.0 is neither: it is read in the older layout.
    bool isCurrent() const { return major == 1 && minor == 1; }
    bool isNewer() const { return major > 1 || (major == 1 && minor > 1); }
};

// What the records hold. "File" is a RecordReader or a RecordWriter.

template <typename File>
void transfer(File& file, LinkedText& text) {
    file.text(text.Value);
    file.flag(text.FollowsDb);
}

// A date has eight digits. Nobody reads further, so a blank behind them tells that it follows the calendar.
template <typename File>
void transferDate(File& file, LinkedText& date) {
    // "20240401 " follows the calendar, "20240401" is the label's own. An empty date gets no
    // blank.
    QString text = date.FollowsDb && !date.Value.isEmpty() ? date.Value + u' ' : date.Value;
    file.text(text);
    // Needed for reading, where text has just been filled and the date still has its old state.
    date.FollowsDb = text.endsWith(u' ');
    date.Value = text.trimmed();
}

template <typename File>
void transfer(File& file, LinkedAddressList& addresses) {
    // The file has all codes first and then all names, so the list is taken apart here and put
    // together again below.
    QStringList codes, names;
    for (const LinkedAddressList::Address& address : addresses.List) {
        codes << address.Code;
        names << address.Name;
    }
    file.texts(codes);
    file.texts(names);
    file.flag(addresses.FollowsDb);
    addresses.List.clear();
    // If the two lists differ in length nothing is lost: the shorter one is filled up with blanks.
    for (qsizetype i = 0; i < std::max(codes.size(), names.size()); ++i)
        addresses.List.append({codes.value(i), names.value(i)});
}

template <typename File>
void transfer(File& file, LabelData& data) {
    // Only holds a place in the file when reading, since the number isn't used afterwards; the
    // lists of codes and names decide how many addresses there are.
    int addressCount = int(data.KojiAddress.List.size());
    file.integer(addressCount);
    // The order is that of the file, not of the struct's declaration alone: the addresses stand
    // between these texts and the next ones.
    for (LinkedText* text : {&data.KojiNendo, &data.KojiNo, &data.KojiRosen, &data.KojiName, &data.KojiPlace})
        transfer(file, *text);
    transfer(file, data.KojiAddress);
    for (LinkedText* text : {&data.KojiBegin, &data.KojiEnd, &data.OrderCode, &data.OrderL, &data.OrderM,
                             &data.OrderS, &data.OrderLbl, &data.OrderChargeName, &data.OrderChargeEmail,
                             &data.OrderNote, &data.CompCode, &data.CompName, &data.CompNote})
        transfer(file, *text);
    transferDate(file, data.CreateDate);
    for (QString* text : {&data.Page, &data.VirusSoft, &data.VirusDef})
        file.text(*text);
    transferDate(file, data.CheckDate);
    file.text(data.Format);
    for (QString& text : data.KojiReserve)
        file.text(text);
}

template <typename File>
void transferBox(File& file, LabelBox& box) {
    // Left, top, right, bottom is the order for every object that has a box.
    for (int* edge : {&box.Left, &box.Top, &box.Right, &box.Bottom})
        file.integer(*edge);
}

// Older versions only write across, and have nothing in reserve.
template <typename File>
void transferText(File& file, LabelTextBox& box, const Version& version) {
    file.text(box.Text);
    file.flag(box.Equal);
    // An older file has no such field, and reading it anyway would shift all that follows. Direct
    // then keeps its 0, written across.
    if (version.isCurrent()) file.integer(box.Direct);
    file.byte(box.Align);
    file.flag(box.WordWrap);
    file.integer(box.RowHeight);
    file.byte(box.BorderStyle);
    transferBox(file, box);
    file.text(box.Font.Name);
    file.single(box.Font.Size);
    for (bool* flag : {&box.Font.Bold, &box.Font.Italic, &box.Font.Underline})
        file.flag(*flag);
    file.integer(box.Font.Color);
    file.integer(box.BorderColor);
    if (!version.isCurrent()) return;
    file.filler(20);
    for (int i = 0; i < 3; ++i) {
        // A fresh text each time: empty when written, dropped when read.
        QString reserved;
        file.text(reserved);
    }
}

template <typename File>
void transfer(File& file, CLabelPrintStyle& label, const Version& version) {
    // Stays out of transferText, because the data objects have fields of their own between this
    // one and the common part.
    file.integer(label.prt);
    transferText(file, label, version);
}

template <typename File>
void transfer(File& file, CDataPrintStyle& data, const Version& version) {
    file.integer(data.prt);
    file.byte(data.shNo);
    file.integer(data.dtNo);
    file.integer(data.StartRow);
    transferText(file, data, version);
}

template <typename File>
void transfer(File& file, CLinePrintStyle& line, const Version&) {
    file.integer(line.prt);
    // A line's ends go through single, a box's edges through integer. The two are not
    // interchangeable in the file, although all of them are int in memory.
    for (int* place : {&line.X1, &line.Y1, &line.X2, &line.Y2})
        file.single(*place);
    file.byte(line.BorderStyle);
    file.byte(line.BorderWidth);
    file.integer(line.BorderColor);
}

template <typename File>
void transfer(File& file, CSquarePrintStyle& square, const Version&) {
    file.integer(square.prt);
    file.integer(square.Shape);
    transferBox(file, square);
    file.byte(square.BorderStyle);
    file.byte(square.BorderWidth);
    file.integer(square.BorderColor);
    file.integer(square.Pattern);
}

template <typename File>
void transfer(File& file, CPicPrintStyle& picture, const Version&) {
    file.integer(picture.prt);
    // Variables, as the reader overwrites them. The kind is checked before the content is read,
    // since only a list of bytes is understood here.
    int kind = imageTag, dimensions = 1;
    file.word(kind);
    file.word(dimensions);
    if (kind != imageTag) RecordReader::throwDamaged();
    QByteArray content = picture.Pic.content();
    file.bytes(content);
    // Only reading builds the picture anew, which searches the bytes for an image. Writing passes
    // the bytes on unchanged, even if no image was found in them.
    if constexpr (std::is_same_v<File, RecordReader>) picture.Pic = LabelPicture(content);
    file.integer(picture.PicZoom);
    transferBox(file, picture);
    file.filler(1);
    file.byte(picture.BorderStyle);
    file.integer(picture.BorderColor);
}

template <typename File>
void transfer(File& file, CCirPrintStyle& arc, const Version&) {
    file.integer(arc.prt);
    file.integer(arc.rd);
    transferBox(file, arc);
    file.single(arc.StAn);
    file.single(arc.EdAn);
    file.byte(arc.BorderStyle);
    file.byte(arc.BorderWidth);
    file.integer(arc.BorderColor);
    file.integer(arc.Pattern);
}

template <typename File>
void transfer(File& file, LabelPage& page, const Version& version) {
    // These pass through as they stand; nothing here compares them with the lists below.
    for (int* number : {&page.LblNum, &page.DtNum, &page.LinNum, &page.SquNum})
        file.integer(*number);
    file.filler(8);
    file.text(page.PicFilePath);
    file.single(page.PicFileZoom);
    file.integer(page.PicFileOffX);
    file.integer(page.PicFileOffY);

    // The type of the object picks the overload, so a new kind of object needs a transfer declared
    // above this one. The version goes along because texts depend on it.
    const auto object = [&](auto& each) { transfer(file, each, version); };
    file.list(page.Labels, 52, object);
    file.list(page.Datas, 61, object);
    file.list(page.Lines, 26, object);
    file.list(page.Squares, 34, object);
    file.list(page.Pics, 42, object);
    file.list(page.Cirs, 42, object);
}

template <typename File>
void transfer(File& file, LabelSheet& sheet, const Version& version) {
    constexpr int smallestPage = 50;
    file.text(sheet.Name);
    for (int* number : {&sheet.SizeNo, &sheet.SIZE.cx, &sheet.SIZE.cy, &sheet.shType, &sheet.PrtMode,
                        &sheet.PrtPosiX, &sheet.PrtPosiY, &sheet.MainShNo, &sheet.MaxPage})
        file.integer(*number);
    // rx and ry give references, through which the reader can fill the margin.
    file.single(sheet.Margin.rx());
    file.single(sheet.Margin.ry());
    file.integer(sheet.PageRow);
    file.integer(sheet.Orientation);
    file.text(sheet.Comment);
    file.text(sheet.PosName);
    file.list(sheet.DPages, smallestPage, [&](LabelPage& page) { transfer(file, page, version); });
}

Version readHead(RecordReader& file, bool& isStyle) {
    Version version;
    QString text;
    file.text(text);
    // Letter case doesn't matter. With another tag the version is not read and stays at 1.1, so
    // callers must look at isStyle first.
    isStyle = text.compare(tag, Qt::CaseInsensitive) == 0;
    if (!isStyle) return version;
    file.word(version.major);
    file.word(version.minor);
    return version;
}

} // namespace

// False means that there is no file at the path or that its ending is not ztd. A file with that
// ending but a wrong head or a newer version throws instead. The body isn't read, so damage in it
// only shows in ReadStyleFile.
bool basDesignFileIO::CheckStyleFile(const QString& path) {
    const QString file = Paths::resolve(path);
    if (!QFile::exists(file) || !file.endsWith(QLatin1String(".ztd"), Qt::CaseInsensitive)) return false;
    const QByteArray content = Paths::readFile(file);
    bool isStyle = false;
    Version version;
    try {
        RecordReader reader(content);
        version = readHead(reader, isStyle);
    } catch (const Failure&) {
        // A head that can't be read counts like a wrong tag. Failures of readFile arise before the
        // try and reach the caller as they are.
        isStyle = false;
    }
    if (!isStyle)
        throw Failure(Failure::InternalError, file + QStringLiteral("はスタイルファイルではありません。"));
    if (version.isNewer())
        throw Failure(
            Failure::InternalError,
            QStringLiteral("このファイルは、現在使用しているシステムより新しいシステムで作成されている"
                           "ので読み込めません。"));
    return true;
}

LabelStyle basDesignFileIO::ReadStyleFile(const QString& path) {
    const QString file = Paths::resolve(path);
    const QByteArray content = Paths::readFile(file);
    try {
        return decode(content);
    } catch (const Failure& failure) {
        // decode knows only the bytes, so the path is added here; the number of the failure is
        // kept.
        throw Failure(failure.number(), failure.description() + u'\n' + file);
    }
}

void basDesignFileIO::WriteStyleFile(const QString& path, const LabelStyle& style) {
    // encode is done before writeFile starts, so a failure in it leaves an existing file as it
    // was.
    Paths::writeFile(Paths::resolve(path), encode(style));
}

LabelStyle basDesignFileIO::decode(const QByteArray& content) {
    LabelStyle style;
    RecordReader file(content);
    bool isStyle = false;
    const Version version = readHead(file, isStyle);
    // Comes before any other field, as the layout of the sheets depends on the version.
    if (!isStyle || version.isNewer()) RecordReader::throwDamaged();
    file.integer(style.LabelKind);
    transfer(file, style.data);

    QStringList names;
    int count = 0;
    file.integer(count);
    file.texts(names);
    // The number of sheets is in the file twice, here and as the length of the names. If they
    // disagree, it is unclear how many sheets follow.
    if (count != names.size()) RecordReader::throwDamaged();
    for (const QString& name : names) {
        LabelSheet sheet;
        transfer(file, sheet, version);
        // Keeps the rule that a sheet has at least one page, which a file may break.
        if (sheet.DPages.isEmpty()) sheet.DPages.append(LabelPage());
        // The name in the list wins over the one inside the sheet, unless it is empty.
        if (!name.isEmpty()) sheet.Name = name;
        style.sheets.append(sheet);
    }
    // Bytes left over mean that the file isn't laid out as it was read, even if no field failed.
    if (!file.atEnd()) RecordReader::throwDamaged();
    return style;
}

QByteArray basDesignFileIO::encode(const LabelStyle& original, QStringList* lacking) {
    // A copy, because the transfer templates take fields by reference and rebuild some of them,
    // such as dates and addresses, even when writing.
    LabelStyle style = original;
    QByteArray content;
    RecordWriter file(content);
    // The default is 1.1, so a style that came from an older file is saved in the current layout.
    const Version version;
    file.text(tag);
    file.word(version.major);
    file.word(version.minor);
    file.integer(style.LabelKind);
    transfer(file, style.data);
    QStringList names;
    for (const LabelSheet& sheet : style.sheets)
        names << sheet.Name;
    file.integer(int(names.size()));
    file.texts(names);
    for (LabelSheet& sheet : style.sheets)
        transfer(file, sheet, version);
    // Optional: WriteStyleFile passes no list and so doesn't learn what the writer found lacking.
    if (lacking) *lacking = file.lacking();
    return content;
}
