#include "frmDesign.h"

#include "CommandBars.h"
#include "DesignCanvas.h"
#include "DesignCommands.h"
#include "Failure.h"
#include "Icons.h"
#include "LabelObject.h"
#include "LabelPages.h"
#include "LabelProperties.h"
#include "Messages.h"
#include "OffsetPage.h"
#include "PagePainter.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "PositionBar.h"
#include "PrintCommand.h"
#include "QuotedRecords.h"
#include "Text.h"
#include "ValueBar.h"
#include "basDesignFileIO.h"
#include "basErrTrap.h"
#include "basGetData.h"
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
#include "mdlLX6App.h"
#include "mdlLX6Help.h"

#include <QClipboard>
#include <QCloseEvent>
#include <QDir>
#include <QFileDialog>
#include <QGuiApplication>
#include <QLabel>
#include <QMenuBar>
#include <QStandardPaths>
#include <QStatusBar>
#include <QTimer>
#include <QToolBar>
#include <QVBoxLayout>

#include <algorithm>

static constexpr double TwipsPerCentimetre = 567;
static const ZoomRange zooms{75, 500, {75, 100, 150, 200, 500}};
static const QString title = QStringLiteral("ラベル作成");
static const QString tooLarge = QStringLiteral("シートをはみ出すコントロールがあるので変更できません");
static const QString pictureFiles = QStringLiteral(
    "すべての画像 (*.bmp *.ico *.wmf *.emf *.jpg);;ビットマップ (*.bmp);;アイコンファイル (*.ico);;"
    "メタファイル (*.wmf *.emf);;JPEG ファイル (*.jpg);;すべてのファイル (*)");
static const QString styleFiles = QStringLiteral("zuvireziスタイル (*.ztd);;すべてのファイル (*)");

static QString section(const char* name) {
    return QStringLiteral("Label\\") + QLatin1String(name);
}

// A style that ships with the programs.
static QString shippedStyle(const char* name) {
    return Paths::resolve(mdlLX6App::GetAppPath() + QStringLiteral("/style/") + QLatin1String(name));
}

// --- commands ----------------------------------------------------------------------------------------------

// The tool bars that the user can hide, by their commands.
static constexpr struct {
    const char* id;
    const char* name;
    const char* items;
} toolBars[] = {
    {"IDM_MNUTLB0", "標準",
     "IDM_MNUFILENEW IDM_MNUFILEOPEN IDM_MNUFILEOVWRITE - IDM_MNUFILEPREV IDM_MNUFILEPRINT -"},
    {"IDM_MNUTLB6", "編集", "IDM_MNUEDITUNDO IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL"},
    {"IDM_MNUTLB2", "デザイン",
     "IDM_MNUFILECLOSE IDM_MNUTOOLKOJI - IDM_MNUVIEWPRO IDM_MNUFMTLABEL IDM_MNUFMTVIEWPIC IDM_MNUFMTROCK"},
    {"IDM_MNUTLB3", "コントロール",
     "IDM_MNUINSCTRL0 IDM_MNUINSCTRL1 IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 IDM_MNUINSCTRL8 "
     "IDM_MNUINSCTRL7"},
    {"IDM_MNUTLB1", "整列",
     "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB"},
    {"IDM_MNUTLB4", "位置", ""},
    {"IDM_MNUTLB5", "フォント",
     "FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR IDM_MNUFONTZOOM0 IDM_MNUFONTZOOM1"},
    {"IDM_MNUTLB7", "ページ", ""},
};

// What makes no sense without a layout on the canvas.
static const QString sheetCommands = QStringLiteral(
    "IDM_MNUFILEPREV IDM_MNUFILEPRINT IDM_MNUEDITSHEET IDM_MNUINSERT IDM_MNUINSCTRL0 IDM_MNUINSCTRL1 "
    "IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 IDM_MNUINSCTRL7 IDM_MNUINSCTRL8 IDM_MNUINSBACKGR "
    "IDM_MNUVIEWPRO IDM_MNUVIEWMOVETOOL IDM_MNUVIEWZOOM IDM_MNUFORMAT IDM_MNUFMTPIC IDM_MNUFMTROCK "
    "IDM_MNUFMTVIEWPIC IDM_MNUFMTLABEL IDM_MNUFONTZOOM0 IDM_MNUFONTZOOM1 IDM_MNUFILECLOSE");
static const QString editCommands = QStringLiteral("IDM_MNUEDITPASTE IDM_MNUEDITUNDO IDM_MNUEDITALL");

