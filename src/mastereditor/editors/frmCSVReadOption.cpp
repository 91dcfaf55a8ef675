/*
 * Lets the user choose a table, shows how it divides into names, and writes it as the
 * classification file. A file has to be opened first; after that a new separator parses the table
 * again through read, while a new first line goes through preview alone. The finish button just
 * closes the window, and writing is left to UpdateTaikeiData. Preview and writing ask the same
 * source with the same first line, so they agree on the rows.
 */
#include "frmCSVReadOption.h"

#include "CountBox.h"
#include "CsvFiles.h"
#include "Failure.h"
#include "FlexGrid.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "TaikeiFile.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QFileInfo>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

// Limits the preview; the rows after these are written all the same.
static constexpr int previewRows = 99;

frmCSVReadOption::frmCSVReadOption(QWidget* owner)
    : QDialog(owner),
      optComma(new QRadioButton("カンマ(&C)")),
      optTab(new QRadioButton("タブ(&T)")),
      txtStartRow(new CountBox),
      lblTable(new QLabel("ファイルのプレビュー")),
      vfaTable(new FlexGrid) {
    setWindowTitle("大系ファイルの読み込み");
    // Matches the separator that the constructor of TaikeiSource uses.
    optComma->setChecked(true);
    txtStartRow->setObjectName("txtStartRow");
    txtStartRow->setRange(1, 999);
    auto* lblStartRow = new QLabel("取り込み開始行(&R):");
    lblStartRow->setBuddy(txtStartRow);
    auto* cmdFileOpen = new QPushButton("ファイル選択(&S)...");
    cmdFileOpen->setObjectName("cmdFileOpen");
    cmdFileOpen->setAutoDefault(false);

    vfaTable->setObjectName("vfaTable");
    vfaTable->setColumnCount(TaikeiFile::levels);
    // Row 0 holds the headings, so the data begins at row 1.
    vfaTable->setRowCount(previewRows + 1);
    vfaTable->setFixedRows(1);
    vfaTable->setResizing(FlexGrid::ResizeColumns);
    vfaTable->setLastColumnExtends(true);
    // The headings stand in the order of the path. The column goes up in the second call, so that
    // width and text go to the same one.
    int column = 0;
    for (const char* name :
         {"事業区分(レベル0)", "工事区分(レベル1)", "工種(レベル2)", "種別(レベル3)", "細別(レベル4)"}) {
        vfaTable->setColumnWidth(column, 150);
        vfaTable->setText(0, column++, name);
    }

    auto* buttons = new QDialogButtonBox;
    QPushButton* cmdFinish = buttons->addButton("完了(&F)", QDialogButtonBox::AcceptRole);
    cmdFinish->setObjectName("cmdFinish");
    cmdFinish->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setObjectName("cmdCancel");

    auto* options = new QHBoxLayout;
    options->addWidget(new QLabel("区切り文字"));
    options->addWidget(optComma);
    options->addWidget(optTab);
    options->addSpacing(24);
    options->addWidget(lblStartRow);
    options->addWidget(txtStartRow);
    options->addStretch();
    options->addWidget(cmdFileOpen);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(options);
    layout->addWidget(lblTable);
    layout->addWidget(vfaTable, 1);
    layout->addWidget(buttons);
    resize(800, 460);

    // The two radio buttons exclude each other, so this one signal tells of a change in either
    // direction. Connecting both would parse twice.
    connect(optTab, &QRadioButton::toggled, this, &frmCSVReadOption::read);
    connect(txtStartRow, &QSpinBox::valueChanged, this, &frmCSVReadOption::preview);
    connect(cmdFileOpen, &QPushButton::clicked, this, &frmCSVReadOption::chooseFile);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    basMoveForm::CenterForm(this);
}

bool frmCSVReadOption::chooseFile() {
    // Before the window is shown, the file dialog has to belong to the parent.
    QWidget* owner = isVisible() ? this : parentWidget();
    const QString path = CsvFiles::toOpen(owner, "大系データの読み込み", m_folder);
    // Without a choice the table opened before stays.
    return !path.isEmpty() && openFile(path);
}

bool frmCSVReadOption::openFile(const QString& path) {
    const PointerHourglass hourglass;
    try {
        // The assignment happens only when the constructor didn't throw, so after a failure the
        // earlier table, its folder and its label remain.
        m_source = TaikeiSource(Paths::readFile(path));
    } catch (const Failure& failure) {
        Messages::warn(isVisible() ? this : parentWidget(), failure.description(), windowTitle());
        return false;
    }
    const QFileInfo file(path);
    m_folder = file.path();
    lblTable->setText(QString("ファイル '%1' のプレビュー").arg(file.fileName()));
    // The constructor has parsed with commas; this parses again with the chosen separator, which
    // matters when tabs are set.
    read();
    return true;
}

void frmCSVReadOption::read() {
    // When parsing fails, TaikeiSource throws before it changes its title or lines, so the preview
    // shows the earlier ones.
    basErrTrap::reported(
        [&] { m_source.read(optTab->isChecked() ? QuotedRecords::Tabs : QuotedRecords::Commas); });
    preview();
}

void frmCSVReadOption::preview() {
    const QList<QStringList> rows = m_source.rows(txtStartRow->value());
    // Goes through the whole grid, not just the rows there are: value gives an empty text beyond
    // the end, and that clears what a longer table left behind.
    for (int row = 0; row < previewRows; ++row)
        for (int column = 0; column < TaikeiFile::levels; ++column)
            vfaTable->setText(row + 1, column, rows.value(row).value(column));
}

bool frmCSVReadOption::UpdateTaikeiData(const QString& path) {
    const PointerHourglass hourglass;
    // Takes the whole table from the chosen line on, not just the part in the preview.
    const QList<QStringList> rows = m_source.rows(txtStartRow->value());
    if (rows.isEmpty()) {
        Messages::warn(parentWidget(), "取り込みできる行がありません。取り込みはおこないませんでした。",
                       windowTitle());
        return false;
    }
    QStringList lacking;
    // The content is complete in memory before the file is touched. The notices below follow a
    // successful write, so none of them speaks of a file that wasn't written.
    const QByteArray content = TaikeiFile::make(m_source.title(), rows, &lacking);
    if (!basErrTrap::reported([&] { Paths::writeFile(path, content); })) return false;
    CsvFiles::tellLacking(parentWidget(), windowTitle(), lacking);
    // Rows with a gap are a notice, not a failure: the result stays true, and the message names
    // them by their full path.
    QStringList cut;
    for (const QStringList& row : rows)
        if (TaikeiFile::isCutShort(row)) cut << row.join(" / ");
    if (!cut.isEmpty())
        Messages::warn(parentWidget(),
                       "途中の名称が空欄のため、次の行は空欄の手前までを取り込みました。\n\n" +
                           Messages::listOf(cut, 10),
                       windowTitle());
    return true;
}
