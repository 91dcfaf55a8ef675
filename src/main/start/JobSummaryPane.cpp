/*
 * Builds a box with six rows of caption and read-only text, and a column of buttons to their
 * right. showJob() first picks the captions for works or engagements, then fills in the texts;
 * clear() empties the texts and leaves the captions. Captions and texts are matched by position
 * alone, so both caption tables and the list in showJob() must keep the same order.
 */
#include "JobSummaryPane.h"

#include "Icons.h"
#include "JobSummary.h"
#include "basFileIO.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

JobSummaryPane::JobSummaryPane() : m_buttons(new QVBoxLayout) {
    setObjectName("fraData");
    auto* grid = new QGridLayout;
    grid->setVerticalSpacing(2);
    grid->setColumnStretch(1, 1);
    for (int row = 0; Field & field : m_fields) {
        field = {new QLabel, new QLineEdit};
        field.text->setReadOnly(true);
        field.text->setFrame(false);
        // A click lets the text be selected and copied, while the Tab key passes it by.
        field.text->setFocusPolicy(Qt::ClickFocus);
        field.text->setStyleSheet("background: transparent");
        grid->addWidget(field.caption, row, 0);
        grid->addWidget(field.text, row++, 1);
    }
    m_buttons->setSpacing(4);
    // This stretch stays the last entry and pushes the buttons to the top.
    m_buttons->addStretch();
    auto* layout = new QHBoxLayout(this);
    layout->addLayout(grid, 1);
    layout->addLayout(m_buttons);
    setCaptions(false);
}

QPushButton* JobSummaryPane::addButton(const char* name, const QString& icon, const QString& text) {
    auto* button = new QPushButton(Icons::get(icon), text);
    button->setObjectName(name);
    // Otherwise Enter could press the button in a dialog.
    button->setAutoDefault(false);
    // Inserts before the stretch: with two buttons the count is 3, and the third button goes to
    // index 2.
    m_buttons->insertWidget(m_buttons->count() - 1, button);
    return button;
}

void JobSummaryPane::setCaptions(bool isEngagement) {
    static constexpr const char* works[] = {
        "工事名称 :", "工事箇所 :", "工期開始日 :", "工期終了日 :", "フォルダ名 :", "ソフトウェア名 :"};
    static constexpr const char* engagement[] = {
        "業務名称 :", "業務箇所 :", "履行着手 :", "履行完了 :", "フォルダ名 :", "ソフトウェア名 :"};
    setTitle(isEngagement ? "業務管理情報 ／ メンテナンス" : "工事管理情報 ／ メンテナンス");
    for (size_t i = 0; i < m_fields.size(); ++i)
        m_fields[i].caption->setText(isEngagement ? engagement[i] : works[i]);
}

void JobSummaryPane::setTexts(const std::array<QString, 6>& texts) {
    for (size_t i = 0; i < m_fields.size(); ++i) {
        m_fields[i].text->setText(texts[i]);
        m_fields[i].text->setToolTip(texts[i]);
        // setText() leaves the cursor at the end, which would show only the tail of a long text.
        m_fields[i].text->setCursorPosition(0);
    }
}

void JobSummaryPane::showJob(const QString& file, const JobSummary& summary) {
    setCaptions(summary.IsEngagement);
    const QString folder = basFileIO::GetFileName(basFileIO::GetParentPath(file));
    setTexts({summary.Name, summary.Place, summary.BeginDate, summary.EndDate, folder, summary.Software});
}

void JobSummaryPane::clear() {
    setTexts({});
}
