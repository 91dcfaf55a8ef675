/*
 * Builds the dialog that lists the offers of a registration file, with a tick box and the content
 * for each. The constructor sets up the frame with an empty grid, addRow fills it from the top,
 * and after exec the caller asks Check for each row. Rows are numbered from 0 in the order in
 * which they were added.
 */
#include "frmRegistration.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QScrollArea>

frmRegistration::frmRegistration(const QString& system, const QString& version, QWidget* owner)
    : QDialog(owner),
      m_rows(new QGridLayout),
      m_doubts(new QLabel("チェックのない項目は、ファイルのコードから調べた名称です。"
                          "内容を確かめてからチェックをつけてください。")) {
    setWindowTitle("読み込み確認");
    auto* layout = new QVBoxLayout(this);
    auto* source = new QHBoxLayout;
    // A part that the file doesn't tell is left out together with its caption.
    for (const auto& [caption, text] :
         {std::pair("システム名 :", system), std::pair("バージョン :", version)})
        if (!text.isEmpty()) source->addWidget(new QLabel(caption + (' ' + text)));
    source->addStretch();
    layout->addLayout(source);
    layout->addWidget(
        new QLabel("読み込むデータにチェックをつけて下さい。（読み込みデータが無いものは空白になります）"));

    auto* rows = new QWidget;
    rows->setLayout(m_rows);
    m_rows->setColumnStretch(1, 1);
    m_rows->setHorizontalSpacing(16);
    m_rows->setVerticalSpacing(3);
    m_rows->addWidget(new QLabel("項 目 名"), 0, 0);
    m_rows->addWidget(new QLabel("内　　　　　　　　　容"), 0, 1);
    auto* area = new QScrollArea;
    area->setWidget(rows);
    area->setWidgetResizable(true);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setFocusPolicy(Qt::NoFocus);
    layout->addWidget(area, 1);

    layout->addWidget(m_doubts);
    // Stays hidden until addRow meets a doubtful value.
    m_doubts->hide();

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setObjectName("cmdOK");
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setObjectName("cmdCancel");
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addWidget(buttons);
    resize(720, 640);
}

void frmRegistration::addRow(const QString& caption, const KarteText& value) {
    // The number of boxes so far is the new row's index, the one that Check takes. In the grid it
    // lies one lower, because the captions occupy grid row 0.
    const int row = int(m_boxes.size());
    auto* box = new QCheckBox(caption);
    box->setObjectName(QString("chkTitle%1").arg(row));
    box->setEnabled(!value.isEmpty());
    // A doubtful value starts without a tick but can be ticked. An empty one is disabled as well,
    // so the user can't select it.
    box->setChecked(!value.isEmpty() && !value.isDoubtful);
    auto* details = new QLabel(value.isEmpty() ? "(読み込みデータがありません)"
                                               : (value.code + ' ' + value.text).trimmed());
    details->setObjectName(QString("lblDetails%1").arg(row));
    // The text comes from a file, and a label would otherwise render anything that looks like
    // markup.
    details->setTextFormat(Qt::PlainText);
    details->setWordWrap(true);
    details->setContentsMargins(0, 3, 0, 0); // in line with its box
    details->setEnabled(!value.isEmpty());
    if (value.isDoubtful && !value.isEmpty()) m_doubts->show();
    m_boxes << box;
    m_rows->addWidget(box, row + 1, 0, Qt::AlignTop);
    m_rows->addWidget(details, row + 1, 1, Qt::AlignTop);
    m_rows->setRowStretch(row + 1, 0);
    // The stretch moves on to the row below the last one, which keeps the entries together at the
    // top. The first entry gives it to grid row 2; the second sets row 2 back to 0 and gives it to
    // row 3.
    m_rows->setRowStretch(row + 2, 1);
}

bool frmRegistration::Check(int row) const {
    // The index isn't checked here, so it must belong to a row that was added.
    return m_boxes[row]->isChecked();
}
