/*
 * Shows one photo record through tabs: the photo, its figure and its reference drawings, with the
 * choices that belong to the current tab. setPhoto() takes the record and fits the tabs to it;
 * showTab() loads the tab's file and then calls showChoices(), which fills the controls from
 * m_photo. A change by the user goes through write() to the database, after which the record is
 * read again and saved() goes out. m_filling is set while code moves tabs or fills controls, so
 * that their signals neither load nor write anything.
 */
#include "PicturePane.h"

#include "Icons.h"
#include "Messages.h"
#include "Paths.h"
#include "PictureView.h"
#include "ProjectDatabase.h"
#include "WheelGuard.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basShell.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QPushButton>
#include <QTabBar>
#include <QToolButton>

// The values are indices of tabPhoto, and the drawings count on from the last one: index 2 is
// drawing 1, index 4 is drawing 3.
enum Tab { PhotoTab, FigureTab, FirstDrawingTab };

// A job may come from anybody: what it names is opened only when it is something to look at.
static bool isDocument(const QString& path) {
    static const QStringList extensions =
        QString("bmp csv dig doc docx dwg dxf emf gif jpeg jpg jtd odp ods odt p21 pdf png ppt pptx rtf sfc "
                "tif tiff txt wmf xls xlsx")
            .split(' ');
    // Only the part after the last dot counts, in lower case: PLAN.DWG passes as dwg, while
    // plan.pdf.exe is judged as exe and turned down.
    return extensions.contains(QFileInfo(path).suffix().toLower());
}

static QToolButton* makeButton(const char* name, const char* icon, const char* tip) {
    auto* button = new QToolButton;
    button->setObjectName(name);
    button->setIcon(Icons::get(icon));
    button->setToolTip(tip);
    button->setAutoRaise(true);
    // Disabled until enableFileCommands() says what can be done.
    button->setEnabled(false);
    return button;
}

// IkDisp is declared first in the class, so it exists by the time pnlDraShow is made as its child
// and lies on top of the picture.
PicturePane::PicturePane(ProjectDatabase& job, QWidget* parent)
    : QWidget(parent),
      IkDisp(new PictureView),
      m_job(job),
      tabPhoto(new QTabBar),
      scmdOpen(makeButton("scmdOpen", "open", "開く")),
      scmdEdit(makeButton("scmdEdit", "edit", "編集")),
      scmdDelete(makeButton("scmdDelete", "delete", "削除")),
      chkFlagsXMLExport(new QCheckBox("提出する")),
      cboPrint(new QComboBox),
      cboFigure(new QComboBox),
      chkPrint(new QCheckBox("印刷する")),
      pnlDraShow(new QPushButton(IkDisp)) {
    tabPhoto->setObjectName("tabPhoto");
    chkFlagsXMLExport->setObjectName("chkFlagsXMLExport");
    cboPrint->setObjectName("cboPrint");
    cboFigure->setObjectName("cboFigure");
    chkPrint->setObjectName("chkPrint");
    pnlDraShow->setObjectName("pnlDraShow");
    // In the order of enum Tab. No signal is connected yet, so the first tab becomes current
    // without showTab() running.
    for (const char* caption : {"写真(&P)", "豆図(&G)", "参考図1"})
        tabPhoto->addTab(caption);
    tabPhoto->setExpanding(false);
    cboPrint->addItems(
        {"0 - 印刷する", "1 - 印刷しない", "2 - アルバムのみ印刷する", "3 - サムネイルのみ印刷する"});
    cboFigure->addItems({"0 - 印刷しない", "1 - 選択したファイルを印刷する",
                         "2 - 豆図に [参考図 1] を印刷する", "3 - 豆図に [参考図 2] を印刷する",
                         "4 - 豆図に [参考図 3] を印刷する"});
    for (QWidget* control : std::initializer_list<QWidget*>{tabPhoto, cboPrint, cboFigure})
        WheelGuard::guard(control);
    // Who ticks or chooses by mouse goes on where he was writing.
    for (QWidget* control :
         std::initializer_list<QWidget*>{chkFlagsXMLExport, cboPrint, cboFigure, chkPrint, pnlDraShow})
        control->setFocusPolicy(Qt::TabFocus);
    IkDisp->setZoomLimits(std::pow(1.2, -17), std::pow(1.2, 14));
    pnlDraShow->hide();

    auto* choices = new QHBoxLayout;
    choices->setSpacing(3);
    for (QWidget* control : std::initializer_list<QWidget*>{scmdOpen, scmdEdit, scmdDelete, chkFlagsXMLExport,
                                                            cboPrint, cboFigure, chkPrint})
        choices->addWidget(control);
    choices->addStretch();
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(4, 0, 4, 0);
    layout->setSpacing(3);
    layout->addWidget(tabPhoto);
    layout->addLayout(choices);
    layout->addWidget(IkDisp, 1);

    connect(tabPhoto, &QTabBar::currentChanged, this, [this] {
        if (m_filling) return;
        showTab();
        emit tabChanged();
    });
    connect(pnlDraShow, &QPushButton::clicked, this, &PicturePane::openDrawing);
    connect(scmdOpen, &QToolButton::clicked, this, [this] { emit run("PHOTO_OPEN"); });
    connect(scmdEdit, &QToolButton::clicked, this, [this] { emit run("PHOTO_EDIT"); });
    connect(scmdDelete, &QToolButton::clicked, this, [this] { emit run("PHOTO_DELETE"); });
    // The double click doesn't pass through the button, so it has to ask whether editing is
    // enabled.
    connect(IkDisp, &PictureView::doubleClicked, this, [this] {
        if (scmdEdit->isEnabled()) emit run("PHOTO_EDIT");
    });
    connect(chkFlagsXMLExport, &QCheckBox::toggled, this, [this](bool on) {
        write({{"FlagsXMLExport", int(on)}});
    });
    // The inverse of what showChoices() does: choice 2 writes FlagsPrint1 = 1 and FlagsPrint2 = 0,
    // choice 1 writes 0 to both.
    connect(cboPrint, &QComboBox::currentIndexChanged, this, [this](int choice) {
        write({{"FlagsPrint1", int(choice == 0 || choice == 2)},
               {"FlagsPrint2", int(choice == 0 || choice == 3)}});
    });
    connect(cboFigure, &QComboBox::currentIndexChanged, this, [this](int choice) {
        write({{"FigFileFlags", choice}});
    });
    connect(chkPrint, &QCheckBox::toggled, this, [this](bool on) {
        write({{"DraFilePrint1", int(on)}}, drawing());
    });
    showPhoto({});
}

