/*
 * Holds the current sheet and the zoom, and leaves the drawing to a SheetView. Commands from the
 * tool bar change one of the two, which is first limited to its range; then the buttons are
 * updated at once and the drawing is requested through m_redraw. The plan is built anew from the
 * document whenever it is needed, so page count and spread may change while the window is open.
 * After such changes refresh has to run, since the view keeps its prepared pictures until then.
 */
#include "frmPreview.h"

#include "Messages.h"
#include "PagedDocument.h"
#include "PointerHourglass.h"
#include "PrintCommand.h"
#include "PrintJob.h"
#include "SheetView.h"

#include <QLabel>
#include <QStatusBar>
#include <QToolBar>
#include <QVBoxLayout>

#include <algorithm>
#include <cmath>

namespace {

// Limits of the zoom, where 1 is 100 %. Pages are zoomed by a factor and designers by a fixed
// step, each within a range of its own.
struct ZoomRule {
    double least, most;
};
constexpr ZoomRule pageZoom{0.1, 5};
constexpr ZoomRule designerZoom{0.2, 2};
constexpr double factor = 1.2;
constexpr double step = 0.2;

// Holds the page setup and the moves even when they aren't offered; itemsOf decides which of them
// stand in the tool bar.
QList<CommandBars::Command> commandsOf(const PreviewOffers& offers) {
    QList<CommandBars::Command> commands = {
        {"Close", "閉じる", "この画面を閉じます", "close"},
        {"Print", "印刷", "印刷します", "print", "Ctrl+P"},
        {"PageSet", "設定", "ページ設定を行ないます", "page-setup"},
        {"MoveTop", "先頭へ", "先頭のページへ移動します", "first", "Ctrl+Home"},
        {"MovePrev", "前へ", "前のページへ移動します", "left", "PgUp"},
        {"MoveNext", "次へ", "次のページへ移動します", "right", "PgDown"},
        {"MoveLast", "最後へ", "最後のページへ移動します", "last", "Ctrl+End"},
        {"ZoomIn", "拡大", "プレビューを拡大します", "zoom-in", "Ctrl++"},
        {"ZoomOut", "縮小", "プレビューを縮小します", "zoom-out", "Ctrl+-"},
    };
    return commands + offers.commands;
}

// Ids are parted by spaces, groups by a hyphen. Without page setup and moves, and with one command
// named Save, this gives "Close - Print - ZoomIn ZoomOut - Save".
QString itemsOf(const PreviewOffers& offers) {
    QString items = QStringLiteral("Close - Print ");
    if (offers.pageSetup) items += QStringLiteral("PageSet ");
    if (offers.pageMoves) items += QStringLiteral("- MoveTop MovePrev MoveNext MoveLast ");
    items += QStringLiteral("- ZoomIn ZoomOut");
    if (!offers.commands.isEmpty()) items += QStringLiteral(" -");
    for (const CommandBars::Command& command : offers.commands)
        items += u' ' + command.id;
    return items;
}

} // namespace

// offers is moved into m_offers, so the members after it must read m_offers. Pages begin two zoom
// steps below the natural size, at 1 / 1.44 or about 69 %, and two clicks on ZoomIn lead to 100 %.
frmPreview::frmPreview(QWidget* owner, PagedDocument& document, PrintSetup& setup, PreviewOffers offers)
    : QDialog(owner, Qt::Window),
      m_document(document),
      m_setup(setup),
      m_offers(std::move(offers)),
      m_zoom(m_offers.isDesigner ? 1 : 1 / (factor * factor)),
      m_bars(this, commandsOf(m_offers)),
      vpBack(new SheetView(document, setup)),
      lblProblems(new QLabel),
      lblPage(new QLabel),
      lblZoom(new QLabel),
      m_redraw([this] { redraw(); }, 100) {
    setWindowTitle(QStringLiteral("印刷プレビュー"));
    vpBack->setObjectName(QStringLiteral("vpBack"));
    lblProblems->setObjectName(QStringLiteral("lblProblems"));
    lblProblems->setWordWrap(true);
    lblProblems->setMargin(4);
    lblProblems->hide();

    auto* status = new QStatusBar;
    status->addWidget(lblPage, 1);
    status->addPermanentWidget(lblZoom);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    QToolBar* tools = m_bars.addToolBar(QStringLiteral("tbrMain"), itemsOf(m_offers));
    tools->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    layout->addWidget(tools);
    if (m_offers.bar) layout->addWidget(m_offers.bar);
    layout->addWidget(vpBack, 1);
    layout->addWidget(lblProblems);
    layout->addWidget(status);

    connect(&m_bars, &CommandBars::run, this, &frmPreview::runCommand);
    // The signal is sent in the middle of painting. Showing the label changes the layout and the
    // view's size, so it has to wait in the queue until the painting is over.
    connect(
        vpBack, &SheetView::drawn, this,
        [this](const QStringList& problems) {
            lblProblems->setText(QStringLiteral("このページには正しく印刷できない項目があります。\n") +
                                 problemsByKind(problems, 3));
            lblProblems->setToolTip(problems.join(u'\n'));
            lblProblems->setVisible(!problems.isEmpty());
        },
        Qt::QueuedConnection);

    // In the owner's place.
    resize(900, 700);
    if (owner) {
        setGeometry(owner->window()->geometry());
        // Only these two states are taken over; an owner in full screen doesn't make the preview
        // full screen.
        setWindowState(owner->window()->windowState() & (Qt::WindowMaximized | Qt::WindowMinimized));
    }
    // Comes last because it uses the labels, the tool bar and m_redraw.
    refresh();
}

