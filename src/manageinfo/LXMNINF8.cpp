// The library LXMNINF8.
#include "LXMNINF8.h"

#include "Codes.h"
#include "ComponentRegistry.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "basFileExist.h"
#include "frmGyomuInfo3.h"
#include "frmKojiInfoC3.h"
#include "mdlLXDB.h"

#include <QWidget>

namespace {

template <class Editor>
std::unique_ptr<RecordEditor> make(QWidget* owner) {
    return std::make_unique<Editor>(owner);
}

// Which editor serves a standard: the first row whose code fits.
struct EditorChoice {
    int StandardSettings::*code;
    Codes values;
    int StandardSettings::*ruleType;
    std::unique_ptr<RecordEditor> (*make)(QWidget* owner);
};
constexpr EditorChoice choices[] = {
    {&StandardSettings::IndexC, codes(6, 7, 10, 11, 16, 18, 19, 20, 21, 22), &StandardSettings::IndexC,
     make<frmKojiInfoC3>},
    {&StandardSettings::IndexD, codes(4, 5, 10, 11, 12, 13, 14, 15, 16, 17), &StandardSettings::IndexD,
     make<frmGyomuInfo3>},
    {&StandardSettings::Photo, codes(12), &StandardSettings::IndexC, make<frmKojiInfoC3>},
};

const QString title = "管理情報の表示";

std::unique_ptr<RecordEditor> createEditor(const StandardSettings& standard, QWidget* owner) {
    for (const EditorChoice& choice : choices) {
        if (!includes(choice.values, standard.*choice.code)) continue;
        std::unique_ptr<RecordEditor> editor = choice.make(owner);
        editor->setRuleType(standard.*choice.ruleType);
        return editor;
    }
    Messages::warn(owner,
                   "「" + mdlLXDB.GetStandardName() + "」の管理情報は、このバージョンでは編集できません。",
                   title);
    return nullptr;
}

class Info final : public LXMNINF8::Info {
public:
    Info() { mdlLXDB.InitializeDatabase(); }
    ~Info() override { mdlLXDB.CloseAllDatabases(); }

    int Show(QWidget* owner, int cursorPos, int, int) override {
        if (mdlLXDB.OpenProjectFile(DataFile))
            edit(owner, cursorPos);
        else if (!basFileExist::FileExists(DataFile)) // other causes have been told
            Messages::warn(owner, "ファイルが見つかりません。\r\n" + DataFile, title);
        mdlLXDB.CloseProjectDatabase(false);
        mdlLXDB.CloseAllDatabases(); // the masters
        return 0;
    }

private:
    void edit(QWidget* owner, int cursorPos) {
        const StandardSettings standard = mdlLXDB.GetStandardSettings();
        if ((standard.IndexC != 0) == (standard.IndexD != 0)) {
            Messages::warn(owner,
                           "適用する要領・基準(案)が確定していません。\r\n"
                           "[ファイル]メニューの[適用する要領・基準(案)の選択]から"
                           "要領・基準(案)を選択してください。 ",
                           title);
            return;
        }
        const std::unique_ptr<RecordEditor> editor = createEditor(standard, owner);
        if (!editor) return;
        if (IsPortal() || IsVorn())
            editor->setIsPortal(true);
        else
            editor->setReadOnly(PortalFlags != 0);
        if (mdlLXDB.IsReadOnly()) editor->setReadOnly(true);
        editor->SetFocusPos(cursorPos);
        const PointerDefault pointer;
        editor->exec();
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXMNINF8.Info", newComponent<Info>}};
    return classes;
}
