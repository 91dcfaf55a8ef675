#include "CheckUnit.h"

#include "CheckINDEX.h"
#include "CheckPHOTO03.h"
#include "CheckPHOTOB1.h"
#include "DeliveryDocuments.h"
#include "Failure.h"
#include "MediaPrompts.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "Standards.h"
#include "basFileExist.h"
#include "basFileIO.h"

#include <algorithm>

bool CheckUnit::CheckStart(Progress& progress) {
    const PointerHourglass hourglass;
    MediaPrompts nobody;
    if (!Prompts) Prompts = &nobody;
    Watcher = &progress;
    bool isDone = false;
    try {
        isDone = runChecks();
    } catch (const std::exception& failure) {
        add(ElementRule::Error, QString("チェックを続けることができませんでした。(%1)").arg(failure.what()),
            CheckList::Index, 0, {});
    }
    if (Prompts == &nobody) Prompts = nullptr;
    Watcher = nullptr;
    return isDone && !AbortFlag();
}

bool CheckUnit::runChecks() {
    const DeliveryDocuments documents = DeliveryDocuments::of(
        {.IndexC = StandardTypeIndexC, .IndexD = StandardTypeIndexD, .Photo = StandardTypePhoto});
    // Their photos may also lie beside an index file, which no check knows.
    if (documents.isBuildingWorks && !basFileExist::FileExists(PathIndex))
        return CheckPHOTOB1(PathIndex, *this).Check();
    const auto check = [this](const DocumentFile& file, const QString& path) {
        return CheckINDEX(file.kind, file.code, path, *this).Check();
    };

    bool isDone = true;
    const bool isIndexTold = DocumentTable::root(documents.index);
    const bool isIndexLost = documents.index && PathIndex == PathPhoto; // a medium may have photos alone
    const QString medium =
        basFileIO::GetParentPath(isIndexLost ? basFileIO::GetParentPath(PathPhoto) : PathIndex);
    if (isIndexTold)
        isDone = check(documents.index, isIndexLost ? medium + '/' + documents.index.name : PathIndex);
    else if (PathIndex != PathPhoto)
        isDone = !isUnchecked(PathIndex, CheckList::Index);
    HasIndex = !documents.photoTellsWorks || !isDone; // or it is lost
    if (documents.supplement && !AbortFlag())
        isDone &= check(documents.supplement, medium + '/' + documents.supplement.name);

    // An index file without a folder for photos is no fault.
    const bool isPhotoTold = DocumentTable::root(documents.photo);
    PhotoStandards = {documents.upperStandardName};
    if (CheckWizard && StandardTypePhoto == 9) { // photos of 2004 and of 2006
        const StandardSettings older{.IndexC = StandardTypeIndexC, .IndexD = StandardTypeIndexD, .Photo = 5};
        PhotoStandards << DeliveryDocuments::of(older).upperStandardName;
    }
    // A photo standard holds for all kinds of works, and calls itself by the civil ones.
    for (const QString& name : QStringList(PhotoStandards))
        PhotoStandards << QString(name).replace("電通", "土木").replace("機械", "土木");
    if (isIndexTold && isPhotoTold && CheckWizard) judgeChoice();
    if (!isPhotoTold)
        isDone &= !isUnchecked(PathPhoto, CheckList::Photos);
    else if (!AbortFlag() && (HasPhotos || basFileExist::FileExists(PathPhoto))) {
        const QString missing = basFileIO::GetParentPath(PathIndex) + "/PHOTO/PHOTO.XML";
        isDone &= CheckPHOTO03(StandardTypePhoto, PathPhoto.isEmpty() ? missing : PathPhoto, *this).Check();
    }

    if (isIndexTold || isPhotoTold || !isDone) return isDone;
    add(ElementRule::Error, "チェックできる管理ファイルが見つかりません。", CheckList::Index, 0, {});
    return false;
}

// Of an index standard and a photo standard only some go together.
void CheckUnit::judgeChoice() {
    const auto isChosen = [this](const Standards::Setting& choice) {
        return choice.photo == StandardTypePhoto &&
               (choice.isEngagement() ? choice.indexD == StandardTypeIndexD
                                      : choice.indexC == StandardTypeIndexC);
    };
    if (std::ranges::none_of(Standards::settings(), isChosen))
        add(ElementRule::Notice,
            "写真管理ファイルの要領・基準が、工事・業務の管理ファイルのものと合っていません。",
            CheckList::Photos, 0, {basFileIO::GetFileName(PathPhoto)});
}

// A file of a standard that no check knows would otherwise pass for a good one, and so would photos that have
// lost theirs.
bool CheckUnit::isUnchecked(const QString& path, CheckList list) {
    const QString file = basFileIO::GetFileName(path);
    if (!basFileExist::FileExists(path)) {
        const bool isLost = list == CheckList::Photos && !path.isEmpty();
        if (isLost) addFileError(Failure::FileNotFound, "ファイルが見つかりません。", list, {file});
        return isLost;
    }
    const DeliveredDocument document(Paths::resolve(path));
    if (!document.error().isEmpty())
        addFileError(Failure::InvalidCall, document.error(), list,
                     {file, document.line(), document.column()});
    else
        add(ElementRule::Error,
            QString("適用している要領・基準に対応していないため、チェックしていません。(%1, DTD '%2')")
                .arg(file, document.dtd),
            list, 0, {file, document.dtdLine, 1});
    return true;
}
