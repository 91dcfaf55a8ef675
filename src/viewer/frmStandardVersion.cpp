/*
 * Shows which standards a medium follows, one read-only line for its index file and one for its
 * photos. The constructor does all the work: it decides between works and services, looks up both
 * standards, and fills each line with the program's full title or with the name the medium gives
 * itself. The dialog changes nothing in the medium, and OK just closes it.
 */
#include "frmStandardVersion.h"

#include "DeliveryDocuments.h"
#include "StandardVersion.h"
#include "Standards.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QFileInfo>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

static QLineEdit* titleBox(const char* name, const QString& title) {
    auto* box = new QLineEdit(title);
    box->setObjectName(name);
    box->setReadOnly(true);
    box->setMinimumWidth(box->fontMetrics().horizontalAdvance(u'あ') * 46);
    // QLineEdit leaves the cursor behind the last character, so a title wider than the box would
    // show its end instead of its beginning.
    box->setCursorPosition(0);
    return box;
}

// A later edition than the program knows is read by the rules of an earlier one, but calls itself by its
// name.
static QString titleOf(const Standards::Index* index, const QString& ownName) {
    // An empty own name counts as known, so the title comes from the index alone. Without an index
    // the own name is shown, even when it is empty.
    const bool isKnown = index && (ownName.isEmpty() || ownName == QString::fromUtf16(index->name));
    return isKnown ? QString::fromUtf16(index->title) : ownName;
}

frmStandardVersion::frmStandardVersion(const StandardSettings& medium, const StandardVersion& version,
                                       QWidget* owner)
    : QDialog(owner) {
    setObjectName("frmStandardVersion");
    setWindowTitle("XML情報");
    // Both signs must speak for works: with IndexD 0 but a root file index_d.xml, the medium is
    // still shown as services.
    const bool isWorks = medium.IndexD == 0 &&
                         !QFileInfo(version.RootFile).fileName().startsWith("INDEX_D", Qt::CaseInsensitive);
    const Standards::Index* index =
        isWorks ? Standards::works(medium.IndexC) : Standards::services(medium.IndexD);
    // Where photos rule the whole medium, their standard stands for both.
    const Standards::Photo* photo = Standards::photo(medium.Photo);
    auto* layout = new QFormLayout(this);
    layout->addRow("適用基準", new QWidget);
    layout->addRow(isWorks ? "工事情報:" : "業務情報:",
                   titleBox("txtIndex", titleOf(index, version.StandardName)));
    const bool isKnown = photo && !DeliveryDocuments::isOtherEdition(version.PhotoStandardName, medium.Photo);
    layout->addRow("写真情報:", titleBox("txtPhoto", isKnown ? QString::fromUtf16(photo->title)
                                                             : version.PhotoStandardName));
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    layout->addRow(buttons);
    basMoveForm::CenterForm(this, 2, 3);
}
