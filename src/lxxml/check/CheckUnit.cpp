#include "CheckUnit.h"

#include "CheckINDEX.h"
#include "CheckPHOTO03.h"
#include "Failure.h"
#include "MediaPrompts.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "basFileExist.h"
#include "basFileIO.h"

static bool hasTable(DocumentKind kind, int code) {
    return DocumentTable::root(kind, code) != nullptr;
}

// Works go before engagements.
std::optional<CheckUnit::Part> CheckUnit::indexPart() const {
    if (hasTable(DocumentKind::Works, StandardTypeIndexC))
        return Part{DocumentKind::Works, StandardTypeIndexC};
    if (hasTable(DocumentKind::Engagement, StandardTypeIndexD))
        return Part{DocumentKind::Engagement, StandardTypeIndexD};
    return {};
}

std::optional<CheckUnit::Part> CheckUnit::supplementPart() const {
    if (hasTable(DocumentKind::WorksSupplement, StandardTypeIndexC))
        return Part{DocumentKind::WorksSupplement, StandardTypeIndexC};
    if (hasTable(DocumentKind::EngagementSupplement, StandardTypeIndexD))
        return Part{DocumentKind::EngagementSupplement, StandardTypeIndexD};
    return {};
}

bool CheckUnit::CheckStart() {
    const PointerHourglass hourglass;
    MediaPrompts nobody;
    if (!Prompts) Prompts = &nobody;
    bool isDone = false;
    try {
        isDone = runChecks();
    } catch (const std::exception& failure) {
        add(ElementRule::Error, QString("チェックを続けることができませんでした。(%1)").arg(failure.what()),
            CheckList::Index, 0, {});
    }
    if (Prompts == &nobody) Prompts = nullptr;
    return isDone && !AbortFlag();
}

bool CheckUnit::runChecks() {
    bool isDone = true;
    const auto index = indexPart();
    if (index)
        isDone = CheckINDEX(index->kind, index->code, PathIndex, *this).Check();
    else if (PathIndex != PathPhoto)
        isDone = !isUnchecked(PathIndex, CheckList::Index);

    if (const auto part = supplementPart(); part && !AbortFlag()) {
        const QString name = DocumentTable::file(part->kind, part->code).name;
        const QString path = basFileIO::GetParentPath(PathIndex) + '/' + name;
        isDone &= CheckINDEX(part->kind, part->code, path, *this).Check();
    }

    // An index file without a folder for photos is no fault.
    const bool isPhotoTold = hasTable(DocumentKind::Photo, StandardTypePhoto);
    if (!isPhotoTold)
        isDone &= !isUnchecked(PathPhoto, CheckList::Photos);
    else if (!AbortFlag() && (HasPhotos || basFileExist::FileExists(PathPhoto)))
        isDone &=
            CheckPHOTO03(StandardTypePhoto, PathPhoto.isEmpty() ? "PHOTO.XML" : PathPhoto, *this).Check();

    if (index || isPhotoTold || !isDone) return isDone;
    add(ElementRule::Error, "チェックできる管理ファイルが見つかりません。", CheckList::Index, 0, {});
    return false;
}

// A file of a standard that no check knows would otherwise pass for a good one.
bool CheckUnit::isUnchecked(const QString& path, CheckList list) {
    if (!basFileExist::FileExists(path)) return false;
    const CheckedDocument document(Paths::resolve(path));
    const QString file = basFileIO::GetFileName(path);
    add(ElementRule::Error,
        QString("適用している要領・基準に対応していないため、チェックしていません。(%1, DTD '%2')")
            .arg(file, document.dtd),
        list, 0, {file, document.dtdLine, 1});
    return true;
}
