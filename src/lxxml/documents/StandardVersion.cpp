#include "StandardVersion.h"

#include "BuildingWorks.h"
#include "Dates.h"
#include "MediaFinder.h"
#include "Paths.h"
#include "StandardRules.h"
#include "Xml.h"
#include "basFileIO.h"

#include <QFile>
#include <QFileInfo>
#include <QXmlStreamReader>

#include <functional>

namespace {

const auto& fileIn = MediaFinder::plainFile;

// Photo files are long, and their head tells everything.
constexpr qint64 headSize = 1 << 18;

// Hands over each child of the root, which must be read to its end; false ends the reading. What is broken
// further on is for the check to tell.
template <typename Type>
void readChildren(const QString& path, Type& type, const std::function<bool(QXmlStreamReader&)>& child) {
    QFile file(path);
    if (path.isEmpty() || !file.open(QIODevice::ReadOnly)) return;
    QXmlStreamReader xml(Xml::decode(file.read(headSize)));
    while (!xml.atEnd() && !xml.isStartElement()) {
        xml.readNext();
        if (xml.isDTD() && xml.dtdPublicId().isEmpty() && !xml.dtdSystemId().isEmpty())
            type = {xml.dtdName().toString().toLower(), xml.dtdSystemId().toString().toUpper()};
    }
    while (xml.readNextStartElement() && child(xml)) {
    }
}

using Targets = std::initializer_list<std::pair<QStringView, QString*>>;

// The first text of each name holds. The nested element's are read too.
bool readTexts(QXmlStreamReader& xml, const Targets& targets, QStringView nested = {}) {
    while (xml.readNextStartElement()) {
        if (!nested.isEmpty() && xml.name() == nested) {
            readTexts(xml, targets);
            continue;
        }
        QString* target = nullptr;
        for (const auto& [name, text] : targets)
            if (xml.name() == name) target = text;
        const QString text = xml.readElementText(QXmlStreamReader::SkipChildElements).trimmed();
        if (target && target->isEmpty()) *target = text;
    }
    return true;
}

bool skip(QXmlStreamReader& xml) {
    xml.skipCurrentElement();
    return true;
}

QString dateText(const QString& text) {
    return Dates::format(Dates::parse(text), "yyyy/mm/dd");
}

} // namespace

bool StandardVersion::GetVersion(const QString& path) {
    *this = {};
    QString folder = basFileIO::RemoveBackslash(Paths::toNative(path));
    if (!QFileInfo::exists(folder)) return false;
    if (basFileIO::GetFileName(folder).compare(u"PHOTO", Qt::CaseInsensitive) == 0 &&
        !fileIn(folder, "PHOTO.XML").isEmpty())
        folder = basFileIO::GetParentPath(folder);

    for (const char* name : {"INDEX_C.XML", "INDEX_EC.XML", "INDEX_MC.XML", "INDEX_D.XML", "INDEX_ED.XML",
                             "INDEX_MD.XML", "PHOTO_JH.XML"})
        if (RootFile.isEmpty()) RootFile = fileIn(folder, name);

    if (RootFile.isEmpty()) {
        PhotoFile = fileIn(folder, "PHOTO.XML");
        if (PhotoFile.isEmpty()) PhotoFile = fileIn(folder, "PHOTO/PHOTO.XML");
        if (PhotoFile.isEmpty()) return QFileInfo(folder).isDir() && BuildingWorks::detect(folder, *this);
        RootFile = PhotoFile;
    } else {
        PhotoFile = fileIn(folder, "PHOTO/PHOTO.XML");
        readManagement(RootFile);
        if (m_index.root == u"constdata") {
            readDrawings(fileIn(folder, "DRAWINGS/DRAWINGS.XML"), DrawingS);
            readDrawings(fileIn(folder, "DRAWINGF/DRAWINGF.XML"), DrawingF);
        } else if (m_index.root == u"gyomudata") {
            readDrawings(fileIn(folder, "DRAWING/DRAWING.XML"), Drawing);
        }
    }
    readPhotos(PhotoFile);
    for (QString* date : {&KokiBegin, &KokiEnd})
        *date = dateText(*date);
    StandardRules::apply(*this);
    return true;
}

bool StandardVersion::readWorks(QXmlStreamReader& xml) {
    return readTexts(xml,
                     {{u"工事番号", &KojiNumber},
                      {u"工事名称", &KojiName},
                      {u"工期開始日", &KokiBegin},
                      {u"工期終了日", &KokiEnd}},
                     u"工事件名等");
}

void StandardVersion::readManagement(const QString& path) {
    readChildren(path, m_index, [this](QXmlStreamReader& xml) {
        if (xml.name() == u"基礎情報") return readTexts(xml, {{u"適用要領基準", &StandardName}});
        if (xml.name() == u"ソフトウェア情報") return readTexts(xml, {{u"ソフトウェア名", &SoftwareName}});
        if (xml.name() == u"工事件名等" || xml.name() == u"工事情報") return readWorks(xml);
        if (xml.name() != u"業務件名等") return skip(xml);
        return readTexts(xml, {{u"設計書コード", &KojiNumber},
                               {u"業務名称", &KojiName},
                               {u"履行期間-着手", &KokiBegin},
                               {u"履行期間-完了", &KokiEnd}});
    });
}

void StandardVersion::readPhotos(const QString& path) {
    readChildren(path, m_photo, [this](QXmlStreamReader& xml) {
        if (xml.name() == u"写真情報") return false;
        if (xml.name() == u"ソフトウェア情報") return readTexts(xml, {{u"ソフトウェア名", &SoftwareName}});
        if (xml.name() == u"工事情報") return readWorks(xml);
        if (xml.name() != u"基礎情報") return skip(xml);
        return readTexts(xml, {{u"適用基準", &PhotoStandardName},
                               {u"適用要領基準", &PhotoStandardName},
                               {u"媒体情報予備", &MediaInfo}});
    });
}

void StandardVersion::readDrawings(const QString& path, DrawingKind kind) {
    readChildren(path, m_drawings[kind], [this, kind](QXmlStreamReader& xml) {
        if (xml.name() != u"図面情報") return skip(xml);
        if (kind != DrawingF || m_drawings[kind].dtd != u"DRAW_B01.DTD") return false;
        QString text;
        readTexts(xml, {{u"図面種類", &text}});
        BuildingWorks::scoreDrawing(text, m_architecture, m_equipment);
        return true;
    });
}