static QList<CommandBars::Command> commands() {
    using enum CommandBars::Kind;
    QList<CommandBars::Command> commands = {
        {"IDM_MNUFILE", "ファイル(&F)"},
        {"IDM_MNUFILENEW", "新規(&N)...", "新規レイアウトを作成します", "new", "Ctrl+N"},
        {"IDM_MNUFILEOPEN", "開く(&O)...", "レイアウト選択画面を開きます", "open", "Ctrl+O"},
        {"IDM_MNUFILECLOSE", "閉じる(&C)", "レイアウトを閉じます", "close"},
        {"IDM_MNUFILEOVWRITE", "保存(&S)", "ファイルを保存します", "save", "Ctrl+S"},
        {"IDM_MNUFILEREFER", "レイアウトの読み込み(&R)...", "他のレイアウトを読み込みます。"},
        {"IDM_MNUFILEPRTPOS", "印刷位置の設定(&I)...", "印刷位置の設定を行います"},
        {"IDM_MNUFILEPREV", "印刷プレビュー(&V)", "印刷プレビューを表示します", "page"},
        {"IDM_MNUFILEPRINT", "印刷(&P)...", "印刷します", "print", "Ctrl+P"},
        {"IDM_MNUFILEEXIT", "終了(&X)", "アプリケーションを終了します", "quit"},
        {"IDM_MNUEDIT", "編集(&E)"},
        {"IDM_MNUEDITSHEET", "レイアウト名の変更(&N)"},
        {"IDM_MNUINSERT", "挿入(&I)"},
        {"IDM_MNUINSCTRL0", "選択", "選択", "pointer", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL1", "ラベル", "ラベル", "caption", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL2", "データ", "データ", "label-data", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL3", "線", "線", "shape-line", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL4", "長方形", "長方形", "shape-box", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL8", "円弧", "円弧", "shape-arc", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL7", "画像", "画像", "photo", "", Toggle, "tools"},
        {"IDM_MNUINSBACKGR", "背景図(&B)...", "背景図を挿入します"},
        {"IDM_MNUFORMAT", "書式(&O)"},
        {"IDM_MNUFMTALIGN", "整列(&A)"},
        {"IDM_MNUFMTORDER", "順序(&O)"},
        {"IDM_MNUFMTLABEL", "ラベルの直接編集(&E)", "ラベルの内容を直接編集できるようにします", "edit", "",
         Toggle},
        {"IDM_MNUFMTPIC", "背景図の書式設定(&P)...", "背景図の書式設定をします"},
        {"IDM_MNUVIEW", "表示(&V)"},
        {"IDM_MNUVIEWPRO", "プロパティウィンドウ(&P)", "コントロールのプロパティウィンドウを表示します",
         "properties"},
        {"IDM_MNUFMTVIEWPIC", "図の表示切り替え(&V)", "背景図を表示したり非表示にしたりします", "view1", "",
         Toggle},
        {"IDM_MNUVIEWTLB", "ツールバー(&B)"},
        {"IDM_MNUVIEWTLBC", "ツールバーの文字(&T)", "", "", "", Toggle},
        {"IDM_MNUTOOL", "ツール(&T)"},
        {"IDM_MNUTOOLKOJI", "ラベル・ウィルス定義情報(&K)...", "ラベル・ウィルス定義情報を表示します",
         "disc"},
        {"IDM_MNUTOOLOPT", "オプション(&O)...", "オプション画面を表示します", "options"},
        {"IDM_MNUHELP", "ヘルプ(&H)"},
        {"IDM_MNUHELPTOPIC", "トピックの検索(&H)", "トピックの検索", "help", "F1"},
        {"IDM_MNUFONTZOOM0", "フォントの拡大(&P)", "フォントを大きくします", "zoom-in"},
        {"IDM_MNUFONTZOOM1", "フォントの縮小(&M)", "フォントを小さくします", "zoom-out"},
        {"IDM_MNUPOPUP1", "ポップアップ１"},
    };
    for (const auto& bar : toolBars)
        commands.append({QLatin1String(bar.id), QString::fromUtf8(bar.name), "", "", "", Toggle});
    return commands + FontBar::commands() + DesignCommands::table();
}

