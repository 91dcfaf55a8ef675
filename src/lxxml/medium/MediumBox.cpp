/*
 * Turns a typed or chosen path into a StandardVersion and shows its main data in five rows.
 * Everything goes through detect, which reads the medium afresh and refills the rows: Enter calls
 * it quietly, while read adds a warning when nothing is found. choose sets the path, reads it and
 * then warns of missing photo data. The texts of the rows, their captions and the summary
 * therefore belong to the last detection, not to a path edited since.
 */
#include "MediumBox.h"

#include "FolderNames.h"
#include "Messages.h"
#include "Standards.h"
#include "WizardFrame.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"
#include "frmMediaCheckMsg.h"

#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

// The same order holds for the captions added in the constructor and for the texts in detect;
// change all three together.
enum RowNumber { StandardRow, NumberRow, NameRow, BeginRow, EndRow };

// The name given by the medium itself wins. After it come the titles for the codes of works, then
// of services, and the photo standard last; with none of them the result is empty.
static QString standardOf(const StandardVersion& medium) {
    if (!medium.StandardName.isEmpty()) return medium.StandardName;
    const StandardSettings& codes = medium.Codes;
    if (codes.IndexC == 1) return "土木200108-01"; // their files don't tell
    if (codes.IndexC == 2) return "電通200307-01";
    if (const auto* works = Standards::works(codes.IndexC)) return QString::fromUtf16(works->title);
    if (const auto* services = Standards::services(codes.IndexD)) return QString::fromUtf16(services->title);
    if (!medium.PhotoStandardName.isEmpty()) return medium.PhotoStandardName;
    const auto* photo = Standards::photo(codes.Photo);
    return photo ? QString::fromUtf16(photo->title) : QString();
}

MediumBox::MediumBox(const QString& hint, const QString& pathCaption, const QString& usualPlace,
                     const QString& noMedium)
    : m_usualPlace(usualPlace),
      m_noMedium(noMedium),
      txtKoji(new QLineEdit),
      fraInfo(new QGroupBox("XML情報")) {
    txtKoji->setObjectName("txtKoji");
    txtKoji->installEventFilter(this);
    basStandardCtrl::SelectAllOnFocus(txtKoji);
    connect(txtKoji, &QLineEdit::textChanged, this, &MediumBox::pathChanged);
    auto* label = new QLabel(pathCaption);
    label->setBuddy(txtKoji);
    auto* cmdSelect = new QPushButton("選択(&S)...");
    cmdSelect->setObjectName("cmdSelect");
    // Otherwise Enter in a dialog could press this button and open the browser.
    cmdSelect->setAutoDefault(false);
    connect(cmdSelect, &QPushButton::clicked, this, &MediumBox::choose);

    auto* rows = new QGridLayout(fraInfo);
    for (const char* text : {"適用基準:", "工事番号:", "工事名称:", "工期開始日:", "工期終了日:"})
        addRow(rows, text);
    rows->setColumnStretch(1, 1);

    auto* paragraph = new QLabel(hint);
    paragraph->setWordWrap(true);
    auto* layout = new QGridLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(paragraph, 0, 0, 1, 2);
    layout->addWidget(label, 1, 0);
    layout->addWidget(txtKoji, 2, 0);
    layout->addWidget(cmdSelect, 2, 1);
    layout->addWidget(fraInfo, 3, 0, 1, 2);
}

void MediumBox::addRow(QGridLayout* layout, const QString& rowCaption) {
    const Row row{new QLabel(rowCaption), new QLabel};
    // The values come from files on the medium; a name with angle brackets must show as it is and
    // not be taken for rich text.
    row.value->setTextFormat(Qt::PlainText);
    row.value->setWordWrap(true);
    row.caption->setAlignment(Qt::AlignTop);
    row.value->setAlignment(Qt::AlignTop);
    // Taken before the row is appended, so the first row gets 0, which is StandardRow.
    const int number = int(m_rows.size());
    layout->addWidget(row.caption, number, 0);
    layout->addWidget(row.value, number, 1);
    m_rows << row;
}

// Enter shows what the medium is, and leaves the user time to read it.
bool MediumBox::eventFilter(QObject* watched, QEvent* event) {
    // Enter is swallowed even when nothing is found, so it can't press the wizard's default
    // button. Other keys go on to the field.
    if (watched != txtKoji || event->type() != QEvent::KeyPress) return QWidget::eventFilter(watched, event);
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
    if (detect()) WizardFrame::offerNext(this);
    return true;
}

QString MediumBox::path() const {
    return txtKoji->text();
}

void MediumBox::setPath(const QString& path) {
    txtKoji->setText(path);
}

void MediumBox::takeFocus() {
    txtKoji->setFocus();
}

