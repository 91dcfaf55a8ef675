/*
 * Runs the window in which labels are designed: it opens a style, puts one of its layouts at a
 * time on the canvas and carries out the commands. m_sheet is the place of that layout in the
 * style's list, or -1 without one. While a layout is open its objects live in the scene, and
 * takeOver brings them back to the page, so whatever reads, saves or replaces the sheets must call
 * it first. The texts are in m_data, which the window and the objects share. The first showing
 * opens the style and offers the layouts; closing asks to save.
 */
#include "frmDesign.h"

#include "CommandBars.h"
#include "DesignCanvas.h"
#include "DesignCommands.h"
#include "Failure.h"
#include "FileWindows.h"
#include "Icons.h"
#include "LabelMenus.h"
#include "LabelObject.h"
#include "LabelPages.h"
#include "LabelProperties.h"
#include "Messages.h"
#include "OffsetPage.h"
#include "PointerHourglass.h"
#include "PositionBar.h"
#include "PrintCommand.h"
#include "ValueBar.h"
#include "basDesignFileIO.h"
#include "basErrTrap.h"
#include "basGetPaperSize.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "frmCreateLayout.h"
#include "frmKojiInfo.h"
#include "frmOption.h"
#include "frmPageSet.h"
#include "frmPictureProperty.h"
#include "frmPreview.h"
#include "frmProperty.h"
#include "frmPrtPos.h"
#include "frmSelectLayout.h"
#include "mdlLX6Help.h"

#include <QApplication>
#include <QClipboard>
#include <QCloseEvent>
#include <QGuiApplication>
#include <QLabel>
#include <QMenuBar>
#include <QStatusBar>
#include <QTimer>
#include <QToolBar>
#include <QVBoxLayout>

#include <algorithm>
#include <utility>

static const ZoomRange zooms{75, 500, {75, 100, 150, 200, 500}};
static const QString title = QStringLiteral("ラベル作成");
static const QStringList styleFiles{"zuvireziスタイル (*.ztd)", "すべてのファイル (*)"};

// Makes the key for the stored settings: "Window" becomes "Label\Window".
static QString section(const char* name) {
    return QStringLiteral("Label\\") + QLatin1String(name);
}

// --- commands ----------------------------------------------------------------------------------------------

void frmDesign::makeCommands() {
    m_bars = new CommandBars(this, LabelMenus::commands(), LabelMenus::menus());
    m_bars->fillMenuBar(menuBar(),
                        "IDM_MNUFILE IDM_MNUEDIT IDM_MNUINSERT IDM_MNUFORMAT IDM_MNUVIEW IDM_MNUTOOL "
                        "IDM_MNUHELP");
    for (const LabelMenus::ToolBar& bar : LabelMenus::toolBars) {
        const QString id = QLatin1String(bar.id);
        QToolBar* toolBar = m_bars->addToolBar(QString::fromUtf8(bar.name), QLatin1String(bar.items));
        // The signal also comes when the whole window is hidden or minimized; isHidden is true
        // only for a bar that was itself hidden, so the menu entry keeps its state.
        connect(toolBar, &QToolBar::visibilityChanged, this,
                [this, id, toolBar] { m_bars->setPressed(id, !toolBar->isHidden()); });
    }
    insertToolBarBreak(m_bars->toolBar("位置"));

    m_values = new ValueBar(m_canvas, zooms, m_bars->toolBar("位置"), m_bars->toolBar("ページ"));
    // Qt calls slots in the order of their connection. This one has to stay ahead of the
    // connection to run below, or a command would work with the values from before the typing.
    connect(m_bars, &CommandBars::run, this, &frmDesign::takeTyped); // before any command
    m_fonts = new FontBar(
        m_bars, [this] { return font(); }, this);
    const auto readSize = [](const QString& text, QString& problem) {
        bool isNumber = false;
        const double size = text.toDouble(&isNumber);
        if (!isNumber) problem = QStringLiteral("数値を入力してください。");
        return LabelFont::sizeOf(size);
    };
    m_fonts->setSizes(LabelFont::sizes, readSize, "フォントサイズ");
    m_fonts->addLists(m_bars->toolBar("フォント"));
    connect(m_fonts, &FontBar::chosen, this, &frmDesign::changeFonts);
    connect(m_fonts, &FontBar::listLeft, m_canvas, qOverload<>(&QWidget::setFocus));

    m_commands = new DesignCommands(m_bars, m_canvas, zooms);
    m_bars->setCaption("IDM_MNUORDERFRONT", "最前面に移動(&T)");
    m_bars->setCaption("IDM_MNUORDERBACK", "最背面に移動(&B)");
    m_bars->setCaption("IDM_MNUFMTROCK", "コントロールのロック(&L)");
    connect(m_scene, &DesignScene::changed, this, &frmDesign::enableCommands);
    connect(m_scene, &DesignScene::selectionChanged, this, &frmDesign::enableCommands);
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, &frmDesign::enableCommands);
    connect(m_bars, &CommandBars::run, this, &frmDesign::run);
    connect(m_canvas, &DesignCanvas::menuWanted, this,
            [this](const QPoint& position) { m_bars->popup("IDM_MNUPOPUP1", position); });
}