static QList<CommandBars::Menu> menus() {
    return {
        {"IDM_MNUFILE",
         "IDM_MNUFILENEW IDM_MNUFILEOPEN IDM_MNUFILECLOSE IDM_MNUFILEOVWRITE - IDM_MNUFILEREFER - "
         "IDM_MNUFILEPRTPOS IDM_MNUFILEPREV IDM_MNUFILEPRINT - IDM_MNUFILEEXIT"},
        {"IDM_MNUEDIT", "IDM_MNUEDITUNDO - IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - "
                        "IDM_MNUEDITFUKUSHA - IDM_MNUEDITALL - IDM_MNUEDITSHEET"},
        {"IDM_MNUINSERT", "IDM_MNUINSCTRL0 - IDM_MNUINSCTRL1 IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 "
                          "IDM_MNUINSCTRL8 IDM_MNUINSCTRL7 - IDM_MNUINSBACKGR"},
        {"IDM_MNUFMTALIGN", "IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB"},
        {"IDM_MNUFMTORDER", "IDM_MNUORDERFRONT IDM_MNUORDERBACK"},
        {"IDM_MNUFORMAT", "IDM_MNUFMTALIGN IDM_MNUFMTORDER - IDM_MNUFMTLABEL IDM_MNUFMTPIC IDM_MNUFMTROCK"},
        {"IDM_MNUVIEWTLB",
         "IDM_MNUTLB0 IDM_MNUTLB1 IDM_MNUTLB2 IDM_MNUTLB3 IDM_MNUTLB4 IDM_MNUTLB5 IDM_MNUTLB6 "
         "IDM_MNUTLB7 - IDM_MNUVIEWTLBC"},
        {"IDM_MNUVIEW",
         "IDM_MNUVIEWPRO IDM_MNUVIEWMOVETOOL IDM_MNUVIEWZOOM IDM_MNUFMTVIEWPIC - IDM_MNUVIEWTLB"},
        {"IDM_MNUTOOL", "IDM_MNUTOOLKOJI IDM_MNUTOOLOPT"},
        {"IDM_MNUHELP", "IDM_MNUHELPTOPIC"},
        {"FONT_COLOR", FontBar::colorCommands()},
        {"IDM_MNUPOPUP1",
         "IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - IDM_MNUEDITFUKUSHA - "
         "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT "
         "IDM_MNUALIGNB - IDM_MNUVIEWPRO"},
    };
}

void frmDesign::makeCommands() {
    m_bars = new CommandBars(this, commands(), menus());
    m_bars->fillMenuBar(menuBar(),
                        "IDM_MNUFILE IDM_MNUEDIT IDM_MNUINSERT IDM_MNUFORMAT IDM_MNUVIEW IDM_MNUTOOL "
                        "IDM_MNUHELP");
    for (const auto& bar : toolBars) {
        const QString id = QLatin1String(bar.id);
        QToolBar* toolBar = m_bars->addToolBar(QString::fromUtf8(bar.name), QLatin1String(bar.items));
        connect(toolBar, &QToolBar::visibilityChanged, this,
                [this, id, toolBar] { m_bars->setPressed(id, !toolBar->isHidden()); });
    }
    insertToolBarBreak(m_bars->toolBar("位置"));
    m_bars->toolBar("デザイン")->setToolButtonStyle(Qt::ToolButtonIconOnly);

    new ValueBar(m_canvas, zooms, m_bars->toolBar("位置"), m_bars->toolBar("ページ"));
    m_fonts = new FontBar(
        m_bars, [this] { return font(); }, this);
    m_fonts->setSizes(LabelFont::sizes, [](const QString& text, QString& problem) {
        bool isNumber = false;
        const double size = text.toDouble(&isNumber);
        if (!isNumber) problem = QStringLiteral("数値を入力してください。");
        return LabelFont::sizeOf(size);
    });
    m_fonts->addLists(m_bars->toolBar("フォント"));
    connect(m_fonts, &FontBar::chosen, this, &frmDesign::changeFonts);
    connect(m_fonts, &FontBar::listLeft, m_canvas, qOverload<>(&QWidget::setFocus));

    m_commands = new DesignCommands(m_bars, m_canvas, zooms);
    connect(m_scene, &DesignScene::changed, this, &frmDesign::enableCommands);
    connect(m_scene, &DesignScene::selectionChanged, this, &frmDesign::enableCommands);
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, &frmDesign::enableCommands);
    connect(m_bars, &CommandBars::run, this, &frmDesign::run);
    connect(m_canvas, &DesignCanvas::menuWanted, this,
            [this](const QPoint& position) { m_bars->popup("IDM_MNUPOPUP1", position); });
}

void frmDesign::enableCommands() {
    const bool hasSheet = sheet();
    m_bars->enable(sheetCommands, hasSheet);
    if (!hasSheet) m_bars->enable(editCommands, false);
    m_fonts->update();
}

