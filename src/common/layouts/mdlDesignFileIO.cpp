#include "mdlDesignFileIO.h"

#include "Failure.h"
#include "Paths.h"
#include "RecordFile.h"

#include <QFile>

#include <cerrno>

namespace {

constexpr int smallestSheet = 42;
constexpr int smallestPage = 32;

// What the records hold. "File" is a RecordReader or a RecordWriter.

template <typename File>
void transfer(File& file, CPhotoPrintStyle& box) {
    for (int* edge : {&box.Left, &box.Top, &box.Right, &box.Bottom})
        file.integer(*edge);
}

template <typename File>
void transfer(File& file, CCOMPrintStyle& box) {
    transfer(file, static_cast<CPhotoPrintStyle&>(box));
    file.integer(box.PhotoIndex);
}

template <typename File>
void transfer(File& file, CDesignPage& page) {
    QString unused;
    for (int* number : {&page.PhtNum, &page.ComNum, &page.BeenNum})
        file.integer(*number);
    file.text(unused);
    file.filler(12);
    const auto box = [&](auto& each) { transfer(file, each); };
    file.list(page.Photos, sizeof(CPhotoPrintStyle), box);
    file.list(page.Coms, sizeof(CCOMPrintStyle), box);
    file.list(page.Beens, sizeof(CBeenPrintStyle), box);
}

template <typename File>
void transfer(File& file, CDesignSheet& sheet) {
    file.text(sheet.ShtName);
    file.text(sheet.Name);
    for (int* number : {&sheet.SizeNo, &sheet.Size.cx, &sheet.Size.cy})
        file.integer(*number);
    file.filler(4);
    for (int margin : {720, 720, 720, 720}) // nothing reads them
        file.integer(margin);
    file.integer(sheet.Orientation);
    file.list(sheet.DPages, smallestPage, [&](CDesignPage& page) { transfer(file, page); });
}

} // namespace

CDesignSheets mdlDesignFileIO::decode(const QByteArray& content) {
    CDesignSheets sheets;
    if (content.isEmpty()) return sheets;
    RecordReader file(content);
    file.filler(8); // the tag "LX", a version and a reserved word
    int count = 0;
    file.integer(count);
    file.require(count, smallestSheet);
    QStringList keys, names; // the names stand with the layouts as well
    file.texts(keys);
    file.texts(names);
    for (int i = 0; i < count; ++i) {
        CDesignSheet sheet;
        transfer(file, sheet);
        if (!keys.value(i).isEmpty()) sheet.Name = keys[i]; // the list holds where the two differ
        sheets.append(sheet);
    }
    return sheets;
}

QByteArray mdlDesignFileIO::encode(const CDesignSheets& sheets) {
    QByteArray content;
    RecordWriter file(content);
    file.text(QStringLiteral("LX"));
    file.word(1);
    file.word(0);
    file.integer(int(sheets.size()));
    QStringList keys, names;
    for (const CDesignSheet& sheet : sheets) {
        keys << sheet.Name;
        names << sheet.ShtName;
    }
    file.texts(keys);
    file.texts(names);
    for (CDesignSheet sheet : sheets)
        transfer(file, sheet);
    return content;
}

CDesignSheets mdlDesignFileIO::LoadLayoutFile(const QString& path) {
    QFile file(Paths::resolve(path));
    if (!file.exists()) return {};
    if (!file.open(QFile::ReadOnly)) throw Failure::fromErrno(errno, file.fileName());
    const QByteArray content = file.readAll();
    if (file.error() != QFile::NoError) throw Failure(Failure::DeviceError, file.errorString());
    try {
        return decode(content);
    } catch (const Failure& failure) {
        throw Failure(failure.number(), failure.description() + u'\n' + file.fileName());
    }
}

void mdlDesignFileIO::SaveLayoutFile(const QString& path, const CDesignSheets& sheets) {
    const QString target = Paths::resolve(path);
    if (!sheets.isEmpty()) {
        Paths::writeFile(target, encode(sheets));
    } else if (QFile::exists(target) && !QFile::remove(target)) {
        throw Failure::fromErrno(errno, target);
    }
}
