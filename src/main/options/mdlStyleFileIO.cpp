/*
 * Runs a dialog that holds a layout picker and answers the picker's requests to create, edit or
 * delete a layout. Creating and editing fill in an editor and, once it has opened, hand it to an
 * Editing object, which hides the dialog until the editor closes. Whichever way the layouts may
 * have changed, the picker's list is read again and optionsChanged is emitted, so that open pages
 * can follow.
 */
#include "mdlStyleFileIO.h"

#include "JobSession.h"
#include "LXDSGN8.h"
#include "LayoutPicker.h"
#include "Messages.h"
#include "Options.h"
#include "WindowAside.h"
#include "basErrTrap.h"
#include "frmCreateLayout.h"
#include "mdlCreateObject.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6App.h"

#include <QEventLoop>

#include <optional>

namespace {

// For as long as the layout editor is open.
class Editing : public QObject {
public:
    // Owned by the picker as its QObject parent, so it can't outlive the dialog it has to bring
    // back. In the normal case it deletes itself in finish().
    Editing(std::unique_ptr<LXDSGN8::CLoad_DsgnFile> editor, LayoutPicker* asking, JobSession& session,
            QWidget* mainWindow)
        : QObject(asking),
          m_editor(std::move(editor)),
          m_asking(asking),
          m_session(session),
          m_busy(std::in_place, session) {
        connect(m_editor.get(), &LXDSGN8::CLoad_DsgnFile::Closed, this, &Editing::finish);
        m_asking->window()->hide();
        m_aside.emplace(mainWindow);
    }

private:
    // Brings the main window back before the dialog, so that the dialog is shown and activated
    // last and ends up in front.
    void finish() {
        m_aside.reset();
        m_asking->InitLayoutList();
        m_asking->window()->show();
        m_asking->window()->activateWindow();
        emit m_session.optionsChanged(); // pages that are shown may have the layout
        // Ended here by hand, because the destructor runs only when control is back in the event
        // loop.
        m_busy.reset();
        // The editor that is sending Closed belongs to this object, so deleting at once would
        // destroy the sender during its own signal.
        deleteLater();
    }

    std::unique_ptr<LXDSGN8::CLoad_DsgnFile> m_editor;
    LayoutPicker* m_asking;
    JobSession& m_session;
    std::optional<JobSession::Busy> m_busy; // nothing else is done in the main window meanwhile
    std::optional<WindowAside> m_aside;
};

// Null when the editor can't be created; the callers then give up quietly.
std::unique_ptr<LXDSGN8::CLoad_DsgnFile> newEditor() {
    auto editor = mdlCreateObject::CreateLoadDsgnFile();
    if (!editor) return {};
    editor->StFile = PageLayouts::userFile();
    editor->SamplePic = mdlLX6App::GetAppPath() + "/SAMPLEF.GIF";
    editor->SamplePho = mdlLX6App::GetAppPath() + "/SAMPLEP.JPG";
    return editor;
}

} // namespace

// The connections have the picker as their context and end with it. The session is captured by
// reference and must live as long as the picker.
static void serve(LayoutPicker* asking, JobSession& session, QWidget* mainWindow) {
    QObject::connect(asking, &LayoutPicker::CreateLayout, asking,
                     [=, &session] { mdlStyleFileIO::CreateUserLayout(asking, session, mainWindow); });
    QObject::connect(asking, &LayoutPicker::EditLayout, asking, [=, &session](const QString& key) {
        mdlStyleFileIO::EditUserLayout(asking, session, mainWindow, key);
    });
    QObject::connect(asking, &LayoutPicker::DeleteLayout, asking, [=, &session](const QString& key) {
        if (!mdlStyleFileIO::DeleteUserLayout(asking->window(), key)) return;
        asking->InitLayoutList();
        emit session.optionsChanged();
    });
}

// The dialog's own exec() would end as soon as it is hidden.
int mdlStyleFileIO::exec(QDialog& dialog, LayoutPicker* asking, JobSession& session, QWidget* mainWindow) {
    // Connects anew on each call, so a picker should pass through here once: a second time, each
    // button would do its work twice.
    serve(asking, session, mainWindow);
    QEventLoop loop;
    // Only finished ends the loop, so hiding the dialog while the editor is open leaves exec()
    // waiting.
    QObject::connect(&dialog, &QDialog::finished, &loop, &QEventLoop::quit);
    dialog.setModal(true);
    dialog.show();
    loop.exec();
    return dialog.result();
}

void mdlStyleFileIO::CreateUserLayout(LayoutPicker* asking, JobSession& session, QWidget* mainWindow) {
    const CDesignSheets sheets = PageLayouts::load().user;
    frmCreateLayout dialog(sheets, asking->window());
    if (dialog.exec() != QDialog::Accepted) return;

    auto editor = newEditor();
    if (!editor) return;
    editor->NewFlg = true;
    // Sheets count from 1, and the new one goes behind the last: with three user layouts it gets
    // 4.
    editor->SheetIndex = int(sheets.size()) + 1;
    editor->ShtName = dialog.NewLayoutName();
    editor->ShtSizeIndex = dialog.SizeIndex();
    editor->ShtOrIndex = dialog.Orientation();
    editor->ChohyoType = dialog.LayoutType();
    editor->ComPosi = Options::value(Option::StyleCommentPos);
    // Editing looks after its own lifetime, so the pointer isn't kept. If the editor doesn't open,
    // it is destroyed on return and the dialog was never hidden.
    if (editor->OpenDsng()) new Editing(std::move(editor), asking, session, mainWindow);
}

void mdlStyleFileIO::EditUserLayout(LayoutPicker* asking, JobSession& session, QWidget* mainWindow,
                                    const QString& key) {
    const CDesignSheets sheets = PageLayouts::load().user;
    const CDesignSheet* sheet = sheets.Item(key);
    auto editor = sheet ? newEditor() : nullptr;
    if (!editor) return;
    // Item() points into the list, so the difference is the position from 0: the third sheet gives
    // 2, and the index 3.
    editor->SheetIndex = int(sheet - sheets.constData()) + 1;
    editor->ShtName = sheet->ShtName;
    if (editor->OpenDsng()) new Editing(std::move(editor), asking, session, mainWindow);
}

// Also false when no layout is chosen or an error was reported; the caller refreshes its list only
// on true.
bool mdlStyleFileIO::DeleteUserLayout(QWidget* owner, const QString& key) {
    static const QString title = "レイアウトの削除";
    return basErrTrap::reported([&] {
        CDesignSheets sheets = mdlDesignFileIO::LoadLayoutFile(PageLayouts::userFile());
        const CDesignSheet* sheet = key.isEmpty() ? nullptr : sheets.Item(key);
        if (!sheet) {
            Messages::warn(owner, "削除するレイアウト名を選択してください。", title);
            return false;
        }
        const QString question = QString("'%1' を削除します。よろしいですか?").arg(sheet->ShtName);
        // Read before removeAt(), after which the pointer no longer stands for this sheet.
        const bool isUsual = Options::text(Option::LayoutName) == sheet->Name;
        if (!Messages::ask(owner, question, title, QMessageBox::No, QMessageBox::Warning)) return false;
        sheets.removeAt(sheet - sheets.constData());
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), sheets);
        if (isUsual) { // new albums would begin with a layout that doesn't exist
            Options::store(Option::LayoutID, Options::info(Option::LayoutID).usual);
            Options::store(Option::LayoutName, QString());
        }
        return true;
    });
}