void frmDesign::run(const QString& id) {
    for (const auto& bar : toolBars) {
        if (id == QLatin1String(bar.id))
            m_bars->toolBar(QString::fromUtf8(bar.name))->setVisible(m_bars->isPressed(id));
    }
    if (m_fonts->run(id)) return;
    if (id.startsWith(u"IDM_MNUINSCTRL")) setTool(id.mid(14).toInt());
    if (id == u"IDM_MNUFILENEW") createLayout(nullptr);
    if (id == u"IDM_MNUFILEOPEN") selectLayout();
    if (id == u"IDM_MNUFILECLOSE" && askToSave()) {
        m_style = m_saved; // what the user didn't want to keep is gone
        *m_data = m_style.data;
        closeSheet();
        selectLayout();
    }
    if (id == u"IDM_MNUFILEOVWRITE") SaveStyle();
    if (id == u"IDM_MNUFILEREFER") importLayout();
    if (id == u"IDM_MNUFILEPRTPOS") frmPrtPos(m_positions, this).exec();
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
    if (id == u"IDM_MNUVIEWTLBC") {
        for (const auto& bar : toolBars)
            m_bars->toolBar(QString::fromUtf8(bar.name))
                ->setToolButtonStyle(m_bars->isPressed(id) ? Qt::ToolButtonTextBesideIcon
                                                           : Qt::ToolButtonIconOnly);
    }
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
      m_data(std::make_shared<LabelData>()),
      m_positions(CPrintPositions::read()),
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
    m_scene->setDistances({.keys = DesignObject::EdgeDistance, .keysFar = farEdge});
    m_canvas->setKeySteps(KeySteps::load(section("Options")));
    m_canvas->setTakesText(true);
    m_canvas->setBackground([this](PagePainter& painter) { drawBackground(painter); });
    // What comes from the clipboard belongs to another designer until now.
    connect(m_scene, &DesignScene::changed, this, [this] {
        for (const DesignScene::Object& object : m_scene->objects())
            static_cast<LabelObject&>(*object).data = m_data;
    });
    makeCommands();

    m_properties = std::make_unique<frmProperty>(this, section("Property"), [this] { return properties(); });
    connect(m_scene, &DesignScene::changed, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_scene, &DesignScene::selectionChanged, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_canvas, &DesignCanvas::doubleClicked, m_properties.get(), &QWidget::show);
    connect(m_canvas, &DesignCanvas::toolEnded, this, [this] { setTool(0); });
    connect(m_canvas, &DesignCanvas::textDropped, this, &frmDesign::dropTable);
    showName();
    enableCommands();
    basMoveForm::RestoreForm(this, section("Window"), {0, 0, 12000, 8010});
    if (basRegCtrlEx::GetAppSettingLong(section("Window"), QStringLiteral("State"), 2) != 0)
        setWindowState(Qt::WindowMaximized);
    restoreState(basRegCtrlEx::GetAppSettingBytes(section("Window"), QStringLiteral("ToolBars")));
}

frmDesign::~frmDesign() = default;

void frmDesign::showEvent(QShowEvent* event) {
    QMainWindow::showEvent(event);
    if (std::exchange(m_hasBegun, true)) return;
    QTimer::singleShot(0, this, [this] {
        openStyle();
        selectLayout();
    });
}

void frmDesign::closeEvent(QCloseEvent* event) {
    const bool withProperties = m_properties->isVisible();
    m_properties->hide(); // and takes what is being typed
    if (!askToSave()) {
        m_properties->setVisible(withProperties);
        return event->ignore();
    }
    m_canvas->keySteps().save(section("Options"));
    basRegCtrlEx::SaveAppSetting(section("Window"), QStringLiteral("ToolBars"), saveState());
    basRegCtrlEx::SaveAppSetting(section("Window"), QStringLiteral("State"), isMaximized() ? 2 : 0);
    if (!isMaximized() && !isMinimized()) basMoveForm::SaveForm(this, section("Window"));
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
    return m_sheet >= 0 ? &m_style.sheets[m_sheet] : nullptr;
}

void frmDesign::openStyle() {
    const PointerHourglass hourglass;
    const bool isEngagement = m_showType == basGetData::Engagement;
    m_file = m_folder +
             (isEngagement ? QStringLiteral("/style/Glblstl.ztd") : QStringLiteral("/style/Klblstl.ztd"));
    if (m_folder.isEmpty()) m_file = QFileDialog::getOpenFileName(this, tr("スタイルを開く"), {}, styleFiles);
    m_file = Paths::resolve(m_file);

    bool isOpen = false;
    const bool exists = QFile::exists(m_file);
    if (exists) {
        try {
            isOpen = basDesignFileIO::CheckStyleFile(m_file);
            if (isOpen) m_style = basDesignFileIO::ReadStyleFile(m_file);
        } catch (...) {
            isOpen = false;
            m_writeProtection = basErrTrap::CurrentFailure().description();
            Messages::warn(
                this, m_writeProtection + tr("\n\n標準のスタイルを開きます。このファイルは変更しません。"),
                title);
        }
    }
    if (!isOpen) {
        basErrTrap::reported(
            [&] {
                const QString file = shippedStyle(isEngagement ? "GDefault.ztd" : "KDefault.ztd");
                if (basDesignFileIO::CheckStyleFile(file)) m_style = basDesignFileIO::ReadStyleFile(file);
            },
            basErrTrap::Form::Label);
        m_style.data = basDataFileIO::SetDefaultLabelData();
    }
    try {
        m_job = basDataFileIO::ReadJob(m_folder);
    } catch (...) {
        Messages::warn(this,
                       tr("工事データを読み込めません。ラベルには、保存されている値が表示されます。\n\n") +
                           basErrTrap::CurrentFailure().description(),
                       title);
    }
    if (m_job) basDataFileIO::LoadLabelData(m_style.data, *m_job);
    for (LabelSheet& sheet : m_style.sheets)
        if (!sheet.PosName.isEmpty()) sheet.Margin = {};
    *m_data = m_style.data;
    m_saved = m_style;
    // A job on a medium that can't be written has its labels, too: only saving tells the user.
    if (!exists && !m_folder.isEmpty()) attempt([this] { write(); });
}