// Without a layout both groups go off. With one, only those of the sheet are switched on here, and
// those of the objects are left as they are.
void frmDesign::enableCommands() {
    const bool hasSheet = sheet();
    m_bars->enable(LabelMenus::ofSheet, hasSheet);
    if (!hasSheet) m_bars->enable(LabelMenus::ofObjects, false);
    m_fonts->update();
}

// Uses m_properties without a check, so no command may run before the constructor has made that
// window.
void frmDesign::takeTyped() {
    m_values->take();
    m_fonts->take();
    m_properties->take();
}

// The tests stand one after another without else, so an id that isn't known here simply falls
// through. The tool bars come first: their entry has already been pressed or released, and the bar
// follows it.
void frmDesign::run(const QString& id) {
    for (const LabelMenus::ToolBar& bar : LabelMenus::toolBars) {
        if (id == QLatin1String(bar.id))
            m_bars->toolBar(QString::fromUtf8(bar.name))->setVisible(m_bars->isPressed(id));
    }
    if (m_fonts->run(id)) return;
    // The prefix has 14 letters and the rest is the number of the tool: IDM_MNUINSCTRL3 gives
    // setTool(3).
    if (id.startsWith(u"IDM_MNUINSCTRL")) setTool(id.mid(14).toInt());
    if (id == u"IDM_MNUFILENEW") createLayout(nullptr);
    if (id == u"IDM_MNUFILEOPEN") selectLayout();
    // After the answer No the sheet is closed already, and closing it again does no harm; after
    // Cancel or a failed save it stays open.
    if (id == u"IDM_MNUFILECLOSE" && askToSave()) {
        closeSheet();
        selectLayout();
    }
    if (id == u"IDM_MNUFILEOVWRITE") SaveStyle();
    if (id == u"IDM_MNUFILEREFER") importLayout();
    if (id == u"IDM_MNUFILEPRTPOS") frmPrtPos(m_labels.positions, m_labels.style.sheets, this).exec();
    if (id == u"IDM_MNUFILEPREV") preview(m_sheet);
    if (id == u"IDM_MNUFILEPRINT") print();
    if (id == u"IDM_MNUFILEEXIT") close();
    if (id == u"IDM_MNUEDITSHEET") {
        m_scene->clearSelection();
        m_properties->editFirst();
    }
    if (id == u"IDM_MNUINSBACKGR") insertBackground();
    if (id == u"IDM_MNUFMTPIC" && frmPictureProperty(page(), this).exec() == QDialog::Accepted)
        loadBackground();
    if (id == u"IDM_MNUFMTLABEL") m_canvas->setTextEditing(m_bars->isPressed(id));
    if (id == u"IDM_MNUFMTVIEWPIC") m_canvas->viewport()->update();
    if (id == u"IDM_MNUVIEWPRO") m_properties->show();
    if (id == u"IDM_MNUVIEWTLBC")
        setToolButtonStyle(m_bars->isPressed(id) ? Qt::ToolButtonTextBesideIcon : Qt::ToolButtonIconOnly);
    if (id == u"IDM_MNUTOOLKOJI") editData();
    if (id == u"IDM_MNUTOOLOPT") editOptions();
    if (id == u"IDM_MNUHELPTOPIC") mdlLX6Help::ShowHelpContents(this);
    if (id == u"IDM_MNUFONTZOOM0") stepFontSize(1);
    if (id == u"IDM_MNUFONTZOOM1") stepFontSize(-1);
}

