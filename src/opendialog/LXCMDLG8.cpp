// The library LXCMDLG8.
#include "LXCMDLG8.h"

#include "ComponentRegistry.h"
#include "PhotoFileDialog.h"

namespace {

class OpenFile final : public LXCMDLG8::OpenFile {
public:
    // Cancelling returns 0 and leaves Files and InitDir as they were. After a choice InitDir holds
    // the folder last shown, so the next call on this object opens there.
    int Show(QWidget* owner) override {
        PhotoFileDialog dialog(owner, InitDir, DialogType == WithPictures && ViewStyle != Details);
        if (dialog.exec() != QDialog::Accepted) return 0;
        Files = dialog.chosenFiles();
        InitDir = dialog.directory().absolutePath();
        return !Files.isEmpty();
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXCMDLG8.OpenFile", newComponent<OpenFile>}};
    return classes;
}