void frmDesign::write() {
    const QString folder = QFileInfo(m_file).path();
    if (!QDir().mkpath(folder)) throw Failure::fromErrno(errno, folder);
    // Other editions print where the sheet itself says, whatever its position has become.
    LabelStyle stored = m_style;
    for (LabelSheet& sheet : stored.sheets)
        sheet.Margin = m_positions.marginOf(sheet);
    basDesignFileIO::WriteStyleFile(m_file, stored);
}

void frmDesign::takeOver() {
    if (sheet()) page() = LabelObjects::toPage(page(), m_scene->stack());
}

bool frmDesign::SaveStyle() {
    takeOver();
    if (!m_writeProtection.isEmpty()) {
        Messages::warn(this, m_writeProtection, title);
        return false;
    }
    m_style.LabelKind = m_showType;
    if (m_job) basDataFileIO::UpdateFollowFlags(m_style.data, *m_job);
    QStringList lacking;
    const auto encode = [&] { basDesignFileIO::encode(m_style, &lacking); };
    if (!basErrTrap::reported(encode, basErrTrap::Form::Label)) return false;
    if (!lacking.isEmpty() &&
        !Messages::ask(
            this, tr("次の文字は保存できないため、取り除かれます。保存しますか?\n%1").arg(lacking.join(u' ')),
            title, QMessageBox::No, QMessageBox::Warning))
        return false;
    const PointerHourglass hourglass;
    return basErrTrap::reported(
        [this] {
            write();
            m_saved = m_style;
            basDataFileIO::RememberVirusSoft(m_style.data);
        },
        basErrTrap::Form::Label);
}

