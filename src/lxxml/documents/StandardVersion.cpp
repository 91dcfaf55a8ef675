/*
 * Finds the medium in a chosen folder, reads the heads of its index, photo and drawing files, and
 * has StandardRules set the codes from what they say. The same readers serve a second task:
 * comparing the job and photo list of one folder with those of others. They share one loop that
 * records the document type and hands over the root's children, and a text reader that fills only
 * fields still empty. Files read earlier therefore win, and the index is read before the photos.
 */
#include "StandardVersion.h"

#include "BuildingTexts.h"
#include "BuildingWorks.h"
#include "Dates.h"
#include "FileAccess.h"
#include "Paths.h"
#include "StandardRules.h"
#include "Text.h"
#include "Xml.h"
#include "basFileIO.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QRegularExpression>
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
    // Without a readable file the type stays as it was, so a missing file needs no test by the
    // caller.
    if (path.isEmpty() || !FileAccess::openPlain(file)) return;
    // At most 262144 bytes are parsed. A longer file breaks off inside an element, which the
    // reader takes as an error, and that ends the loops below.
    QXmlStreamReader xml(Xml::decode(file.read(headSize)));
    while (!xml.atEnd() && !xml.isStartElement()) {
        xml.readNext();
        // Only a DTD named by a system identifier alone counts. Its case is evened out because
        // StandardRules compares exactly.
        if (xml.isDTD() && xml.dtdPublicId().isEmpty() && !xml.dtdSystemId().isEmpty())
            type = {xml.dtdName().toString().toLower(), xml.dtdSystemId().toString().toUpper()};
    }
    // Without such a DTD the root's name and version are kept, and the empty dtd tells
    // StandardRules to complete the type.
    if (type.dtd.isEmpty())
        type = {xml.name().toString().toLower(), {}, xml.attributes().value("DTD_version").toString()};
    while (xml.readNextStartElement() && child(xml)) {
    }
}

using Targets = std::initializer_list<std::pair<QStringView, QString*>>;

// The first text of each name holds. The nested element's are read too.
bool readTexts(QXmlStreamReader& xml, const Targets& targets, QStringView nested = {}) {
    while (xml.readNextStartElement()) {
        // The inner call passes no nested name, so this goes one level deep.
        if (!nested.isEmpty() && xml.name() == nested) {
            readTexts(xml, targets);
            continue;
        }
        QString* target = nullptr;
        for (const auto& [name, text] : targets)
            if (xml.name() == name) target = text;
        // Read even when no target wants it, as this is what moves the reader past the element.
        const QString text =
            Text::toCommonLetters(xml.readElementText(QXmlStreamReader::SkipChildElements)).trimmed();
        // Targets are mostly fields of the medium, so a text from an earlier file or element is
        // not overwritten, while an empty one leaves room for a later text.
        if (target && target->isEmpty()) *target = text;
    }
    return true;
}

bool skip(QXmlStreamReader& xml) {
    xml.skipCurrentElement();
    return true;
}

QString dateText(const QString& text) {
    return Dates::format(Dates::parseWritten(text), "yyyy/mm/dd");
}

QString indexIn(const QString& folder) {
    // The order is the precedence when several index files lie in one folder.
    for (const char* name : {"INDEX_C.XML", "INDEX_EC.XML", "INDEX_MC.XML", "INDEX_D.XML", "INDEX_ED.XML",
                             "INDEX_MD.XML", "PHOTO_JH.XML"})
        if (const QString path = fileIn(folder, name); !path.isEmpty()) return path;
    return {};
}

QString photoFileIn(const QString& folder) {
    const QString path = fileIn(folder, "PHOTO.XML");
    return path.isEmpty() ? fileIn(folder, "PHOTO/PHOTO.XML") : path;
}

bool isMedium(const QString& folder) {
    return !indexIn(folder).isEmpty() || !photoFileIn(folder).isEmpty();
}

// Photos that have lost their management file.
bool hasNumberedPhotos(const QString& medium) {
    // P, seven digits and .JPG in either case: p0000001.jpg counts, P000001.JPG with six digits
    // does not.
    static const QRegularExpression numbered("^P\\d{7}\\.JPG$", QRegularExpression::CaseInsensitiveOption);
    const QDir photos(Paths::resolve(medium + "/PHOTO/PIC"));
    return !photos.entryList(QDir::Files | QDir::NoSymLinks).filter(numbered).isEmpty();
}

} // namespace