int PicturePane::drawing() const {
    // Index 3 gives 3 - 2 + 1 = 2; the photo gives -1 and the figure 0, both of which end as 0.
    return std::max(tabPhoto->currentIndex() - FirstDrawingTab + 1, 0);
}

void PicturePane::chooseTab(int drawing) {
    tabPhoto->setCurrentIndex(drawing > 0 ? FirstDrawingTab + drawing - 1 : PhotoTab);
}

void PicturePane::setForAlbum(bool on) {
    m_isForAlbum = on;
    showChoices();
}

void PicturePane::setViewOnly() {
    // Set before showPhoto(), which then drops the tab for a new drawing and hides the choices.
    m_isViewOnly = true;
    tabPhoto->setTabVisible(FigureTab, false);
    tabPhoto->setTabEnabled(FigureTab, false); // keys would still reach it
    showPhoto({});
}

bool PicturePane::isFigureTab() const {
    return tabPhoto->currentIndex() == FigureTab;
}

QString PicturePane::file() const {
    // On the tab that waits for a new drawing, value() finds nothing and gives an empty record, so
    // the name is empty. A name that IsInJob() turns down counts as no file, too.
    const int number = drawing();
    const QString name = number > 0      ? m_photo.DraFiles.value(number - 1).DraFullFileName
                         : isFigureTab() ? m_photo.FigFullFileName
                                         : m_photo.PicFullFileName;
    return name.isEmpty() || !mdlLXCommon::IsInJob(name) ? QString() : Paths::resolve(name);
}

bool PicturePane::showsPicture() const {
    return !IkDisp->isEmpty();
}

bool PicturePane::showsFile() const {
    return showsPicture() || !pnlDraShow->isHidden();
}

bool PicturePane::hasEntry() const {
    const int number = drawing();
    return number > 0      ? number <= m_photo.DraFiles.size()
           : isFigureTab() ? !m_photo.FigFileName.isEmpty()
                           : m_photo.picid != 0;
}

PhotoFiles::Place PicturePane::place() const {
    using enum PhotoFiles::Part;
    return {m_photo.picid, drawing() > 0 ? Drawing : isFigureTab() ? Figure : Photo, drawing()};
}

void PicturePane::enableFileCommands(bool canOpen, bool canEdit, bool canDelete) {
    scmdOpen->setEnabled(canOpen);
    scmdEdit->setEnabled(canEdit);
    scmdDelete->setEnabled(canDelete);
}

// --- showing ---------------------------------------------------------------------------------------------

void PicturePane::showPhoto(const PicInfo3& photo) {
    setPhoto(photo);
    showTab();
}

void PicturePane::setPhoto(const PicInfo3& photo) {
    const bool isAnother = photo.picid != m_photo.picid;
    m_photo = photo;
    // Adding and removing tabs can move the current one; the flag keeps currentChanged from
    // loading a file, which is left to showTab().
    m_filling = true;
    // Who describes drawings stays at their tab, also where the next photo has none.
    if (isAnother && m_isViewOnly && drawing() > photo.DraFiles.size()) tabPhoto->setCurrentIndex(PhotoTab);
    // With two drawings there are 2 + 2 + 1 = 5 tabs, the last for a new drawing; to look at only,
    // there are 4.
    const int tabs = FirstDrawingTab + int(photo.DraFiles.size()) + (m_isViewOnly ? 0 : 1);
    while (tabPhoto->count() > tabs)
        tabPhoto->removeTab(tabPhoto->count() - 1);
    while (tabPhoto->count() < tabs)
        tabPhoto->addTab(QString("参考図%1").arg(tabPhoto->count() - FirstDrawingTab + 1));
    m_filling = false;
}