bool frmDesign::askToSave() {
    takeOver();
    if (m_style == m_saved) return true;
    const QString name = sheet() ? sheet()->Name : tr("レイアウト");
    const auto answer = Messages::show(this, {tr("%1は変更されています。\r\n保存しますか?").arg(name), title,
                                              QMessageBox::Warning,
                                              QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
    return answer == QMessageBox::No || (answer == QMessageBox::Yes && SaveStyle());
}

// --- layouts -----------------------------------------------------------------------------------------------

void frmDesign::selectLayout() {
    while (true) {
        takeOver();
        const QString shown = sheet() ? sheet()->Name : QString();
        frmSelectLayout dialog(m_style, frmSelectLayout::Own, this);
        dialog.exec();
        // One that was deleted can't stay on the canvas.
        const auto isShown = [&](const LabelSheet& sheet) { return sheet.Name == shown; };
        const auto found = std::ranges::find_if(m_style.sheets, isShown);
        if (!shown.isEmpty() && found == m_style.sheets.end())
            closeSheet();
        else if (!shown.isEmpty())
            m_sheet = int(found - m_style.sheets.begin());

        if (dialog.choice() == frmSelectLayout::Edit) return showSheet(dialog.place());
        if (dialog.choice() == frmSelectLayout::New && createLayout(nullptr)) return;
        if (dialog.choice() == frmSelectLayout::Preview) preview(dialog.place());
        if (dialog.choice() == frmSelectLayout::None || sheet()) return;
    }
}

bool frmDesign::createLayout(const LabelSheet* source) {
    frmCreateLayout dialog(m_style, this);
    if (dialog.exec() != QDialog::Accepted) return false;
    LabelSheet made;
    if (source) {
        made = *source;
    } else {
        attempt([&] {
            const QString file = shippedStyle("Tempstl.ztd");
            if (basDesignFileIO::CheckStyleFile(file))
                made = basDesignFileIO::ReadStyleFile(file).sheets.value(dialog.SheetType(), made);
        });
        made.PosName = CPrintPosition::Standard;
    }
    made.Name = dialog.LayoutName();
    made.Comment = dialog.Comment();
    made.shType = dialog.SheetType();
    takeOver();
    m_style.sheets.append(made);
    showSheet(int(m_style.sheets.size()) - 1);
    return true;
}

void frmDesign::importLayout() {
    const QString start =
        shippedStyle(m_showType == basGetData::Engagement ? "GDefault.ztd" : "KDefault.ztd");
    const QString file = QFileDialog::getOpenFileName(this, tr("スタイルを開く"), start, styleFiles);
    if (file.isEmpty()) return;
    LabelStyle style;
    try {
        if (!basDesignFileIO::CheckStyleFile(file)) return;
        style = basDesignFileIO::ReadStyleFile(file);
    } catch (...) {
        Messages::warn(this,
                       tr("スタイルファイルの読み込みに失敗しました。\n\n") +
                           basErrTrap::CurrentFailure().description(),
                       title);
        return;
    }
    frmSelectLayout dialog(style, frmSelectLayout::Foreign, this);
    dialog.exec();
    if (dialog.choice() == frmSelectLayout::Edit) createLayout(&style.sheets.at(dialog.place()));
}

void frmDesign::showSheet(int place) {
    const PointerHourglass hourglass;
    takeOver();
    m_sheet = place;
    const CSize size = sheet()->SIZE;
    m_scene->setObjects(QSizeF(size.cx, size.cy), LabelObjects::of(page(), m_data));
    m_canvas->show();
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

void frmDesign::closeSheet() {
    m_properties->hide();
    m_commands->setMoveBarShown(false);
    m_sheet = -1;
    m_scene->setObjects({}, {});
    m_canvas->hide();
    showName();
    enableCommands();
}

// --- texts of the job, options -----------------------------------------------------------------------------

void frmDesign::editData() {
    frmKojiInfo dialog(m_style.data, m_showType, m_job ? m_job->ordererCodes : basDataFileIO::OrdererCodes(),
                       this);
    if (dialog.exec() != QDialog::Accepted) return;
    *m_data = m_style.data;
    m_canvas->viewport()->update();
    m_properties->ShowProperty();
}

void frmDesign::editOptions() {
    takeOver();
    frmOption options(m_canvas->keySteps(),
                      {"デザイン", "コントロール移動(&A)", "矢印キーのみ(&V)：", "矢印キー＋Shift(&H)：",
                       "矢印キー＋Ctrl(&C)："},
                      this);
    auto* offsets = new OffsetPage(m_style.sheets, m_positions);
    options.addPage(offsets, tr("印刷位置"));
    if (options.exec() != QDialog::Accepted) return;
    m_canvas->setKeySteps(options.keySteps());
    offsets->store(m_style.sheets);
}

// --- paper -------------------------------------------------------------------------------------------------

// The paper that the user chose for labels of a size stays.
void frmDesign::fitPaper(const QSizeF& size) {
    if (size != m_paperSize) m_printing.fitTo(size);
    m_paperSize = size;
}

void frmDesign::preview(int place) {
    takeOver();
    LabelSheet& shown = m_style.sheets[place];
    LabelPages pages(shown, m_style.data, m_positions.marginOf(shown));
    fitPaper(pages.pageSize(1));
    const bool withProperties = m_properties->isVisible();
    m_properties->hide();
    m_commands->setMoveBarShown(false);

    auto* positions = new PositionBar(m_positions, shown);
    const auto pageSetup = [this](QWidget* owner) {
        return frmPageSet(m_printing, owner).exec() == QDialog::Accepted;
    };
    frmPreview window(this, pages, m_printing,
                      {.pageSetup = pageSetup, .parity = false, .bar = positions, .isDesigner = true});
    connect(positions, &PositionBar::changed, &window, [&] {
        pages.setMargin(m_positions.marginOf(shown));
        window.refresh();
    });
    window.exec();
    m_properties->setVisible(withProperties);
    m_commands->setMoveBarShown(true);
}

void frmDesign::print() {
    takeOver();
    LabelPages pages(*sheet(), m_style.data, m_positions.marginOf(*sheet()));
    fitPaper(pages.pageSize(1));
    PrintCommand{.document = pages, .setup = m_printing, .parity = false}.run(this);
}

// --- objects -----------------------------------------------------------------------------------------------

void frmDesign::setTool(int kind) {
    m_bars->setPressed("IDM_MNUINSCTRL" + QString::number(kind), true);
    DesignCanvas::Maker maker;
    if (kind != 0)
        maker = [this, kind] { return LabelObject::make(LabelObject::Kind(kind), m_font, m_data); };
    m_canvas->setTool(maker);
}

// Of what is selected, else of the next text that is drawn.
std::optional<FontTraits> frmDesign::font() {
    if (!sheet()) return {};
    std::optional<FontTraits> common;
    for (const DesignScene::Object& object : m_scene->selection()) {
        const CFont* font = static_cast<LabelObject&>(*object).font();
        if (!font) continue;
        const FontTraits traits = FontTraits::of(*font);
        if (common)
            common->keepCommon(traits);
        else
            common = traits;
    }
    return common ? common : FontTraits::of(m_font);
}

void frmDesign::changeFonts(const FontTraits& change) {
    change.applyTo(m_font);
    for (const DesignScene::Object& object : m_scene->selection())
        if (CFont* font = static_cast<LabelObject&>(*object).font()) change.applyTo(*font);
    m_scene->touch();
}

void frmDesign::stepFontSize(int step) {
    const std::optional<FontTraits> now = font();
    const int size = int(std::nearbyint(now && now->size ? *now->size : m_font.Size)) + step;
    FontTraits change;
    change.size = std::clamp(size, 2, 72);
    changeFonts(change);
}

// A text from a spreadsheet becomes a table: lines, with a label in each cell.
void frmDesign::dropTable(const QString& text, const QPointF& place) {
    constexpr int width = 1200, height = 300, margin = 50;
    constexpr double letters = 9;
    if (!sheet()) return;
    const QSizeF room = m_scene->sheet() - QSizeF(place.x(), place.y()) - QSizeF(margin, margin);
    QuotedRecords::Rows rows = QuotedRecords::read(text, QuotedRecords::Tabs);
    if (rows.size() > 1 && rows.last() == QStringList{QString()}) rows.removeLast();
    qsizetype columns = 0;
    for (const QStringList& row : rows)
        columns = std::max(columns, row.size());
    columns = std::min(columns, qsizetype(room.width() / width));
    const qsizetype count = std::min(rows.size(), qsizetype(room.height() / height));
    if (columns < 1 || count < 1) return;

    const QPoint corner = place.toPoint();
    QList<DesignScene::Object> made;
    const auto addLine = [&](const QPoint& from, const QPoint& to) {
        CLinePrintStyle line;
        line.X1 = corner.x() + from.x();
        line.Y1 = corner.y() + from.y();
        line.X2 = corner.x() + to.x();
        line.Y2 = corner.y() + to.y();
        made.append(std::make_shared<LabelObject>(line, m_data));
    };
    const QPoint end(int(columns) * width, int(count) * height);
    for (int x = 0; x <= end.x(); x += width)
        addLine({x, 0}, {x, end.y()});
    for (int y = 0; y <= end.y(); y += height)
        addLine({0, y}, {end.x(), y});
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < columns; ++column) {
            CLabelPrintStyle label;
            label.Text = rows[row].value(column);
            label.Font = m_font;
            label.Font.Size = std::min(m_font.Size, letters);
            label.Left = corner.x() + column * width + margin;
            label.Top = corner.y() + row * height + margin;
            label.Right = label.Left + width - 2 * margin;
            label.Bottom = label.Top + height - 2 * margin;
            made.append(std::make_shared<LabelObject>(label, m_data));
        }
    }
    m_scene->clearSelection();
    for (const DesignScene::Object& object : made)
        if (!m_scene->insert(object)) break;
    setTool(0);
}

// --- the picture below the objects -------------------------------------------------------------------------

QString frmDesign::askForPicture(const QString& title) {
    if (m_pictureFolder.isEmpty())
        m_pictureFolder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
    const QString file = QFileDialog::getOpenFileName(this, title, m_pictureFolder, pictureFiles);
    if (!file.isEmpty()) m_pictureFolder = QFileInfo(file).path();
    return file;
}

void frmDesign::insertBackground() {
    const QString file = askForPicture(tr("背景図"));
    if (file.isEmpty()) return;
    if (!basErrTrap::reported([&] { LabelPicture::load(file); }, basErrTrap::Form::Label)) return;
    page().PicFilePath = Paths::toStored(file);
    loadBackground();
}

// One that isn't there now keeps its path: it may be back another time.
void frmDesign::loadBackground() {
    m_background = {};
    const QString path = page().PicFilePath;
    if (!path.isEmpty())
        basErrTrap::reported(
            [&] { m_background = LabelPicture::load(Paths::resolve(Paths::toNative(path))); },
            basErrTrap::Form::Label);
    m_canvas->viewport()->update();
}

void frmDesign::drawBackground(PagePainter& painter) const {
    if (m_background.image().isNull() || !m_bars->isPressed("IDM_MNUFMTVIEWPIC")) return;
    const LabelPage& page = m_style.sheets[m_sheet].DPages.first();
    const QPointF corner(page.PicFileOffX, page.PicFileOffY);
    painter.drawImage({corner, m_background.size() * page.PicFileZoom / 100}, m_background.image());
}

// --- properties --------------------------------------------------------------------------------------------

bool frmDesign::refuse(const QString& text) {
    Messages::warn(m_properties.get(), text, m_properties->windowTitle());
    return false;
}

PropertyPage frmDesign::properties() {
    static const QHash<int, QString> titles{{LabelObject::Label, "ラベルのプロパティ"},
                                            {LabelObject::Data, "データボックスのプロパティ"},
                                            {LabelObject::Line, "線のプロパティ"},
                                            {LabelObject::Square, "四角のプロパティ"},
                                            {LabelObject::Picture, "画像コントロールのプロパティ"},
                                            {LabelObject::Arc, "円弧のプロパティ"}};
    if (!m_scene->current()) return sheet() ? sheetProperties() : PropertyPage();
    const auto& current = static_cast<const LabelObject&>(*m_scene->current());
    PropertyPage page{titles.value(current.kind()), {}};
    for (const LabelProperty& property : LabelProperties::table(m_showType)) {
        if (!property.suits(current.kind())) continue;
        Property row{QString::fromUtf8(property.caption), {}};
        row.value =
            property.measure
                ? QString::number(current.measure(*property.measure) / property.parts / TwipsPerCentimetre,
                                  'f', 3)
                : property.get(current);
        if (property.set || property.measure)
            row.set = [this, property](const QString& text) { return setProperty(property, text); };
        if (property.choices) row.choices = property.choices(current);
        row.free = property.isFree;
        if (property.caption == LabelProperties::PictureCaption) row.button = [this] { loadPicture(); };
        page.rows.append(row);
    }
    return page;
}

bool frmDesign::setProperty(const LabelProperty& property, const QString& text) {
    if (property.measure) {
        const double twips = Text::leadingNumber(text) * TwipsPerCentimetre * property.parts;
        return m_scene->setMeasure(*property.measure, twips) || refuse(tooLarge);
    }
    for (const DesignScene::Object& object : m_scene->selection()) {
        if (!property.suits(object->kind())) continue;
        const QString problem = property.set(static_cast<LabelObject&>(*object), text);
        if (!problem.isEmpty()) return refuse(problem);
    }
    m_scene->touch();
    return true;
}

void frmDesign::loadPicture() {
    const QString file = askForPicture(tr("画像"));
    if (file.isEmpty()) return;
    basErrTrap::reported(
        [&] {
            const LabelPicture picture = LabelPicture::load(file);
            for (const DesignScene::Object& object : m_scene->selection()) {
                auto* box = std::get_if<CPicPrintStyle>(&static_cast<LabelObject&>(*object).value);
                if (!box) continue;
                box->Pic = picture;
                box->PicZoom = 0;
            }
            m_scene->touch();
        },
        basErrTrap::Form::Label);
}

bool frmDesign::setName(const QString& name) {
    const QString wanted = name.trimmed();
    if (wanted.isEmpty()) return refuse(tr("レイアウト名を入力してください。"));
    if (m_style.SheetNameExists(wanted, sheet()))
        return refuse(wanted + tr("は既に存在します。違うレイアウト名にしてください"));
    sheet()->Name = wanted;
    showName();
    return true;
}

bool frmDesign::setSize(int paper, int orientation, const CSize& size) {
    if (size.cx <= 0 || size.cy <= 0 || !m_scene->setSheet(QSizeF(size.cx, size.cy))) return refuse(tooLarge);
    sheet()->SizeNo = paper;
    sheet()->Orientation = orientation;
    sheet()->SIZE = size;
    return true;
}

PropertyPage frmDesign::sheetProperties() {
    using basGetPaperSize::UserSize;
    const LabelSheet& shown = *sheet();
    const auto paperText = [](int number) {
        return QStringLiteral("%1 - %2").arg(number - 1).arg(basGetPaperSize::GetPaperName(number));
    };
    QStringList papers;
    for (const basGetPaperSize::Paper& paper : basGetPaperSize::papers())
        if (paper.shortSide > 0 || paper.number == UserSize) papers << paperText(paper.number);
    const auto setPaper = [this](const QString& text) {
        const int paper = int(Text::leadingNumber(text)) + 1;
        const int orientation = sheet()->Orientation;
        return setSize(paper, orientation,
                       paper == UserSize ? sheet()->SIZE : basGetPaperSize::GetPaperSize(paper, orientation));
    };
    const QStringList orientations = LabelProperties::numbered({tr("縦"), tr("横")});
    const auto setOrientation = [this](const QString& text) {
        const int orientation = int(Text::leadingNumber(text));
        const CSize size = sheet()->SIZE;
        return orientation == sheet()->Orientation ||
               setSize(sheet()->SizeNo, orientation, {size.cy, size.cx});
    };
    const auto side = [this](const QString& caption, int CSize::*which) {
        const auto set = [this, which](const QString& text) {
            CSize size = sheet()->SIZE;
            size.*which = Text::roundToLong(Text::leadingNumber(text) * TwipsPerCentimetre);
            return setSize(UserSize, sheet()->Orientation, size);
        };
        return Property{caption, QString::number(sheet()->SIZE.*which / TwipsPerCentimetre, 'f', 3), set};
    };
    return {tr("シートのプロパティ"),
            {{tr("名前"), shown.Name, [this](const QString& name) { return setName(name); }},
             {tr("コメント"), shown.Comment,
              [this](const QString& text) {
                  sheet()->Comment = text;
                  return true;
              }},
             {tr("シートサイズ"), paperText(shown.SizeNo), setPaper, papers},
             {tr("シート方向"), orientations.value(shown.Orientation), setOrientation, orientations},
             side(tr("シート高さ(cm)"), &CSize::cy),
             side(tr("シート幅(cm)"), &CSize::cx),
             {tr("ページ数"), QString::number(shown.MaxPage)}}};
}