// --- the window --------------------------------------------------------------------------------------------

frmDesign::frmDesign(const QString& jobFolder, int showType)
    : m_folder(jobFolder),
      m_showType(showType),
      m_labels(jobFolder, showType),
      m_data(std::make_shared<LabelData>()),
      m_scene(new DesignScene(this)),
      m_canvas(new DesignCanvas(m_scene)),
      m_page(new QLabel) {
    setObjectName(QStringLiteral("frmDesign"));
    setWindowIcon(Icons::get(QStringLiteral("label")));
    auto* place = new QWidget; // empty without a layout
    auto* inPlace = new QVBoxLayout(place);
    inPlace->setContentsMargins({});
    inPlace->addWidget(m_canvas);
    setCentralWidget(place);
    m_canvas->hide();
    statusBar()->addWidget(m_page);

    m_font.Name = QStringLiteral("ＭＳ 明朝");
    m_font.Size = 14;
    constexpr int farEdge = 180;
    m_scene->setDistances({.keys = DesignObject::EdgeDistance, .keysFar = farEdge, .keysMindOneEdge = true});
    m_canvas->setKeySteps(KeySteps::load(section("Options")));
    m_canvas->setTakesText(true);
    m_canvas->setBackground([this](PagePainter& painter) { drawBackground(painter); });
    connect(m_scene, &DesignScene::changed, this, &frmDesign::rememberFont);
    connect(m_scene, &DesignScene::selectionChanged, this, &frmDesign::rememberFont);
    // What comes from the clipboard belongs to another designer until now.
    connect(m_scene, &DesignScene::changed, this, [this] {
        // The cast holds only as long as nothing but LabelObjects gets into this scene.
        for (const DesignScene::Object& object : m_scene->objects())
            static_cast<LabelObject&>(*object).data = m_data;
    });
    makeCommands();

    m_properties = std::make_unique<frmProperty>(this, section("Property"), [this] { return properties(); });
    // Connected after the slot that hands out m_data, so pasted objects already have the texts of
    // this job when their properties are shown.
    connect(m_scene, &DesignScene::changed, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_scene, &DesignScene::selectionChanged, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_properties.get(), &frmProperty::readOnlyChosen, this, [this] {
        Messages::warn(m_properties.get(),
                       "このプロパティは参照専用です。\n"
                       "ラベルの内容は、[ツール] メニューの [ラベル・ウィルス定義情報] で変更できます。",
                       title);
    });
    connect(m_canvas, &DesignCanvas::doubleClicked, m_properties.get(), &QWidget::show);
    connect(m_canvas, &DesignCanvas::toolEnded, this, [this] { setTool(0); });
    connect(m_canvas, &DesignCanvas::textDropped, this, &frmDesign::dropTable);
    showName();
    enableCommands();
    basMoveForm::RestoreForm(this, section("Window"), {0, 0, 12000, 8010});
    // The default 2 makes the window start maximized when nothing is stored yet; closeEvent writes
    // 2 or 0.
    if (basRegCtrlEx::GetAppSettingLong(section("Window"), QStringLiteral("State"), 2) != 0)
        setWindowState(Qt::WindowMaximized);
    // Qt finds the bars by their object names, so they must exist by now; makeCommands has added
    // them.
    restoreState(basRegCtrlEx::GetAppSettingBytes(section("Window"), QStringLiteral("ToolBars")));
    if (basRegCtrlEx::GetAppSettingLong(section("Window"), QStringLiteral("ToolTexts"), 0) != 0) {
        m_bars->setPressed("IDM_MNUVIEWTLBC", true);
        setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    }
}

