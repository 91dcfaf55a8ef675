// The library LXMNINF8.
#include "LXMNINF8.h"

#include "Codes.h"
#include "ComponentRegistry.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "Standards.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "frmGyomuInfo2.h"
#include "frmGyomuInfo3.h"
#include "frmKojiInfoC2.h"
#include "frmKojiInfoC3.h"
#include "frmKojiInfoP.h"
#include "mdlLXDB.h"

#include <QWidget>

namespace {

// The one way the table below builds its editors; Editor needs a constructor that takes just the
// owner.
template <class Editor>
std::unique_ptr<RecordEditor> make(QWidget* owner) {
    return std::make_unique<Editor>(owner);
}

// Which editor serves a standard: the first row whose code fits.
struct EditorChoice {
    // A pointer to the member, so that one loop can test IndexC, IndexD and Photo alike.
    int StandardSettings::*code;
    Codes values;
    std::unique_ptr<RecordEditor> (*make)(QWidget* owner);
};
// Tried from the top, so the order decides: a standard whose IndexC fits one of the first two rows
// gets that row's editor even when its Photo code would fit a later one.
constexpr EditorChoice choices[] = {
    {&StandardSettings::IndexC, WorksCodes::older, make<frmKojiInfoC2>},
    {&StandardSettings::IndexC, WorksCodes::since2004, make<frmKojiInfoC3>},
    {&StandardSettings::IndexD, EngagementCodes::since2004, make<frmGyomuInfo3>},
    {&StandardSettings::IndexD, EngagementCodes::older, make<frmGyomuInfo2>},
    {&StandardSettings::Photo, codes(1, 2) | PhotoCodes::buildings, make<frmKojiInfoP>},
    {&StandardSettings::Photo, PhotoCodes::motorways, make<frmKojiInfoC2>},
};

// Forms know a photo standard that rules the whole medium by the works code that the list of standards gives
// it.
int ruleTypeOf(const EditorChoice& choice, const StandardSettings& standard) {
    if (choice.code != &StandardSettings::Photo) return standard.*choice.code;
    // Without a setting in the list, the standard's own IndexC has to do.
    const Standards::Setting* setting = Standards::settingOf(standard);
    return setting ? setting->indexC : standard.IndexC;
}

const QString title = "管理情報の表示";

// Gives null when no row fits, after telling the user, so the caller just stops. The editor comes
// back with its rule type set, which means laid out and loaded: modes and cursor position can only
// be set after that.
std::unique_ptr<RecordEditor> createEditor(const StandardSettings& standard, QWidget* owner) {
    for (const EditorChoice& choice : choices) {
        if (!includes(choice.values, standard.*choice.code)) continue;
        std::unique_ptr<RecordEditor> editor = choice.make(owner);
        editor->setRuleType(ruleTypeOf(choice, standard));
        return editor;
    }
    const QString name = mdlLXDB.GetStandardName();
    Messages::warn(owner,
                   (name.isEmpty() ? "適用している要領・基準(案)" : "「" + name + "」") +
                       "の管理情報は、このバージョンでは編集できません。",
                   title);
    return nullptr;
}

class Info final : public LXMNINF8::Info {
public:
    Info() { mdlLXDB.InitializeDatabase(); }
    ~Info() override { mdlLXDB.CloseAllDatabases(); }

    // The result is 0 whatever happened. The project database is closed on both paths, also when
    // opening it failed.
    int Show(QWidget* owner, int cursorPos, int, int) override {
        if (basErrTrap::reported([&] { return mdlLXDB.OpenProjectFile(DataFile); }))
            edit(owner, cursorPos);
        else if (!basFileExist::FileExists(DataFile)) // other causes have been told
            Messages::warn(owner, "ファイルが見つかりません。\r\n" + DataFile, title);
        mdlLXDB.CloseProjectDatabase(false);
        return 0;
    }

private:
    void edit(QWidget* owner, int cursorPos) {
        const StandardSettings standard = mdlLXDB.GetStandardSettings();
        if (const QString need = Standards::choiceNeeded(standard); !need.isEmpty())
            return Messages::warn(owner, need, title);
        const std::unique_ptr<RecordEditor> editor = createEditor(standard, owner);
        if (!editor) return;
        // Either of these two brings the portal mode; otherwise a PortalFlags other than 0 makes
        // the record read-only, and 0 locks nothing.
        if (IsPortal() || IsVorn())
            editor->setIsPortal(true);
        else
            editor->setReadOnly(PortalFlags != 0);
        // Comes on top of the mode set above, so that a project that can only be read also locks
        // what the portal mode leaves open.
        if (mdlLXDB.IsReadOnly()) editor->setReadOnly(true);
        editor->SetFocusPos(cursorPos);
        const PointerDefault pointer;
        editor->exec();
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    // Static, since the span that is returned only points to the table.
    static constexpr ComponentClass classes[] = {{"LXMNINF8.Info", newComponent<Info>}};
    return classes;
}
