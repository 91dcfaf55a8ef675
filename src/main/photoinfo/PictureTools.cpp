/*
 * Carries out the commands for the picture file of a photo, figure or drawing: open, edit, delete,
 * copy, paste, scan and choose a figure. Files from the dialog, the clipboard, the scanner and the
 * figure collection meet in load, which checks them, settles the format, asks before overwriting
 * and passes them to PhotoFileActions::store. The pane tells which photo and part is meant. update
 * sets which commands are enabled and remembers canEdit, so that the shortcuts can renew that
 * state just before they click.
 */
#include "PictureTools.h"

#include "ClipboardPictures.h"
#include "CommandBars.h"
#include "FileWindows.h"
#include "JobSession.h"
#include "Messages.h"
#include "Options.h"
#include "Paths.h"
#include "PhotoFileActions.h"
#include "PicturePane.h"
#include "PictureView.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ScanTwain.h"
#include "basGetSpecialFolder.h"
#include "basShell.h"
#include "basTempPath.h"
#include "frmSelectClipboardFormat.h"
#include "frmSelectFileType.h"
#include "mdlLX6App.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlLXSrds8EX.h"
#include "mdlTV.h"

#include <QFileInfo>
#include <QShortcut>
#include <QTemporaryDir>

#include <functional>

using PhotoFiles::Form;
using PhotoFiles::Part;

// The open dialog starts in the user's documents folder and later where the last file was chosen.
// IkDisp must exist by now, as it becomes the parent of the shortcuts.
PictureTools::PictureTools(JobSession& session, CommandBars* bars, PicturePane* pictures, QWidget* window)
    : QObject(window),
      m_session(session),
      m_bars(bars),
      m_pictures(pictures),
      m_window(window),
      m_folder(basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL)) {
    connect(pictures, &PicturePane::run, bars, &CommandBars::run);
    // WidgetShortcut makes the keys work only while IkDisp itself has the focus, so that copying
    // and pasting in a text field stay with that field.
    for (const auto& [keys, command] :
         {std::pair(QKeySequence::Copy, "EDIT_COPY"), std::pair(QKeySequence::Paste, "EDIT_PASTE")})
        new QShortcut(
            keys, pictures->IkDisp,
            [this, id = command] {
                update(m_canEdit); // the picture may just have been clicked
                m_bars->click(id);
            },
            Qt::WidgetShortcut);
}

bool PictureTools::isPictureActive() const {
    return m_pictures->IkDisp->hasFocus();
}

// True means that the command was taken here, not that it succeeded: a cancelled dialog counts as
// well. False leaves it to the caller, as with EDIT_COPY while the focus is in a text field: the
// id matches, but the entry is skipped.
bool PictureTools::run(const QString& command) {
    const auto tellNoSystem = [this](const char* text, const char* title) {
        return [=, this] { Messages::warn(m_window, text, title); };
    };
    const struct {
        const char* id;
        std::function<void()> step;
        bool needsFocus = false;
    } commands[] = {
        {"PHOTO_OPEN", [this] { open(); }},
        {"PHOTO_EDIT", [this] { edit(); }},
        {"PHOTO_DELETE", [this] { remove(); }},
        {"EDIT_COPY", [this] { copy(); }, true},
        {"EDIT_PASTE", [this] { paste(false); }, true},
        {"EDIT_SELPASTE", [this] { paste(true); }},
        {"TWAIN", [this] { scan(); }},
        {"DRAWSEL", [this] { chooseFigure(); }},
        {"DRAWNEW", tellNoSystem("作図システムがインストールされていないため豆図の作成 / 編集はできません。",
                                 "略図作成")},
        {"TMKKOJISEL",
         tellNoSystem("タヴレロがインストールされていないため出来形管理工事の選択はできません。",
                      "タヴレロ連携")},
    };
    for (const auto& [id, step, needsFocus] : commands) {
        if (command != id || (needsFocus && !isPictureActive())) continue;
        step();
        return true;
    }
    return false;
}