frmDesign::~frmDesign() = default;

// A window can be shown more than once, but the style is opened only the first time. The timer
// lets showing finish before a dialog begins its own event loop, and its call is dropped if the
// window is deleted first.
void frmDesign::showEvent(QShowEvent* event) {
    QMainWindow::showEvent(event);
    if (std::exchange(m_hasBegun, true)) return;
    QTimer::singleShot(0, this, [this] {
        openStyle();
        selectLayout();
    });
}

void frmDesign::closeEvent(QCloseEvent* event) {
    // Whoever hears of the end deletes the window, but what has opened a message goes on in it.
    if (QApplication::activeModalWidget()) return event->ignore();
    // Everything still being typed has to be in the scene before askToSave takes it over, or it
    // would be neither asked about nor saved.
    m_values->take();
    m_fonts->take();
    const bool withProperties = m_properties->isVisible();
    m_properties->hide(); // and takes what is being typed
    if (!askToSave()) {
        m_properties->setVisible(withProperties);
        return event->ignore();
    }
    // The settings are written only when the window really closes, not when the user cancels or
    // saving fails.
    m_canvas->keySteps().save(section("Options"));
    basRegCtrlEx::SaveAppSetting(section("Window"), QStringLiteral("ToolBars"), saveState());
    basRegCtrlEx::SaveAppSetting(section("Window"), QStringLiteral("ToolTexts"),
                                 m_bars->isPressed("IDM_MNUVIEWTLBC") ? 1 : 0);
    basRegCtrlEx::SaveAppSetting(section("Window"), QStringLiteral("State"), isMaximized() ? 2 : 0);
    event->accept();
    emit closed();
}

void frmDesign::showName() {
    const LabelSheet* shown = sheet();
    setWindowTitle(shown ? title + QStringLiteral(" －［デザイン　－　%1]").arg(shown->Name) : title);
    m_page->setText(shown ? QStringLiteral("1/%1ページ").arg(shown->MaxPage) : QString());
}

// --- the style ---------------------------------------------------------------------------------------------

LabelSheet* frmDesign::sheet() {
    // Points into the list itself, so it is good only until the list grows or is replaced. Ask
    // again after that instead of keeping the pointer.
    return m_sheet >= 0 ? &m_labels.style.sheets[m_sheet] : nullptr;
}

void frmDesign::openStyle() {
    QString file; // of the job, unless there is none
    if (m_folder.isEmpty()) file = FileWindows::toOpen(this, "スタイルを開く", {}, styleFiles);
    const PointerHourglass hourglass;
    takeStyle(m_labels.open(file));
}

// The new texts are in place before the first message opens. Callers may hold an hourglass, so the
// usual pointer is put back while messages wait for an answer.
void frmDesign::takeStyle(const QStringList& problems) {
    takeData();
    const PointerDefault pointer;
    for (const QString& problem : problems)
        Messages::warn(this, problem, title);
}

// Assigns to the shared object instead of making another: the objects in the scene hold the same
// pointer and so see the new texts without being built again.
void frmDesign::takeData() {
    *m_data = m_labels.style.data;
    m_canvas->viewport()->update();
    m_properties->ShowProperty();
}

// As somebody else has saved it, with the same layout if it is still there.
void frmDesign::reopenStyle() {
    // The name is copied, since closing drops the sheet and opening replaces the list. The old
    // index says nothing about the new list, so the layout is looked up by its name.
    const QString shown = sheet() ? sheet()->Name : QString();
    closeSheet();
    takeStyle(m_labels.reopen());
    const QList<LabelSheet>& sheets = m_labels.style.sheets;
    const auto found = std::ranges::find(sheets, shown, &LabelSheet::Name);
    if (found != sheets.end()) showSheet(int(found - sheets.begin()));
}

// Does nothing without an open layout, so it can be called at any time, also after closeSheet.
void frmDesign::takeOver() {
    if (sheet()) page() = LabelObjects::toPage(page(), m_scene->stack());
}