SheetPlan frmPreview::plan() const {
    return SheetPlan(m_document.pageCount(), m_document.sheetStyle().spread);
}

// The moves may ask for a sheet before the first or after the last; showSheet brings it back into
// range. An id that isn't known here belongs to the feature and is passed on.
void frmPreview::runCommand(const QString& id) {
    vpBack->setFocus(); // what is being typed in the bar counts from now on
    if (id == u"Close")
        close();
    else if (id == u"Print")
        print();
    else if (id == u"PageSet")
        ShowPageSet();
    else if (id == u"MoveTop")
        showSheet(1);
    else if (id == u"MovePrev")
        showSheet(m_sheet - 1);
    else if (id == u"MoveNext")
        showSheet(m_sheet + 1);
    else if (id == u"MoveLast")
        showSheet(plan().sheetCount());
    else if (id == u"ZoomIn")
        setZoom(m_offers.isDesigner ? m_zoom + step : m_zoom * factor);
    else if (id == u"ZoomOut")
        setZoom(m_offers.isDesigner ? m_zoom - step : m_zoom / factor);
    else
        emit run(id);
}

void frmPreview::showSheet(int sheet) {
    // A document without pages has 0 sheets. The inner max keeps the upper limit at 1, as
    // std::clamp needs it no lower than the lower one.
    m_sheet = std::clamp(sheet, 1, std::max(1, plan().sheetCount()));
    updateToolBar();
    m_redraw.request();
}

void frmPreview::setZoom(double zoom) {
    const ZoomRule& rule = m_offers.isDesigner ? designerZoom : pageZoom;
    m_zoom = std::clamp(zoom, rule.least, rule.most);
    updateToolBar();
    m_redraw.request();
}

// The view reloads with the sheet it showed last; showSheet then corrects m_sheet, in case there
// are fewer sheets now, and requests the drawing.
void frmPreview::refresh() {
    vpBack->reload();
    showSheet(m_sheet);
}

void frmPreview::updateToolBar() {
    const SheetPlan sheets = plan();
    const ZoomRule& rule = m_offers.isDesigner ? designerZoom : pageZoom;
    m_bars.enable(QStringLiteral("MoveTop MovePrev"), m_sheet > 1);
    m_bars.enable(QStringLiteral("MoveNext MoveLast"), m_sheet < sheets.sheetCount());
    // Repeated steps of 0.2 don't add up exactly and may end a hair below 2. The tolerance counts
    // that as the limit, else the button would stay enabled without any visible effect.
    m_bars.setEnabled(QStringLiteral("ZoomIn"), m_zoom < rule.most - 0.001);
    m_bars.setEnabled(QStringLiteral("ZoomOut"), m_zoom > rule.least + 0.001);

    const int percent = int(std::lround(m_zoom * 100));
    // Designers get their own wording and return here, without the booklet mark.
    if (m_offers.isDesigner) {
        lblPage->setText(QStringLiteral("%1/%2ページ").arg(m_sheet).arg(sheets.sheetCount()));
        lblZoom->setText(QStringLiteral("ズーム%1%").arg(percent));
        return;
    }
    const QString mark = sheets.spread() == Spread::None ? QString() : QStringLiteral(" (袋とじ印刷)");
    lblPage->setText(
        m_offers.pageMoves
            ? QStringLiteral("%1 / %2 ページ%3  ").arg(m_sheet).arg(sheets.sheetCount()).arg(mark)
            : QString());
    lblZoom->setText(QStringLiteral("%1%").arg(percent));
}

void frmPreview::redraw() {
    const PointerHourglass wait;
    vpBack->showSheet(m_sheet, m_zoom);
    explainSpread();
}

void frmPreview::explainSpread() {
    constexpr int a3 = 8;
    if (!m_offers.explainsSpread || m_hasExplained || plan().spread() == Spread::None ||
        m_setup.chosenPaper().number == a3)
        return;
    // Set before the message appears, so that a redraw in the meantime doesn't bring it a second
    // time.
    m_hasExplained = true;
    Messages::inform(
        this,
        QStringLiteral(
            "現在、1 枚の用紙に 2 ページ分印刷する袋とじ印刷をおこなう設定になっています。\n\n"
            "奇数ページまたは偶数ページしか表示／印刷されない場合は、[設定] ボタンをクリックして、\n"
            "[スタイル] - [袋とじ印刷] を [なし] に設定して下さい。"),
        windowTitle());
}

void frmPreview::ShowPageSet() {
    // The pages are noted under the old spread, because the sheet number may mean other pages
    // after the setup. Page 5 alone is sheet 5; with FirstPlace it is found again on sheet 3.
    const SheetPlan::Pair pages = plan().pagesOn(m_sheet);
    if (!m_offers.pageSetup || !m_offers.pageSetup(this)) return;
    m_sheet = plan().sheetOf(pages.first != 0 ? pages.first : pages.second); // booklets may be new
    refresh();
}

void frmPreview::print() {
    PrintCommand command{m_document, m_setup};
    // Handed over as a function, since the page setup can change m_sheet while the command is
    // still running.
    command.currentSheet = [this] { return m_sheet; };
    command.refresh = [this] { refresh(); };
    command.parity = m_offers.parity;
    if (m_offers.pageSetup) command.pageSetup = [this] { ShowPageSet(); };
    // The refresh is left out only when the user cancelled.
    if (command.run(this) != PrinterDialog::Cancelled) refresh();
}
