// The one way to an object of another library: a factory for each public class. A lost registration is
// mended from the library's file on the way.
#pragma once

#include "ComponentRegistry.h"

#include <QObject>
#include <QString>

#include <memory>

// Declared in src/components, in a header with the library's name.
namespace LXBAKUP8 {
class Backup;
class BackupData;
class BackupMaster;
class RestoreData;
class RestoreMaster;
} // namespace LXBAKUP8
namespace LXCNVRT8 {
class ConvertKojiV3;
class ConvertKojiV4;
class ConvertMasterV4;
} // namespace LXCNVRT8
namespace LXDSGN8 {
class CLoad_DsgnFile;
}
namespace LXIMGED8 {
class Viewer;
}
namespace LXLABEL8 {
class CDesign;
}
namespace LXMNINF8 {
class Info;
}
namespace LXMSTED8 {
class CMasterEditor;
}
namespace LXPANO8 {
class CreatePanorama;
}
namespace LXPRTSY8 {
class Print;
}
namespace LXUNITE8 {
class Composite;
}
namespace LXXMLC8 {
class DataCheck;
}
namespace LXXMLX8 {
class XMLExport;
class XMLImport;
class XMLCheck;
} // namespace LXXMLX8
namespace LXCMDLG8 {
class OpenFile;
}
namespace LXCMLIB8 {
class StringCtrl;
}
namespace LXFLINF8 {
class FileInfo;
}

namespace mdlCreateObject {

// A new object, or nothing when its library isn't installed. Throws when the library's file is there and
// still can't serve.
std::unique_ptr<QObject> CreateComponent(const QString& progId);
// Whether the library's file lies beside the program: commands that need it stay greyed without it.
bool IsInstalled(const QString& library);
// Whether the class can be created, at once or after its library was registered again. Throws like the above.
bool RepairComponent(const QString& progId);

// Makes (or drops) the records of a library that lies beside the program.
bool RegisterServer(const QString& fileName, bool unregister);
// Renews the records of all libraries of this system. The files that are missing.
QStringList RegisterControls();
// Whether all of them are there and have their records.
bool TestControls();
// For every program as it starts: what an update puts in their place meanwhile doesn't fit an open one.
void LoadControls();

// CreateXMLExport() gives a std::unique_ptr<LXXMLX8::XMLExport>, or nothing.
template <class Class = QObject>
struct Factory {
    const char* progId;

    std::unique_ptr<Class> operator()() const {
        std::unique_ptr<QObject> object = CreateComponent(QLatin1String(progId));
        auto* typed = qobject_cast<Class*>(object.get());
        if (typed) static_cast<void>(object.release());
        return std::unique_ptr<Class>(typed);
    }
};

inline constexpr Factory<LXBAKUP8::Backup> CreateBackup{"LXBAKUP8.Backup"};
inline constexpr Factory<LXBAKUP8::BackupData> CreateBackupData{"LXBAKUP8.BackupData"};
inline constexpr Factory<LXBAKUP8::BackupMaster> CreateBackupMaster{"LXBAKUP8.BackupMaster"};
inline constexpr Factory<LXBAKUP8::RestoreData> CreateRestoreData{"LXBAKUP8.RestoreData"};
inline constexpr Factory<LXBAKUP8::RestoreMaster> CreateRestoreMaster{"LXBAKUP8.RestoreMaster"};
inline constexpr Factory<LXCNVRT8::ConvertKojiV3> CreateConvertKojiV3{"LXCNVRT8.ConvertKojiV3"};
inline constexpr Factory<LXCNVRT8::ConvertKojiV4> CreateConvertKojiV4{"LXCNVRT8.ConvertKojiV4"};
inline constexpr Factory<LXCNVRT8::ConvertMasterV4> CreateConvertMasterV4{"LXCNVRT8.ConvertMasterV4"};
inline constexpr Factory<LXDSGN8::CLoad_DsgnFile> CreateLoadDsgnFile{"LXDSGN8.CLoad_DsgnFile"};
inline constexpr Factory<LXLABEL8::CDesign> CreateLabelDesign{"LXLABEL8.CDesign"};
inline constexpr Factory<LXMNINF8::Info> CreateManageInfo{"LXMNINF8.Info"};
inline constexpr Factory<LXMSTED8::CMasterEditor> CreateMasterEditor{"LXMSTED8.CMasterEditor"};
inline constexpr Factory<LXPRTSY8::Print> CreatePrintSystem{"LXPRTSY8.Print"};
inline constexpr Factory<LXUNITE8::Composite> CreateComposite{"LXUNITE8.Composite"};
inline constexpr Factory<LXXMLX8::XMLExport> CreateXMLExport{"LXXMLX8.XMLExport"};
inline constexpr Factory<LXXMLX8::XMLImport> CreateXMLImport{"LXXMLX8.XMLImport"};
inline constexpr Factory<LXXMLX8::XMLCheck> CreateXMLCheck{"LXXMLX8.XMLCheck"};
inline constexpr Factory<LXXMLC8::DataCheck> CreateDataCheck{"LXXMLC8.DataCheck"};
inline constexpr Factory<LXCMDLG8::OpenFile> CreateOpenFile{"LXCMDLG8.OpenFile"};
inline constexpr Factory<LXCMLIB8::StringCtrl> CreateStringCtrl{"LXCMLIB8.StringCtrl"};
inline constexpr Factory<LXFLINF8::FileInfo> CreateFileInfo{"LXFLINF8.FileInfo"};
inline constexpr Factory<LXIMGED8::Viewer> CreateImageViewer{"LXIMGED8.Viewer"};
inline constexpr Factory<LXPANO8::CreatePanorama> CreatePanoramaMaker{"LXPANO8.CreatePanorama"};

// Classes of other products, which may not be installed.
inline constexpr Factory<> CreateSelectSrds{"LXSRDS8.CSelectSrds"};
inline constexpr Factory<> CreateKojiSel{"LXSRNK8.CKojiSel"};
inline constexpr Factory<> CreateDataSel{"LXSRNK8.CDataSel"};
inline constexpr Factory<> CreateSXFConverter{"LXSXFCV8.CSXFCNV"};
inline constexpr Factory<> CreateTVDrawBeans{"TVDRAWF3.Beans"};
inline constexpr Factory<> CreateZtDrawBeans{"ZtdrawLibK.Beans"};

} // namespace mdlCreateObject