// True means that the caller may go on: the style is saved, or the user gave up his changes for
// those of others. False means that he declined to drop the letters that can't be saved, or that
// something failed and was reported.
bool frmDesign::SaveStyle() {
    takeOver();
    QStringList lacking;
    const auto check = [&] { lacking = m_labels.lacking(); };
    if (!basErrTrap::reported(check, basErrTrap::Form::Label)) return false;
    if (!lacking.isEmpty() &&
        !Messages::ask(
            this, QString("次の文字は保存できません。取り除いて保存しますか?\n%1").arg(lacking.join(u' ')),
            title, QMessageBox::No, QMessageBox::Warning))
        return false;
    bool isSaved = false;
    // There are two results: the return value says whether it went without a failure, and isSaved
    // whether anything was written. Without a failure but with isSaved false, others have changed
    // the style, and the user has to decide.
    const auto save = [&](bool replacesOthers) {
        const PointerHourglass hourglass;
        return basErrTrap::reported([&] { isSaved = m_labels.save(replacesOthers); },
                                    basErrTrap::Form::Label);
    };
    if (!save(false)) return false;
    if (isSaved) return true;
    if (Messages::ask(this,
                      "この工事のラベルは、ほかのパソコンで変更されています。\n"
                      "こちらの内容で上書きしますか?\n\n"
                      "[はい] ほかのパソコンでの変更が失われます。\n"
                      "[いいえ] こちらのまだ保存していない変更が失われます。",
                      title, QMessageBox::No, QMessageBox::Warning))
        return save(true);
    // Drops what was changed here, so nothing is left to save and closing may go on.
    reopenStyle();
    return true;
}

