/*
 * Runs the layout editor: it loads the layouts of a file, puts the boxes of one layout's first
 * page on a canvas and writes them back after asking about problems. During editing the scene
 * holds the boxes, and m_sheets the name, size and paper; takeOver() joins the two before they are
 * saved, compared or printed. Commands reach run() by their ids, after takeTyped() has fetched
 * values still being typed. properties() describes the selection or the sheet as rows whose
 * setters write into the scene or m_sheets.
 */
#include "frmDesign.h"

#include "CommandBars.h"
#include "DesignCanvas.h"
#include "DesignCommands.h"
#include "Failure.h"
#include "Icons.h"
#include "LayoutCheck.h"
#include "LengthBox.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "PrintCommand.h"
#include "SamplePages.h"
#include "Text.h"
#include "ValueBar.h"
#include "basErrTrap.h"
#include "basGetPaperSize.h"
#include "basInitializeDesign.h"
#include "frmOption.h"
#include "frmPreview.h"
#include "frmProperty.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6Help.h"

#include <QApplication>
#include <QCloseEvent>
#include <QMenuBar>
#include <QToolBar>

#include <algorithm>

static const ZoomRange zooms{50, 500, {50, 75, 100, 150, 200, 500}};
static constexpr int firstZoom = 60;
static const QString settings = QStringLiteral("Design");
static const QString tooLarge = QStringLiteral("シートをはみ出すコントロールがあるので変更できません");

// The tool bars that the user can hide, by their commands.
static constexpr struct {
    // Also the id of the toggle command that commands() adds to show or hide the bar.
    const char* id;
    // Both the caption and the key for CommandBars::toolBar(), so a changed name must be changed
    // in makeCommands() too.
    const char* name;
    // Command ids, with "-" between groups. The bar for positions has none, as it is handed to
    // ValueBar.
    const char* items;
} toolBars[] = {
    {"IDM_MNUTLB0", "標準",
     "IDM_MNUFILEOVWRITE IDM_MNUFILEPRINT IDM_MNUFILEPREV - IDM_MNUEDITUNDO IDM_MNUEDITCUT IDM_MNUEDITCOPY "
     "IDM_MNUEDITPASTE IDM_MNUEDITDEL - IDM_MNUVIEWPRO IDM_MNUFILEEXIT -"},
    {"IDM_MNUTLB1", "整列",
     "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB - "
     "IDM_MNUVIEWMOVETOOL IDM_MNUFMTROCK"},
    {"IDM_MNUTLB3", "コントロール", "IDM_MNUINSCTRL0 IDM_MNUINSCTRL9 IDM_MNUINSCTRL10 IDM_MNUINSCTRL11"},
    {"IDM_MNUTLB4", "位置", ""},
};