void PictureTools::update(bool canEdit) {
    m_canEdit = canEdit;
    const QString file = m_pictures->file();
    const bool isPicture = m_pictures->showsPicture();
    const bool canEditFile = canEdit && isPicture && PhotoFileActions::canEdit(file);
    const bool canDelete = canEdit && m_pictures->hasEntry() && m_pictures->place().part != Part::Photo;
    m_pictures->enableFileCommands(canEdit, canEditFile, canDelete);
    m_bars->enable("PHOTO_OPEN EDIT_SELPASTE TWAIN DRAWSEL DRAWNEW TMKKOJISEL", canEdit);
    m_bars->setEnabled("PHOTO_EDIT", canEditFile);
    // Without the focus, the state of copy and paste isn't for this picture to decide and stays as
    // it is. With it, a picture that is shown while canEdit is false gets copy enabled and paste
    // disabled.
    if (!isPictureActive()) return;
    m_bars->setEnabled("EDIT_COPY", isPicture);
    m_bars->setEnabled("EDIT_PASTE", canEdit && !ClipboardPictures::available().isEmpty());
}

// --- one way in ------------------------------------------------------------------------------------------

Form PictureTools::decidedForm(const QString& file) const {
    const Form form = PhotoFiles::formFor(file, m_pictures->place().part);
    if (form != Form::JpegOrTiff) return form;
    // 0 gives JPEG, 1 gives TIFF G4, and any other value asks the user each time.
    const int choice = Options::value(Option::DraFileType);
    return choice == 0 ? Form::Jpeg : choice == 1 ? Form::TiffG4 : frmSelectFileType::choose(m_window);
}

// Returns false when the file is refused or the user declines, else what store reports. isNameless
// is for pictures from the clipboard or the scanner, whose file name isn't one that the user gave;
// store then learns that there is no title.
bool PictureTools::load(const QString& file, bool isNameless) {
    const auto refuse = [this](const char* text) {
        Messages::warn(m_window, text, "ファイル読み込み");
        return false;
    };
    // Taken once, before any dialog, so that the file goes to the place that was meant at the
    // start.
    const PhotoFiles::Place place = m_pictures->place();
    if (!QFileInfo(file).isFile()) return refuse("読み込み元ファイルが存在しません。");
    if (!place.photo) return refuse("対象の写真情報が特定できないため、ファイルは読み込まれません。");
    // This may open a dialog, so it comes after the checks that would make the answer pointless.
    const Form form = decidedForm(file);
    if (form == Form::Unsupported)
        return refuse(
            "ファイル形式が不明かまたはサポートされないファイル形式です。ファイルは読み込みまれません。");

    const char* question =
        form == Form::Unchanged
            ? "参考図を差し替えます。元の参考図がある場合には上書きされますがよろしいですか?"
            : "画像を開きます。元の画像がある場合には上書きされますがよろしいですか?";
    if (m_pictures->showsFile() &&
        !Messages::ask(m_window, question, "確認", QMessageBox::No, QMessageBox::Warning))
        return false;
    return PhotoFileActions::store(m_session, place, {.file = file, .form = form, .hasTitle = !isNameless},
                                   m_window);
}

// --- where files come from -------------------------------------------------------------------------------

static QStringList filtersFor(Part part) {
    QStringList filters{"JPEG 形式 (*.jpg *.jpeg)",     "GIF 形式 (*.gif)", "TIFF 形式 (*.tif *.tiff)",
                        "Windows ビットマップ (*.bmp)", "PNG 形式 (*.png)", "DXF 形式 (*.dxf)"};
    QString pictures = "*.jpg *.jpeg *.gif *.tif *.tiff *.bmp *.png *.dxf";
    if (part != Part::Photo) {
        filters << "SXF STEP / AP202 ファイル (*.p21)"
                << "SXF フィーチャコメント ファイル (*.sfc)";
        pictures += " *.p21 *.sfc";
    }
    // PDF has its own filter but isn't in the pattern of all pictures, so it doesn't show up under
    // the preset filter.
    if (part == Part::Drawing) filters << "PDF 形式 (*.pdf)";
    return filters << QString("すべてのグラフィック ファイル (%1)").arg(pictures) << "すべてのファイル (*)";
}

void PictureTools::open() {
    const QStringList filters = filtersFor(m_pictures->place().part);
    // filtersFor ends with all pictures and then all files, so the preset filter is second to
    // last: position 6 of 8 for a photo, 8 of 10 for a figure, 9 of 11 for a drawing, counted from
    // 0.
    const qsizetype allPictures = filters.size() - 2;
    const QString file = FileWindows::toOpen(m_window, "ファイルを開く", m_folder, filters, allPictures);
    if (file.isEmpty()) return;
    m_folder = QFileInfo(file).path();
    load(file);
}

