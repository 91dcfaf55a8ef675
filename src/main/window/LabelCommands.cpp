// Labels for the discs of the open job.
#include "CommandHandlers.h"
#include "LXLABEL8.h"
#include "Messages.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "WindowAside.h"
#include "basFileIO.h"
#include "frmSelectFileTemplate.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QEvent>
#include <QFileInfo>
#include <QTimer>
#include <QWidget>

#include <optional>

namespace {

enum LabelKind { Works = 1, Engagement = 2 };

// For as long as the label designer is open: the main window waits, and comes back however the designer ends.
class LabelDesigner : public QObject {
public:
    LabelDesigner(std::unique_ptr<LXLABEL8::CDesign> designer, CommandContext& context)
        : QObject(context.window),
          m_designer(std::move(designer)),
          m_main(context.window),
          m_busy(context.session) {
        connect(m_designer.get(), &LXLABEL8::CDesign::AppTerminate, this, &QObject::deleteLater);
        m_main->installEventFilter(this);
        m_designer->Show();
        m_aside.emplace(m_main);
    }
    ~LabelDesigner() override { giveBack(); }

    // The desktop can still close the main window: the designer asks first.
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() != QEvent::Close || !m_busy) return false;
        if (m_designer->Close()) {
            giveBack();
            return false;
        }
        event->ignore();
        return true;
    }

private:
    void giveBack() {
        if (!m_busy) return;
        m_busy.reset();
        m_aside.reset();
        // The second click of a double one, on the closing designer, can leave no window the keyboard.
        QTimer::singleShot(500, m_main, [main = m_main] {
            if (!QApplication::activeWindow()) main->activateWindow();
        });
    }

    std::unique_ptr<LXLABEL8::CDesign> m_designer;
    QWidget* m_main;
    std::optional<JobSession::Busy> m_busy; // nothing else is done with the job meanwhile
    std::optional<WindowAside> m_aside;
};

LabelKind kindOf(const MainState& state) {
    const bool isEngagement = state.hasDesignFile || state.linkMode == LinkMode::HestrelGyomu ||
                              !state.standard || state.standard->IndexD != 0;
    return isEngagement ? Engagement : Works;
}

// Where there is a choice, the user says what the labels begin with. False when he gives up.
bool chooseTemplate(const QString& jobFolder, LabelKind kind, QWidget* owner) {
    const QList<mdlFileTemplate::Template> templates = mdlFileTemplate::GetFileTemplates();
    if (templates.size() < 2) return true;
    frmSelectFileTemplate dialog(templates, owner);
    if (dialog.exec() != QDialog::Accepted) return false;
    const QString file =
        Paths::resolve(jobFolder + (kind == Engagement ? "/Style/GLBLSTL.ZTD" : "/Style/KLBLSTL.ZTD"));
    Paths::requireInside(Paths::resolve(jobFolder), file);
    if (!basFileIO::CreateFolderPath(QFileInfo(file).path())) {
        Messages::warn(owner, "フォルダの作成に失敗しました。", "CD ラベル作成");
        return false;
    }
    Paths::copyFile(dialog.FileTemplate(), file);
    return true;
}

} // namespace

void addLabelCommands(CommandContext& context) {
    if (!mdlCreateObject::IsInstalled("LXLABEL8")) return;
    context.handle("TOOL_LABELPRINT", [&context] {
        const LabelKind kind = kindOf(context.state);
        const QString folder = context.session.database().GetDataFolder();
        if (!chooseTemplate(folder, kind, context.window)) return;
        auto designer = mdlCreateObject::CreateLabelDesign();
        if (!designer) {
            Messages::warn(context.window, "CD ラベル作成機能がインストールされていません。");
            return;
        }
        designer->ShowType = kind;
        designer->CurrentFolder = folder;
        new LabelDesigner(std::move(designer), context);
    });
}