static QList<CommandBars::Command> commands() {
    using enum CommandBars::Kind;
    // The number at the end of an IDM_MNUINSCTRL id is the LayoutBox::Kind that the tool draws,
    // and 0 is the pointer. run() and setTool() rely on this, so the ids and the enum must change
    // together.
    QList<CommandBars::Command> commands = {
        {"IDM_MNUFILE", "ファイル(&F)"},
        {"IDM_MNUFILEOVWRITE", "保存(&S)", "保存", "save", "Ctrl+S"},
        {"IDM_MNUFILEPREV", "印刷プレビュー(&V)", "印刷プレビュー画面を表示します", "page"},
        {"IDM_MNUFILEPRINT", "印刷(&P)", "印刷", "print", "Ctrl+P"},
        {"IDM_MNUFILEEXIT", "レイアウト編集を閉じる(&C)", "レイアウト編集を終了します", "close"},
        {"IDM_MNUEDIT", "編集(&E)"},
        {"IDM_MNUVIEW", "表示(&V)"},
        {"IDM_MNUVIEWPRO", "プロパティウィンドウ(&P)", "コントロールのプロパティウィンドウを表示します",
         "properties"},
        {"IDM_MNUVIEWTLB", "ツールバー(&B)"},
        {"IDM_MNUINSERT", "挿入(&I)"},
        {"IDM_MNUINSCTRL0", "選択(&S)", "選択", "pointer", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL9", "写真(&P)", "写真", "photo", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL10", "コメント(&C)", "コメント", "caption", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL11", "豆図(&F)", "豆図", "figure-box", "", Toggle, "tools"},
        {"IDM_MNUFORMAT", "書式(&O)"},
        {"IDM_MNUTOOL", "ツール(&T)"},
        {"IDM_MNUTOOLOPT", "オプション(&O)...", "オプション画面を表示します", "options"},
        {"IDM_MNUHELP", "ヘルプ(&H)"},
        {"IDM_MNUHELPTOPIC", "トピックの検索(&H)...", "トピックの検索", "help", "F1"},
        {"IDM_MNUPOPUP1", "ポップアップ１"},
    };
    for (const auto& bar : toolBars)
        commands.append({QLatin1String(bar.id), QString::fromUtf8(bar.name), "", "", "", Toggle});
    return commands + DesignCommands::table();
}

// Ids that commands() doesn't list itself, such as IDM_MNUEDITCUT, come from
// DesignCommands::table().
static const QList<CommandBars::Menu> menus = {
    {"IDM_MNUFILE", "IDM_MNUFILEOVWRITE - IDM_MNUFILEPREV IDM_MNUFILEPRINT - IDM_MNUFILEEXIT"},
    {"IDM_MNUEDIT", "IDM_MNUEDITUNDO - IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - "
                    "IDM_MNUEDITFUKUSHA - IDM_MNUEDITALL"},
    {"IDM_MNUVIEWTLB", "IDM_MNUTLB0 IDM_MNUTLB1 IDM_MNUTLB3 IDM_MNUTLB4"},
    {"IDM_MNUVIEW", "IDM_MNUVIEWPRO - IDM_MNUVIEWZOOM IDM_MNUVIEWMOVETOOL - IDM_MNUVIEWTLB"},
    {"IDM_MNUINSERT", "IDM_MNUINSCTRL0 - IDM_MNUINSCTRL9 IDM_MNUINSCTRL10 IDM_MNUINSCTRL11"},
    {"IDM_MNUFORMAT", "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT "
                      "IDM_MNUALIGNB - IDM_MNUFMTROCK"},
    {"IDM_MNUTOOL", "IDM_MNUTOOLOPT"},
    {"IDM_MNUHELP", "IDM_MNUHELPTOPIC"},
    {"IDM_MNUPOPUP1", "IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - IDM_MNUEDITFUKUSHA - "
                      "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT "
                      "IDM_MNUALIGNB - IDM_MNUVIEWPRO"},
};

// The members are set in the order of their declaration, and this matters: m_saved is copied
// before a new layout is appended, so a new layout counts as unsaved when the window closes.
// SheetIndex counts from 1, m_index from 0.
frmDesign::frmDesign(const LXDSGN8::CLoad_DsgnFile& task)
    : m_file(task.StFile),
      m_sheets(mdlDesignFileIO::LoadLayoutFile(task.StFile)),
      m_saved(m_sheets),
      m_index(task.NewFlg ? m_sheets.size() : task.SheetIndex - 1),
      m_samples{task.SamplePho, task.SamplePic},
      m_scene(new DesignScene(this)),
      m_canvas(new DesignCanvas(m_scene)) {
    using basInitializeDesign::Captions;
    // m_index was taken from the size before this append, so it now points to the new layout: with
    // three in the file it is 3.
    if (task.NewFlg)
        m_sheets.append(basInitializeDesign::CreateNewSheet(
            m_sheets, task.ShtName, task.ShtSizeIndex, task.ShtOrIndex, task.ChohyoType,
            task.ComPosi == 0 ? Captions::Left : Captions::Right));
    // A SheetIndex of 0 gives -1 and is caught here too. From here on sheet() can use m_index
    // without a check.
    if (m_index < 0 || m_index >= m_sheets.size())
        throw Failure(Failure::FileNotFound, QStringLiteral("レイアウトが見つかりません。"));
    // The editor works on DPages.first(), which needs at least one page.
    if (sheet().DPages.isEmpty()) sheet().DPages.append(CDesignPage());

    setObjectName(QStringLiteral("frmDesign"));
    setWindowIcon(Icons::get(QStringLiteral("page")));
    setCentralWidget(m_canvas);
    m_scene->keepOne(LayoutBox::Photo, QStringLiteral("写真コントロールは最低一つ必要です。"));
    m_canvas->setZoom(firstZoom);
    m_canvas->setKeySteps(KeySteps::load(settings));
    // Asks the scene for its size at each painting, so the margins follow a change of paper.
    m_canvas->setBackground(
        [this](PagePainter& painter) { LayoutPage::drawMargins(painter, m_scene->sheet()); });
    makeCommands();

    // The window gets a function instead of finished rows, since the rows depend on what is
    // selected when they are shown.
    m_properties = std::make_unique<frmProperty>(this, settings, [this] { return properties(); });
    connect(m_scene, &DesignScene::changed, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_scene, &DesignScene::selectionChanged, m_properties.get(), &frmProperty::ShowProperty);
    connect(m_canvas, &DesignCanvas::doubleClicked, m_properties.get(), &QWidget::show);
    // Once a tool has ended, the pointer is chosen again, on the canvas and on its button.
    connect(m_canvas, &DesignCanvas::toolEnded, this, [this] { setTool(0); });

    const CSize size = sheet().Size;
    // Comes after the connections above, so whatever the scene signals about its new content finds
    // its listeners.
    m_scene->setObjects(QSizeF(size.cx, size.cy), LayoutPage::objects(sheet().DPages.first()));
    showName();
    m_canvas->setFocus();
}

// Defined here because the header only declares frmProperty, and unique_ptr needs the complete
// type to delete it.
frmDesign::~frmDesign() = default;

// The order counts: the bars must exist before ValueBar and DesignCommands are given them, and
// setTool() needs both the bars and the canvas.
void frmDesign::makeCommands() {
    m_bars = new CommandBars(this, commands(), menus);
    m_bars->fillMenuBar(menuBar(),
                        "IDM_MNUFILE IDM_MNUEDIT IDM_MNUVIEW IDM_MNUINSERT IDM_MNUFORMAT IDM_MNUTOOL "
                        "IDM_MNUHELP");
    for (const auto& bar : toolBars) {
        const QString id = QLatin1String(bar.id);
        QToolBar* toolBar = m_bars->addToolBar(QString::fromUtf8(bar.name), QLatin1String(bar.items));
        // isHidden() is true only when the bar itself was hidden. When it merely disappears along
        // with its window, the signal comes too, but the command stays pressed.
        connect(toolBar, &QToolBar::visibilityChanged, this,
                [this, id, toolBar] { m_bars->setPressed(id, !toolBar->isHidden()); });
    }
    // The break goes before this bar, so it starts a new row.
    insertToolBarBreak(m_bars->toolBar("コントロール"));
    m_values = new ValueBar(m_canvas, zooms, m_bars->toolBar("位置"), m_bars->toolBar("標準"));
    // Qt calls slots in the order of their connection, so run() already finds a typed value in
    // place when it saves or prints.
    connect(m_bars, &CommandBars::run, this, &frmDesign::takeTyped); // before any command
    m_commands = new DesignCommands(m_bars, m_canvas, zooms);
    connect(m_bars, &CommandBars::run, this, &frmDesign::run);
    connect(m_canvas, &DesignCanvas::menuWanted, this,
            [this](const QPoint& position) { m_bars->popup("IDM_MNUPOPUP1", position); });
    setTool(0);
}

void frmDesign::takeTyped() {
    m_values->take();
    m_properties->take();
}

// Gets every id that the bars report, including those that DesignCommands deals with; an id that
// matches nothing here is passed over.
void frmDesign::run(const QString& id) {
    for (const auto& bar : toolBars) {
        if (id == QLatin1String(bar.id))
            m_bars->toolBar(QString::fromUtf8(bar.name))->setVisible(m_bars->isPressed(id));
    }
    // The prefix has 14 characters, so "IDM_MNUINSCTRL10" gives 10, a comment, and
    // "IDM_MNUINSCTRL0" gives 0, the pointer.
    if (id.startsWith(u"IDM_MNUINSCTRL")) setTool(id.mid(14).toInt());
    // The result of SaveLayout() isn't needed here, as the window stays open either way.
    if (id == u"IDM_MNUFILEOVWRITE" && hasPhoto(windowTitle())) SaveLayout();
    if (id == u"IDM_MNUFILEPREV") showPreview();
    if (id == u"IDM_MNUFILEPRINT") print();
    if (id == u"IDM_MNUFILEEXIT") close();
    if (id == u"IDM_MNUVIEWPRO") m_properties->show();
    if (id == u"IDM_MNUHELPTOPIC") mdlLX6Help::ShowHelpContents(this);
    if (id == u"IDM_MNUTOOLOPT") {
        frmOption options(m_canvas->keySteps(),
                          {"全般", "矢印キーによる移動距離",
                           "矢印キーのみ(&V):", "矢印キー ＋ &Shift :", "矢印キー ＋ &Ctrl :"},
                          this);
        // Holds for this window at once, but goes into the settings only when the window closes.
        if (options.exec() == QDialog::Accepted) m_canvas->setKeySteps(options.keySteps());
    }
}

void frmDesign::setTool(int kind) {
    m_bars->setPressed("IDM_MNUINSCTRL" + QString::number(kind), true);
    DesignCanvas::Maker maker;
    // For the pointer the maker stays empty. kind is captured by value, since the canvas calls the
    // maker after this function has returned.
    if (kind != 0) maker = [kind] { return std::make_shared<LayoutBox>(LayoutBox::Kind(kind)); };
    m_canvas->setTool(maker);
}

// --- saving ------------------------------------------------------------------------------------------------

const CDesignSheets& frmDesign::takeOver() {
    // Only the lists of boxes are replaced; whatever else the page holds comes back unchanged, as
    // withObjects() starts from a copy of it.
    CDesignPage& page = sheet().DPages.first();
    page = LayoutPage::withObjects(page, m_scene->objects());
    return m_sheets;
}

// Counts in the scene and not in m_sheets, so it is right even before takeOver(). The title is
// that of the action which needs the photo.
bool frmDesign::hasPhoto(const QString& title) {
    if (m_scene->count(LayoutBox::Photo) > 0) return true;
    Messages::warn(this, "写真が配置されていません。", title);
    return false;
}

// Joins the canvas with the layout, puts the questions, and then merges this one layout into the
// file as it is now. A single refusal ends it before the file is touched.
bool frmDesign::SaveLayout() {
    takeOver();
    for (const QString& question : LayoutCheck::questions(sheet())) {
        if (!Messages::ask(this, question, "レイアウト編集", QMessageBox::No, QMessageBox::Warning))
            return false;
    }
    // Starts after the questions, so the user doesn't have to answer them with an hourglass.
    const PointerHourglass hourglass;
    return basErrTrap::reported(
        [this] {
            // The others stay as another program of the user may have saved them meanwhile.
            CDesignSheets all = mdlDesignFileIO::LoadLayoutFile(m_file);
            // Compared by Name, since setName() changes only ShtName: a layout renamed in the
            // editor is still found.
            const auto isOwn = [this](const CDesignSheet& other) { return other.Name == sheet().Name; };
            // The old place is tried first. If an earlier layout has gone from the file meanwhile,
            // ours is found at its new place, say 1 instead of 2; if ours itself has gone, it is
            // appended.
            qsizetype place = m_index;
            if (place >= all.size() || !isOwn(all[place]))
                place = std::ranges::find_if(all, isOwn) - all.begin();
            if (place == all.size()) all.append(CDesignSheet());
            all[place] = sheet();
            mdlDesignFileIO::SaveLayoutFile(m_file, all);
            // Reached only when the file has been written. After a failure m_saved is still the
            // old state, so closing asks again. m_index must change along with the list, as others
            // may have added or removed layouts.
            m_sheets = m_saved = all;
            m_index = place;
        },
        basErrTrap::Form::Label);
}

// Fetches typed values, asks about changes and announces the end only when the window really
// closes. Until then each way out ignores the event and leaves the editor usable.
void frmDesign::closeEvent(QCloseEvent* event) {
    // Whoever hears of the end deletes the window, but what has opened a message goes on in it.
    if (QApplication::activeModalWidget()) return event->ignore();
    // Must come before the comparison below, or a value still being typed would be lost without a
    // question.
    m_values->take();
    // Remembered so that the window can be shown again if the user goes on editing.
    const bool withProperties = m_properties->isVisible();
    m_properties->hide(); // and takes what is being typed
    const QString title = "保存の確認";
    // Compares the layouts of the whole file, so a changed name or paper counts as well as a moved
    // box.
    if (takeOver() != m_saved) {
        const auto answer = Messages::show(
            this, {QString("'%1' は変更されています。\r\n保存しますか?").arg(sheet().ShtName), title,
                   QMessageBox::Warning, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
        // No gives up the changes. Yes closes only if there is a photo and the saving succeeds; a
        // refused question or a failure keeps the window open, as Cancel does.
        const bool goesOn =
            answer == QMessageBox::No || (answer == QMessageBox::Yes && hasPhoto(title) && SaveLayout());
        if (!goesOn) {
            m_properties->setVisible(withProperties);
            return event->ignore();
        }
    }
    // Saved even if the changes to the layout are given up, since the steps belong to the user and
    // not to the file.
    m_canvas->keySteps().save(settings);
    event->accept();
    emit closed();
}

// --- paper -------------------------------------------------------------------------------------------------

SamplePages frmDesign::samplePages(const QString& title) {
    takeOver();
    // Created once and then kept, because the returned SamplePages refers to it.
    if (!m_printing) m_printing.emplace();
    const QSizeF size(sheet().Size.cx, sheet().Size.cy);
    // A size of the user's own is fitted, any other is looked up among the printer's papers. If
    // neither works there is just a warning, and SamplePages scales the sheet to the paper that is
    // set.
    if (sheet().SizeNo == basGetPaperSize::UserSize) {
        if (!m_printing->fitTo(size))
            Messages::warn(this, "ユーザー設定にすることができませんでした。", title);
    } else if (!m_printing->choosePaper(size)) {
        Messages::warn(this, "用紙を設定できませんでした。", title);
    }
    return {sheet(), m_samples, *m_printing};
}

// The property window and the move bar are put away while the preview runs, and come back
// afterwards; the property window only if it was visible before.
void frmDesign::showPreview() {
    SamplePages pages = samplePages("印刷プレビュー");
    const bool withProperties = m_properties->isVisible();
    m_properties->hide();
    m_commands->setMoveBarShown(false);
    frmPreview preview(this, pages, *m_printing, {.pageMoves = false, .parity = false, .isDesigner = true});
    preview.exec();
    m_properties->setVisible(withProperties);
    m_commands->setMoveBarShown(true);
}

// Unlike saving, this neither requires a photo nor asks the questions of LayoutCheck.
void frmDesign::print() {
    SamplePages pages = samplePages("印刷");
    PrintCommand{.document = pages, .setup = *m_printing, .parity = false}.run(this);
}

// --- properties --------------------------------------------------------------------------------------------

void frmDesign::showName() {
    setWindowTitle(QString("レイアウト編集 - %1").arg(sheet().ShtName));
}

// The result is false each time, so that a setter can show the message and refuse the value in one
// statement.
bool frmDesign::refuse(const QString& text) {
    Messages::warn(m_properties.get(), text, m_properties->windowTitle());
    return false;
}

// All checks come before the first change, so a refused name leaves the layout as it was.
bool frmDesign::setName(const QString& name) {
    if (name.isEmpty()) return refuse("シート名を入力してください。");
    const bool isUsed = std::ranges::any_of(m_sheets, [&](const CDesignSheet& other) {
        // The layout itself is told apart by its address, or keeping its name would count as a
        // duplicate. as_const reads the list without detaching it, which could move its elements.
        return &other != &std::as_const(m_sheets)[m_index] && other.ShtName == name;
    });
    if (isUsed) return refuse("同じシート名があります。別の名前にしてください。");
    QStringList lacking;
    // Called for the list alone: it collects the characters that code page 932 lacks, and these
    // are named in the message.
    Text::toCp932(name, &lacking);
    if (!lacking.isEmpty())
        return refuse(QString("使用できない文字があります。: %1").arg(lacking.join(u' ')));
    sheet().ShtName = name;
    // The name is kept in m_sheets, where the scene can't notice a change by itself.
    m_scene->touch();
    showName();
    return true;
}

// A number behind which its meaning stands, as in "1 - 横".
static QStringList numbered(const QStringList& texts) {
    // The size before each append is the number, so counting starts at 0: the orientations become
    // "0 - 縦" and "1 - 横". The setters read this number back with leadingNumber().
    QStringList list;
    for (const QString& text : texts)
        list << QStringLiteral("%1 - %2").arg(list.size()).arg(text);
    return list;
}

// Describes the sheet when nothing is selected, otherwise the current box. The setters run after
// this function has returned, so they capture by value and ask the scene again instead of keeping
// the object.
PropertyPage frmDesign::properties() {
    const DesignScene::Object& current = m_scene->current();
    if (!current) {
        // The list shows papers 8 to 13 as 0 to 5. setPaper adds the 8 again: "1 - ..." is paper
        // 9.
        constexpr int firstPaper = 8, lastPaper = 13;
        QStringList papers;
        for (int paper = firstPaper; paper <= lastPaper; ++paper)
            papers << basGetPaperSize::GetPaperName(paper);
        const auto resize = [this](const CSize& size) {
            // The scene refuses a size that some control would stick out of. It is asked first, so
            // that the layout and the canvas keep the same size after a refusal.
            if (!m_scene->setSheet(QSizeF(size.cx, size.cy))) return refuse(tooLarge);
            sheet().Size = size;
            return true;
        };
        const auto setPaper = [this, resize](const QString& text) {
            // The size is looked up for the present orientation, and the number is stored only
            // once the size has been accepted.
            const int paper = int(Text::leadingNumber(text)) + firstPaper;
            if (!resize(basGetPaperSize::GetPaperSize(paper, sheet().Orientation))) return false;
            sheet().SizeNo = paper;
            return true;
        };
        const auto setOrientation = [this, resize](const QString& text) {
            const int orientation = int(Text::leadingNumber(text));
            // Without this, choosing the present orientation again would swap width and height and
            // turn the sheet all the same.
            if (orientation == sheet().Orientation) return true;
            const CSize size = sheet().Size;
            if (!resize({size.cy, size.cx})) return false;
            sheet().Orientation = orientation;
            return true;
        };
        const QStringList orientations = numbered({"縦", "横"});
        // Has the form of the list entries, so the present paper matches one of them. A SizeNo
        // outside 8 to 13 still gets a text, but no entry.
        const QString paper = QStringLiteral("%1 - %2")
                                  .arg(sheet().SizeNo - firstPaper)
                                  .arg(basGetPaperSize::GetPaperName(sheet().SizeNo));
        // Height and width have no setter: they change only through paper and orientation.
        return {"シートのプロパティ",
                {{"名前", sheet().ShtName, [this](const QString& name) { return setName(name); }},
                 {"シートサイズ", paper, setPaper, numbered(papers)},
                 {"シート方向", orientations.value(sheet().Orientation), setOrientation, orientations},
                 {"シート高さ(cm)", LengthBox::textOf(sheet().Size.cy)},
                 {"シート幅(cm)", LengthBox::textOf(sheet().Size.cx)}}};
    }

    const auto measure = [&](const QString& caption, DesignObject::Measure which) {
        return Property{
            caption, LengthBox::textOf(current->measure(which)), [this, which](const QString& text) {
                // The user types centimetres, while the scene counts in twips. If it refuses the
                // measure, the message is shown and the setter returns false.
                return m_scene->setMeasure(which, Text::typedNumber(text) * LengthBox::TwipsPerCentimetre) ||
                       refuse(tooLarge);
            }};
    };
    PropertyPage page{{},
                      {measure("Ｘ座標(cm)", DesignObject::Left), measure("Ｙ座標(cm)", DesignObject::Top),
                       measure("幅(cm)", DesignObject::Width), measure("高さ(cm)", DesignObject::Height)}};
    if (current->kind() == LayoutBox::Photo) {
        page.title = "写真コントロールのプロパティ";
        return page;
    }
    page.title = current->kind() == LayoutBox::Comment ? "コメントのプロパティ" : "豆図のプロパティ";
    // The cast holds because this window puts only LayoutBox objects into the scene, from
    // objects() and from the maker in setTool().
    const int photo = static_cast<const LayoutBox&>(*current).box().PhotoIndex;
    page.rows.append({"写真Index", QString::number(photo), [this](const QString& text) {
                          if (text.isEmpty()) return refuse("値を入力してください");
                          // Rounded before the check, so 0.4 becomes 0 and is refused. A number
                          // above the count of photos is accepted here; LayoutCheck asks about it
                          // when the layout is saved.
                          const int index = Text::roundToLong(Text::typedNumber(text));
                          if (index <= 0) return refuse("0より大きい値を入力してください");
                          // Applies to the whole selection, not just the current box. A selected
                          // photo takes the number too, but withObjects() drops it.
                          for (const DesignScene::Object& object : m_scene->selection())
                              static_cast<LayoutBox&>(*object).setPhotoIndex(index);
                          m_scene->touch();
                          return true;
                      }});
    return page;
}