QString MediumBox::folder() const {
    // A relative path counts from the current directory, and so would an empty one; detect
    // therefore tests for empty text before it asks for the folder.
    const QString path = QDir().absoluteFilePath(txtKoji->text().trimmed());
    return basFileExist::FileExists(path) ? basFileIO::GetParentPath(path) : path;
}

bool MediumBox::detect() {
    // Emptied first, so that with an empty path nothing of the medium read before remains.
    m_medium = {};
    const bool isMedium = !txtKoji->text().trimmed().isEmpty() && m_medium.GetVersion(folder());
    const bool isService = isEngagement();
    // A medium with both codes counts as works, since isEngagement needs IndexC to be 0. With
    // neither code the captions stay as they were.
    if (isService || m_medium.Codes.IndexC != 0) {
        fraInfo->setTitle(isService ? "業務情報:" : "工事情報:");
        m_rows[NumberRow].caption->setText(isService ? "設計書コード:" : "工事番号:");
        m_rows[NameRow].caption->setText(isService ? "業務名称:" : "工事名称:");
        m_rows[BeginRow].caption->setText(isService ? "履行期間-着手:" : "工期開始日:");
        m_rows[EndRow].caption->setText(isService ? "履行期間-完了:" : "工期終了日:");
    }
    const QString texts[] = {standardOf(m_medium), m_medium.KojiNumber, m_medium.KojiName, m_medium.KokiBegin,
                             m_medium.KokiEnd};
    // Runs over the rows, so each added row needs its entry in texts, or this reads past the end.
    for (int i = 0; i < m_rows.size(); ++i)
        m_rows[i].value->setText(texts[i]);
    return isMedium;
}

bool MediumBox::read() {
    if (detect()) return true;
    QStringList lines;
    // detect leaves m_medium filled even when it fails, which lets this case be told apart from an
    // empty folder.
    if (m_medium.HasSeveral)
        lines << "このフォルダには、提出データが複数あります。\n"
                 "その中から、読み込む提出データのフォルダを選択してください。";
    else if (!m_noMedium.isEmpty())
        lines << m_noMedium;
    else
        lines << "提出データが見つかりませんでした。\n" + txtKoji->text()
              << "INDEX_C.XML や PHOTO.XML などの管理ファイルがあるフォルダを選択してください。";
    if (const QString hidden = FolderNames::whyHidden(folder()); !hidden.isEmpty()) lines << hidden;
    Messages::warn(window(), lines.join("\n\n"), window()->windowTitle());
    return false;
}

void MediumBox::choose() {
    QString start = basFileIO::RemoveBackslash(txtKoji->text().trimmed());
    // A place that doesn't answer isn't asked whether it exists, which could take long. Without a
    // usual place the browser gets the typed path all the same.
    if (!basFileIO::AnswersInTime(start) || !QFileInfo::exists(start))
        start = m_usualPlace.isEmpty() ? start : m_usualPlace;
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title =
        QString("INDEX_C や INDEX_D など XML ファイル%1、または『工事写真の撮り方』に沿った営繕工事写真の"
                "場合は、工事名称の付いているルートフォルダを選択してください。")
            .arg(m_isForImport ? "のあるフォルダ" : QString());
    browser->Flags =
        CSHBF::FileSystemOnly | CSHBF::NewDialogStyle | CSHBF::NoNewFolderButton | CSHBF::BrowseIncludeFiles;
    browser->RootID = -1;
    browser->Path = start;
    const QString chosen = browser->Show(this);
    if (chosen.isEmpty()) return;
    // The text must be set before read, which takes the path from the field.
    txtKoji->setText(chosen);
    if (!read()) return;
    WizardFrame::offerNext(this);

    if (m_medium.isBuildingWorks()) return; // photos of building works have no management file
    if (!m_isForImport) frmMediaCheckMsg::showWhenNeeded(m_medium.RootFile, window());
    // This only warns: the next button has already been offered, and the user may go on without
    // photos.
    if (!basFileExist::FileExists(m_medium.PhotoFile))
        Messages::warn(window(),
                       "写真管理ファイル「PHOTO.XML」が見つかりませんでした。　\n"
                       "写真のデータが含まれているメディアを挿入 または 選択してください。 ",
                       window()->windowTitle());
}

QString MediumBox::standardName() const {
    return standardOf(m_medium);
}

QString MediumBox::summary() const {
    QStringList lines;
    for (const Row& row : m_rows) {
        // Rows are told apart by their address, so the loop must go by reference; a copy would
        // match none. An empty line follows the standard and the end date.
        lines << row.caption->text() + (&row == &m_rows[StandardRow] ? " " : "") + row.value->text();
        if (&row == &m_rows[StandardRow] || &row == &m_rows[EndRow]) lines << QString();
    }
    lines << "読込元 : " + txtKoji->text();
    return lines.join('\n');
}
