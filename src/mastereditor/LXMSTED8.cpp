// The library LXMSTED8.
#include "LXMSTED8.h"

#include "ComponentRegistry.h"
#include "Failure.h"
#include "Messages.h"
#include "frmCSVReadOption.h"
#include "frmCandidate.h"
#include "frmDKMaster.h"
#include "frmKSSMaster.h"

#include <algorithm>

namespace {

// What ShowMaster returns for success; its other result is 0.
constexpr int True = -1;

// Keeps up to three master databases open between calls and shows the editor that belongs to a
// master number. Each database has its own open, close and editable methods, and ShowMaster
// returns 0 when the one it needs isn't open.
class MasterEditor final : public LXMSTED8::CMasterEditor {
public:
    bool OpenKojiInfo(const QString& fileName) override { return open(m_kojiInfo, fileName); }
    void CloseKojiInfo() override { m_kojiInfo.close(); }
    bool EditableKojiInfo() const override { return m_kojiInfo.isOpen(); }
    bool OpenPicInfo(const QString& fileName) override { return open(m_picInfo, fileName); }
    void ClosePicInfo() override { m_picInfo.close(); }
    bool EditablePicInfo() const override { return m_picInfo.isOpen(); }
    bool OpenFolder(const QString& fileName) override { return open(m_folder, fileName); }
    void CloseFolder() override { m_folder.close(); }
    bool EditableFolder() const override { return m_folder.isOpen(); }

    int ShowMaster(QWidget* owner, int MasterNo, int lParam, const QString& sParam1, const QString& sParam2,
                   const QString& sParam3) override {
        if (!owner) return 0;
        switch (MasterNo) {
        case LXMSTED8::JobWords:
        case LXMSTED8::PhotoWords:
            // The words of photos are needed in either case; the database of jobs may be missing
            // only where Portal is set.
            return m_picInfo && (m_kojiInfo || Portal) ? editWords(owner, MasterNo, lParam) : 0;
        case LXMSTED8::ClassificationFile:
            return TaikeiFile.isEmpty() ? 0 : importClassification(owner);
        case LXMSTED8::WorkTypes: {
            if (!m_folder || Portal) return 0;
            frmKSSMaster editor(m_folder, owner);
            // The caller counts levels from 1, the editor from 0: 3 becomes 2, and a number
            // outside 1 to 3 opens the first level.
            editor.SetLevel(lParam >= 1 && lParam <= 3 ? lParam - 1 : 0, sParam1, sParam2, sParam3);
            return editor.exec() == QDialog::Accepted ? True : 0;
        }
        case LXMSTED8::PhotoClasses: {
            if (!m_folder || Portal) return 0;
            frmDKMaster editor(m_folder, owner);
            // Only 2 selects the second level; any other number opens the first.
            editor.SetLevel(lParam == 2 ? 1 : 0);
            return editor.exec() == QDialog::Accepted ? True : 0;
        }
        }
        return 0;
    }

private:
    static bool open(Database& master, const QString& fileName) {
        // The old database is given up before the new one is tried. After a failure the member
        // therefore stays closed, and the editable method answers false.
        master.close();
        if (attempt([&] { master = Database::open(fileName, Database::Mode::Exclusive); })) return true;
        Messages::warn(nullptr, "マスタを編集できません。ファイルがないか、ほかで使用されているか、"
                                "読み取り専用です。\n" +
                                    fileName);
        return false;
    }

    int editWords(QWidget* owner, int masterNo, int number) {
        frmCandidate editor(Portal ? Database() : m_kojiInfo, m_picInfo, owner);
        // Where the words of jobs aren't offered, a number means one of the lists of photos.
        const auto list = WordList((Portal ? LXMSTED8::PhotoWords : masterNo) * 100 + number);
        // The list number is the master number times 100 plus the caller's number, so 3 becomes 3
        // above that multiple. The number comes from outside and the cast accepts any value, hence
        // the search: without a match the editor opens with its own choice.
        if (std::ranges::find(WordLists::all(), list, &WordListInfo::list) != WordLists::all().end())
            editor.choose(list);
        editor.exec();
        // However the editor was closed, the answer is True, unlike the folder editors, which
        // report whether they were accepted.
        return True;
    }

    int importClassification(QWidget* owner) {
        frmCSVReadOption window(owner);
        Messages::inform(owner, "表計算ソフト等で作成された CSV ファイルを取り込みます。\r\n",
                         "大系データの読み込み");
        // The order matters: the options are shown only once a file is chosen, and leaving either
        // step returns before anything is imported.
        if (!window.chooseFile() || window.exec() != QDialog::Accepted) return 0;
        return window.UpdateTaikeiData(TaikeiFile) ? True : 0;
    }

    Database m_kojiInfo;
    Database m_picInfo;
    Database m_folder;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    // The table is static because the returned span only refers to it.
    static constexpr ComponentClass classes[] = {{"LXMSTED8.CMasterEditor", newComponent<MasterEditor>}};
    return classes;
}