// True means that nothing stands in the way of closing: there were no changes, they were declined,
// or they were saved. Cancel and a failed save give false.
bool frmDesign::askToSave() {
    takeOver();
    const QStringList unsaved = m_labels.unsaved();
    if (unsaved.isEmpty()) return true;
    const auto answer = Messages::show(
        this, {QString("%1は変更されています。\r\n保存しますか?").arg(unsaved.join("、")), title,
               QMessageBox::Warning, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
    if (answer == QMessageBox::No) {
        // Comes before decline, which may remove the layout on the canvas. With m_sheet at -1, a
        // later takeOver can't write the declined objects back either.
        closeSheet(); // it may be gone, as others that were never saved
        m_labels.decline();
    }
    return answer == QMessageBox::No || (answer == QMessageBox::Yes && SaveStyle());
}

// --- layouts -----------------------------------------------------------------------------------------------

void frmDesign::selectLayout() {
    // Shows the list again until a layout is open or the user leaves. A cancelled New comes back
    // to the list, and so does a preview when no layout is open; place keeps the row.
    for (int place = 0;;) {
        takeOver();
        const QString shown = sheet() ? sheet()->Name : QString();
        frmSelectLayout dialog(m_labels.style.sheets, frmSelectLayout::Own, this, place);
        dialog.exec();
        // The dialog works on its own list, so the open layout may have moved. With the third one
        // open (m_sheet 2) and the first one deleted, it is found by name at 1.
        m_labels.style.sheets = dialog.sheets();
        // One that was deleted can't stay on the canvas.
        const auto isShown = [&](const LabelSheet& sheet) { return sheet.Name == shown; };
        const auto found = std::ranges::find_if(m_labels.style.sheets, isShown);
        if (!shown.isEmpty() && found == m_labels.style.sheets.end())
            closeSheet();
        else if (!shown.isEmpty())
            m_sheet = int(found - m_labels.style.sheets.begin());

        if (dialog.choice() == frmSelectLayout::Edit) return showSheet(dialog.place());
        if (dialog.choice() == frmSelectLayout::New && createLayout(nullptr)) return;
        place = dialog.place(); // that was just seen
        if (dialog.choice() == frmSelectLayout::Preview) preview(place);
        if (dialog.choice() == frmSelectLayout::None || sheet()) return;
    }
}

// With a source, the new layout is a copy of it except for name, comment and kind, which come from
// the dialog; without one it starts from the template for the kind. False means that the user
// cancelled and the style is unchanged.
bool frmDesign::createLayout(const LabelSheet* source) {
    frmCreateLayout dialog(m_labels.style, this);
    if (dialog.exec() != QDialog::Accepted) return false;
    LabelSheet made;
    if (source) {
        made = *source;
    } else {
        // Where there is no template for the kind, value gives back its second argument, so made
        // stays an empty sheet.
        attempt([&] { made = JobLabels::templates().value(dialog.SheetType(), made); });
        made.PosName = CPrintPosition::Standard;
    }
    made.Name = dialog.LayoutName();
    made.Comment = dialog.Comment();
    made.shType = dialog.SheetType();
    takeOver();
    m_labels.style.sheets.append(made);
    showSheet(int(m_labels.style.sheets.size()) - 1);
    return true;
}

void frmDesign::importLayout() {
    const QString file = FileWindows::toOpen(this, "スタイルを開く", m_labels.defaultFile(), styleFiles);
    if (file.isEmpty()) return;
    LabelStyle style;
    try {
        // Returns without a message when the check says no; a failure that throws is reported
        // below. The style in use isn't touched in either case.
        if (!basDesignFileIO::CheckStyleFile(file)) return;
        style = basDesignFileIO::ReadStyleFile(file);
    } catch (...) {
        Messages::warn(this,
                       "スタイルファイルの読み込みに失敗しました。\n\n" +
                           basErrTrap::CurrentFailure().description(),
                       title);
        return;
    }
    frmSelectLayout dialog(style.sheets, frmSelectLayout::Foreign, this);
    dialog.exec();
    // The pointer goes into the local style, which lives until createLayout has copied the sheet.
    if (dialog.choice() == frmSelectLayout::Edit) createLayout(&style.sheets.at(dialog.place()));
}

void frmDesign::showSheet(int place) {
    const PointerHourglass hourglass;
    // Must come before m_sheet changes: afterwards the objects still in the scene would be written
    // to the page of the new layout.
    takeOver();
    m_sheet = place;
    const CSize size = sheet()->SIZE;
    m_scene->setObjects(QSizeF(size.cx, size.cy), LabelObjects::of(page(), m_data));
    m_canvas->show();
    // A layout starts with its picture shown, text editing off and the objects locked, whatever
    // was set for the one before. The entries and the canvas are set side by side, so that they
    // agree.
    m_bars->setPressed("IDM_MNUFMTVIEWPIC", true);
    m_bars->setPressed("IDM_MNUFMTLABEL", false);
    m_canvas->setTextEditing(false);
    m_bars->setPressed("IDM_MNUFMTROCK", true);
    m_canvas->setLocked(true);
    setTool(0);
    showName();
    enableCommands();
    m_canvas->setFocus();
    loadBackground();
}

// Doesn't take the canvas over, so a caller that wants to keep the changes calls takeOver first.
void frmDesign::closeSheet() {
    m_properties->hide();
    m_commands->setMoveBarShown(false);
    // Reset before the scene is emptied, so that no takeOver can store an empty scene as the page.
    m_sheet = -1;
    m_scene->setObjects({}, {});
    m_canvas->hide();
    showName();
    enableCommands();
}

// --- texts of the job, options -----------------------------------------------------------------------------

void frmDesign::editData() {
    frmKojiInfo dialog(m_labels.style.data, m_showType, m_labels.ordererCodes(), this);
    // The canvas reads m_data, not the style, so the new texts have to be copied over.
    if (dialog.exec() == QDialog::Accepted) takeData();
}

void frmDesign::editOptions() {
    takeOver();
    frmOption options(m_canvas->keySteps(),
                      {"デザイン", "コントロール移動(&A)", "矢印キーのみ(&V)：", "矢印キー＋Shift(&H)：",
                       "矢印キー＋Ctrl(&C)："},
                      this);
    // The page works on copies, and store brings the offsets back only after OK. It goes by index,
    // which holds because the list can't change while the dialog is open.
    auto* offsets = new OffsetPage(m_labels.style.sheets, m_labels.positions);
    options.addPage(offsets, "印刷位置");
    if (options.exec() != QDialog::Accepted) return;
    m_canvas->setKeySteps(options.keySteps());
    offsets->store(m_labels.style.sheets);
}

// --- paper -------------------------------------------------------------------------------------------------

// What the user chose for labels of a size stays with them: a disc's tray takes no cards.
void frmDesign::fitPaper(const LabelSheet& sheet, const QSizeF& size) {
    const bool isUserSize = sheet.SizeNo == basGetPaperSize::UserSize;
    // Only a sheet of user size with orientation 0 that is wider than high counts, such as 12000
    // by 8000. The same measures under another SizeNo make a different kind, with its own setup.
    const bool isWidePaper = isUserSize && sheet.Orientation == 0 && size.width() > size.height();
    const PaperKind kind(size.width(), size.height(), isWidePaper);
    if (kind == m_paperKind) return;
    if (!m_printing) m_printing.emplace(PrintSetup::OneSided);
    // The exchange gives the old kind as the key and sets the new one in the same step, so the old
    // setup is stored before m_printing is changed below.
    m_leftPrinting.insert_or_assign(std::exchange(m_paperKind, kind), *m_printing);
    if (const auto left = m_leftPrinting.find(kind); left != m_leftPrinting.end()) {
        m_printing = left->second;
        return;
    }
    // A kind seen for the first time starts from the current setup, so the printer stays, but tray
    // and sides chosen for other labels don't carry over.
    m_printing->source = m_printing->printer.usualSource;
    m_printing->sides = Sides::One;
    // A paper that doesn't fit brings only a warning; the setup stays in use, and the user can
    // choose another printer later.
    if (isWidePaper ? m_printing->fitToWidePaper(size) : m_printing->fitTo(size)) return;
    Messages::warn(
        this,
        QString(isUserSize ? "ユーザー設定にすることができませんでした。" : "用紙を設定できませんでした。") +
            "\n印刷の画面で、この大きさの用紙があるプリンタを選んでください。",
        title);
}

// Reads the objects from the sheet, not from the canvas, so callers call takeOver first. What
// followJob reports is shown before the pages are made, and the hourglass is gone by the time they
// are built.
LabelPages frmDesign::pagesOf(const LabelSheet& sheet) {
    {
        const PointerHourglass hourglass;
        takeStyle(m_labels.followJob());
    }
    return {sheet, m_labels.style.data, m_labels.positions.marginOf(sheet), m_labels.record()};
}

void frmDesign::preview(int place) {
    takeOver();
    LabelSheet& shown = m_labels.style.sheets[place];
    LabelPages pages = pagesOf(shown);
    // fitPaper gives m_printing its first value, so it has to come before the uses of *m_printing
    // below.
    fitPaper(shown, pages.pageSize(1));
    const bool withProperties = m_properties->isVisible();
    m_properties->hide();
    m_commands->setMoveBarShown(false);

    // The bar changes the sheet in the style's list itself, so a new position stays after the
    // preview. The reference holds as long as the list isn't changed while the window is open.
    auto* positions = new PositionBar(m_labels.positions, shown);
    const auto pageSetup = [this](QWidget* owner) {
        return frmPageSet(*m_printing, owner).exec() == QDialog::Accepted;
    };
    frmPreview window(this, pages, *m_printing,
                      {.pageSetup = pageSetup, .parity = false, .bar = positions, .isDesigner = true});
    // pages has its own margin, so it has to be told of the new one before the window draws again.
    // The window is the receiver, which ends the connection before the captured locals are gone.
    connect(positions, &PositionBar::changed, &window, [&] {
        pages.setMargin(m_labels.positions.marginOf(shown));
        window.refresh();
    });
    window.exec();
    m_properties->setVisible(withProperties);
    m_commands->setMoveBarShown(true);
}

// Needs an open layout, as sheet() is used unchecked. The steps have the order of the preview:
// canvas to page, pages from the sheet, paper for their size.
void frmDesign::print() {
    takeOver();
    LabelPages pages = pagesOf(*sheet());
    fitPaper(*sheet(), pages.pageSize(1));
    PrintCommand{.document = pages, .setup = *m_printing, .parity = false}.run(this);
}