// False means that the folder does not exist, that it holds several media, which HasSeveral then
// tells, or that nothing known was found in it. Results of an earlier call are cleared first.
bool StandardVersion::GetVersion(const QString& path) {
    *this = {};
    m_folder = basFileIO::RemoveBackslash(Paths::toNative(path));
    if (!QFileInfo::exists(m_folder)) return false;
    // If the PHOTO folder itself was chosen, the medium is the folder above, but only when the
    // photo list or numbered photos confirm it.
    if (basFileIO::GetFileName(m_folder).compare(u"PHOTO", Qt::CaseInsensitive) == 0) {
        const QString above = basFileIO::GetParentPath(m_folder);
        if (!fileIn(m_folder, "PHOTO.XML").isEmpty() || hasNumberedPhotos(above)) m_folder = above;
    }
    if (!isMedium(m_folder) && !hasNumberedPhotos(m_folder)) {
        const QStringList media = MediaFinder::mediaIn(m_folder, isMedium);
        // With no medium below, the folder may still hold building works, which fill this object
        // themselves and skip the steps below.
        if (media.isEmpty()) return QFileInfo(m_folder).isDir() && BuildingWorks::detect(m_folder, *this);
        HasSeveral = media.size() > 1;
        if (HasSeveral) return false;
        m_folder = media[0];
    }

    RootFile = indexIn(m_folder);
    if (RootFile.isEmpty()) {
        PhotoFile = photoFileIn(m_folder);
        // The path is set though no file is there: its folder is still searched for a DTD, and the
        // equal RootFile marks the index as lost.
        if (PhotoFile.isEmpty()) PhotoFile = m_folder + "/PHOTO/PHOTO.XML";
        RootFile = PhotoFile;
    } else {
        PhotoFile = fileIn(m_folder, "PHOTO/PHOTO.XML");
        // Must come before the drawings, as the root found here decides which drawing folders are
        // read.
        readManagement(RootFile);
        if (m_index.root == u"constdata") {
            readDrawings(fileIn(m_folder, "DRAWINGS/DRAWINGS.XML"), DrawingS);
            readDrawings(fileIn(m_folder, "DRAWINGF/DRAWINGF.XML"), DrawingF);
        } else if (m_index.root == u"gyomudata") {
            readDrawings(fileIn(m_folder, "DRAWING/DRAWING.XML"), Drawing);
        }
    }
    readPhotos(PhotoFile);
    // Has to precede the rules, which parse the start date to tell the older supplement.
    for (QString* date : {&KokiBegin, &KokiEnd})
        *date = dateText(*date);
    StandardRules::apply(*this);
    return true;
}

// Only the number and name of the job whose files lie in the folder.
void StandardVersion::readJob(const QString& files) {
    readManagement(indexIn(basFileIO::GetParentPath(files)));
    const auto isKnown = [this] { return !KojiNumber.isEmpty() || !KojiName.isEmpty(); };
    // Each further source is read only while both number and name are empty, so they are not mixed
    // from two sources.
    if (!isKnown()) readPhotos(fileIn(files, "PHOTO.XML"));
    if (!isKnown()) BuildingWorks::readTexts(files, *this);
}

// Identifies a delivery by the SHA-1 of its photo list, the first PHOTO*.XML by name or else a
// building list. The result is empty when there is no list or it cannot be read.
QByteArray StandardVersion::DeliveryOf(const QString& files) {
    const QStringList lists = QDir(files).entryList({"PHOTO*.XML"}, QDir::Files, QDir::Name);
    const QString list = lists.isEmpty() ? BuildingTexts::find(files, BuildingTexts::List::Photos)
                                         : files + '/' + lists.first();
    if (list.isEmpty()) return {};
    QFile file(list);
    QCryptographicHash hash(QCryptographicHash::Sha1);
    return FileAccess::openPlain(file) && hash.addData(&file) ? hash.result() : QByteArray();
}

MediaFinder::OtherJob StandardVersion::OtherJobsThan(const QString& files) {
    StandardVersion own;
    own.readJob(files);
    // The own job and list are read once and captured by value, so the returned function can
    // outlive this call.
    return [own, ownList = DeliveryOf(files)](const QString& folder) {
        StandardVersion other;
        other.readJob(folder);
        const auto differ = [](const QString& a, const QString& b) {
            // A missing value proves nothing; only two filled ones can differ.
            return !a.isEmpty() && !b.isEmpty() && a != b;
        };
        if (differ(own.KojiNumber, other.KojiNumber) || differ(own.KojiName, other.KojiName))
            return MediaFinder::Other{other.KojiName.isEmpty() ? other.KojiNumber : other.KojiName};
        const QByteArray list = DeliveryOf(folder);
        // An empty or unreadable count becomes 0 and so means one medium. Count 3 with number 2
        // gives 2; count 1 gives 0.
        const bool isOne = Text::toNarrow(other.MediaCount).toInt() < 2; // whatever its number is
        return MediaFinder::Other{{},
                                  ownList.isEmpty() || list == ownList ? QByteArray() : list,
                                  isOne ? 0 : Text::toNarrow(other.MediaNumber).toInt()};
    };
}

bool StandardVersion::readWorks(QXmlStreamReader& xml) {
    // The fields may stand directly in the element or one level down in 工事件名等, and both are read.
    return readTexts(xml,
                     {{u"工事番号", &KojiNumber},
                      {u"工事名称", &KojiName},
                      {u"工期開始日", &KokiBegin},
                      {u"工期終了日", &KokiEnd}},
                     u"工事件名等");
}

void StandardVersion::readManagement(const QString& path) {
    readChildren(path, m_index, [this](QXmlStreamReader& xml) {
        if (xml.name() == u"基礎情報")
            return readTexts(xml, {{u"適用要領基準", &StandardName},
                                   {u"メディア番号", &MediaNumber},
                                   {u"メディア総枚数", &MediaCount},
                                   {u"工事番号", &KojiNumber}, // in later editions
                                   {u"工事名称", &KojiName},
                                   {u"業務名称", &KojiName}});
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
        // The first photo record ends the reading, so the general data is taken only from what
        // stands before it.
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
        // For other drawing lists the document type, already recorded by now, is enough. Only the
        // DRAW_B01.DTD list goes on, adding each drawing's kind to the two scores that choose the
        // photo code.
        if (kind != DrawingF || m_drawings[kind].dtd != u"DRAW_B01.DTD") return false;
        QString text;
        readTexts(xml, {{u"図面種類", &text}});
        BuildingWorks::scoreDrawing(text, m_architecture, m_equipment);
        return true;
    });
}