void PictureTools::paste(bool asksForFormat) {
    QList<ClipboardPictures::Format> formats = ClipboardPictures::available();
    if (formats.isEmpty()) return Messages::warn(m_window, "貼り付け可能な画像がありません。", "貼り付け");
    if (asksForFormat) {
        frmSelectClipboardFormat dialog(m_window);
        dialog.exec();
        const auto format = dialog.SelectFormat();
        if (!format) return;
        // The user's format stands alone: if it can't be saved, no other is tried.
        formats = {*format};
    }
    // Folder and file are deleted when paste ends, so store has to be done with the file by the
    // time load returns.
    const QTemporaryDir folder(basTempPath::GetTempFolder() + "~tmXXXXXX");
    for (const ClipboardPictures::Format& format : formats)
        if (const QString file = ClipboardPictures::saveTo(folder.path(), format); !file.isEmpty()) {
            // The first format that can be saved is the only one loaded, even if load refuses it;
            // going on would ask the user again about the same picture.
            load(file, true);
            return;
        }
    Messages::warn(m_window, "貼り付け可能な画像がありません。", "貼り付け");
}

void PictureTools::scan() {
    ScanTwain scanner;
    // Images count from 1, and only the first is taken, however many were scanned.
    if (scanner.Scan(m_window) && scanner.ImageCount() > 0) load(scanner.ImageFile(1), true);
}

// The collections belong to another maker's system, which has a program to choose from them.
void PictureTools::chooseFigure() {
    const QString chosen = Options::text(Option::DrawFolder);
    const QString folder = chosen.isEmpty() ? mdlLX6App::GetAppPath() : chosen;
    const bool isLatest = QFileInfo::exists(Paths::resolve(folder + "/Srds.dat"));
    if (isLatest && mdlTV::IsAsBuiltSystemInstalled()) {
        const QString figure = mdlLXSrds8EX::SelectDrawingFile(m_window);
        if (QFileInfo(figure).isFile()) load(figure);
        return;
    }
    // Either data file counts as a collection, and the warning then names the missing program.
    // With neither, it points to the folder setting.
    const bool isCollection = isLatest || QFileInfo::exists(Paths::resolve(folder + "/Srds.mdb"));
    Messages::warn(m_window,
                   isCollection ? "タヴレロがインストールされていないため、豆図の選択はできません。"
                                : "豆図集のデータフォルダが正しく選択されていません。 \n"
                                  "[ツール]メニューのオプション（図の設定）にて、タヴレロの　\n"
                                  "構造物集のフォルダを正しく選択してください。 ",
                   "略図選択");
}

// --- what is there already -------------------------------------------------------------------------------

void PictureTools::copy() {
    const PhotoFiles::Place place = m_pictures->place();
    // A photo's rotation is kept in the database, so the copy has to be given it. An empty value
    // becomes 0.
    const int turns =
        place.part == Part::Photo
            ? mdlLXDBPicInfoData::GetColumn(m_session.database(), place.photo, "PicFileRotate").toInt()
            : 0;
    const PointerHourglass hourglass;
    ClipboardPictures::copy(m_pictures->file(), turns);
}

void PictureTools::edit() {
    PhotoFileActions::edit(m_session, m_pictures->place(), m_window);
}

void PictureTools::remove() {
    const PhotoFiles::Place place = m_pictures->place();
    if (place.part == Part::Photo) return;
    const QString what = place.part == Part::Figure ? "豆図" : "参考図";
    const auto agrees = [&](const QString& question) {
        return Messages::ask(m_window, question, "削除の確認", QMessageBox::No, QMessageBox::Warning);
    };
    if (!agrees("表示中されている" + what + "を削除します。よろしいですか?")) return;
    const QString file = PhotoFiles::pathOf(m_session.database(), place);
    // An empty path counts as not for good, so the second question is left out. Otherwise a folder
    // without a recycle bin needs a second yes, as the file can't be brought back from there.
    const bool isForGood = !file.isEmpty() && basShell::LacksRecycleBin(QFileInfo(file).path());
    if (isForGood && !agrees("このドライブではデスクトップのごみ箱を使用できません。\n" + what +
                             "のファイルを完全に削除してもよろしいですか?"))
        return;
    PhotoFileActions::remove(m_session, place, !isForGood);
}