void PicturePane::expectPhoto(const PicInfo3& photo) {
    const QString& path = photo.PicFullFileName;
    if (tabPhoto->currentIndex() != PhotoTab || path.isEmpty() || !mdlLXCommon::IsInJob(path)) return;
    // The same file and turns that showTab() asks for, so the two calls have to change together.
    IkDisp->expect(mdlLXCommon::ShownFile(Paths::resolve(path)), photo.PicFileRotate);
}

void PicturePane::showTab() {
    const QString path = file();
    // The turns are those of the photo; figures and drawings are loaded unturned.
    const int turns = tabPhoto->currentIndex() == PhotoTab ? m_photo.PicFileRotate : 0;
    const bool isShown = IkDisp->load(path.isEmpty() ? path : mdlLXCommon::ShownFile(path), turns);
    // After load(), because showChoices() asks showsPicture() whether the print box of a drawing
    // is enabled.
    showChoices();
    // The button stands in for a drawing that can't be shown but whose file is there.
    pnlDraShow->setVisible(!isShown && drawing() > 0 && QFileInfo(path).isFile());
    if (pnlDraShow->isHidden()) return;
    pnlDraShow->setText(
        QString(" 参考図ファイルを表示 \n （ %1形式 ）  ").arg(basFileIO::GetFileTypeName(path)));
    pnlDraShow->adjustSize();
    // The new text changes the size of the button, and the handler that centres it doesn't look at
    // its event, so null will do.
    resizeEvent(nullptr);
}

void PicturePane::resizeEvent(QResizeEvent*) {
    QRect place(QPoint(), pnlDraShow->sizeHint());
    place.moveCenter(IkDisp->rect().center());
    pnlDraShow->setGeometry(place);
}

void PicturePane::showChoices() {
    m_filling = true;
    const int number = drawing();
    const bool isPhotoTab = tabPhoto->currentIndex() == PhotoTab;
    chkFlagsXMLExport->setVisible(isPhotoTab);
    cboPrint->setVisible(isPhotoTab && !m_isForAlbum);
    cboFigure->setVisible(isFigureTab());
    chkPrint->setVisible(number > 0);
    scmdDelete->setVisible(!isPhotoTab);
    if (m_isViewOnly)
        for (QWidget* control : std::initializer_list<QWidget*>{
                 scmdOpen, scmdEdit, scmdDelete, chkFlagsXMLExport, cboPrint, cboFigure, chkPrint})
            control->hide();

    const bool canEdit = m_photo.picid != 0 && !m_job.IsReadOnly();
    for (QWidget* control : std::initializer_list<QWidget*>{chkFlagsXMLExport, cboPrint, cboFigure})
        control->setEnabled(canEdit);
    // The box stays disabled on the tab for a new drawing and for a file that can't be shown as a
    // picture.
    chkPrint->setEnabled(canEdit && number <= m_photo.DraFiles.size() && showsPicture());

    const bool inAlbums = m_photo.FlagsPrint1 != 0, onSheets = m_photo.FlagsPrint2 != 0;
    chkFlagsXMLExport->setChecked(m_photo.picid && m_photo.FlagsXMLExport);
    // Equal flags give 0 when both are set and 1 when neither is; otherwise 2 is albums only and 3
    // is thumbnails only.
    cboPrint->setCurrentIndex(inAlbums == onSheets ? (inAlbums ? 0 : 1) : (inAlbums ? 2 : 3));
    // A value outside 0 to 4 in the record shows as the nearest choice.
    cboFigure->setCurrentIndex(std::clamp(m_photo.FigFileFlags, 0, cboFigure->count() - 1));
    chkPrint->setChecked(number > 0 && m_photo.DraFiles.value(number - 1).DraFilePrint1);
    m_filling = false;
}

// --- changing --------------------------------------------------------------------------------------------

void PicturePane::write(const QList<std::pair<QString, QVariant>>& columns, int drawing) {
    if (m_filling || !m_photo.picid) return;
    using basErrTrap::reported;
    const bool isSaved =
        reported([&] { return mdlLXDBPicInfoData::SetColumns(m_job, m_photo.picid, columns, drawing); });
    if (isSaved) reported([&] { m_photo = mdlLXDBPicInfoData::GetPicInfo(m_job, m_photo.picid); });
    // Runs after a failed write as well: m_photo is then still the old record, so the controls go
    // back to it.
    showChoices();
    if (isSaved) emit saved();
}

void PicturePane::openDrawing() {
    const QString path = file();
    if (!QFileInfo(path).isFile())
        return Messages::warn(
            window(), QString("参考図ファイル [%1] が存在しません。").arg(basFileIO::GetFileName(path)),
            "参考図の表示");
    if (!isDocument(path))
        return Messages::warn(window(),
                              QString("参考図ファイル [%1] は図面や文書ではないため、開くことができません。")
                                  .arg(basFileIO::GetFileName(path)),
                              "参考図の表示");
    basShell::ShellOpen(path, window(), true);
}
