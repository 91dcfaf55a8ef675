/*
 * Shows the summary of a job as a grid of captions and read-only lines, with a column of buttons
 * to the right. The constructor makes one field for each wanted row and keeps it in m_fields;
 * showJob, clear and setCaptions walk that list, so they need not know which rows were chosen.
 * Captions and title follow the kind of the job shown last, and clear leaves them as they are.
 */
#include "JobSummaryPane.h"

#include "Icons.h"
#include "JobSummary.h"

#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

JobSummaryPane::JobSummaryPane(const QList<Row>& rows, const QString& title)
    : m_title(title), m_buttons(new QVBoxLayout) {
    setObjectName("fraData");
    auto* grid = new QGridLayout;
    grid->setVerticalSpacing(2);
    grid->setColumnStretch(1, 1);
    for (const Row row : rows) {
        const Field field{row, new QLabel, new QLineEdit};
        field.text->setReadOnly(true);
        field.text->setFrame(false);
        // A click still lets the user select and copy the text, but Tab passes these lines by.
        field.text->setFocusPolicy(Qt::ClickFocus);
        field.text->setStyleSheet("background: transparent");
        // The field isn't in m_fields yet, so the size is its row in the grid: 0 for the first
        // one.
        grid->addWidget(field.caption, int(m_fields.size()), 0);
        grid->addWidget(field.text, int(m_fields.size()), 1);
        m_fields << field;
    }
    m_buttons->setSpacing(4);
    m_buttons->addStretch();
    auto* layout = new QHBoxLayout(this);
    layout->addLayout(grid, 1);
    layout->addLayout(m_buttons);
    setCaptions(false);
}

QPushButton* JobSummaryPane::addButton(const char* name, const QString& icon, const QString& text) {
    auto* button = new QPushButton(Icons::get(icon), text);
    button->setObjectName(name);
    button->setAutoDefault(false);
    // Before the stretch, which must stay last to hold the buttons at the top: with two buttons
    // there, count() is 3 and the third goes to index 2.
    m_buttons->insertWidget(m_buttons->count() - 1, button);
    return button;
}

QString JobSummaryPane::caption(Row row, bool isEngagement) {
    switch (row) {
    case Name:
        return isEngagement ? "業務名称 :" : "工事名称 :";
    case Place:
        return isEngagement ? "業務箇所 :" : "工事箇所 :";
    case Route:
        return "河川路線名 :";
    case Begin:
        return isEngagement ? "履行着手 :" : "工期開始日 :";
    case End:
        return isEngagement ? "履行完了 :" : "工期終了日 :";
    case Folder:
        return "フォルダ名 :";
    case Software:
        return "ソフトウェア名 :";
    }
    return {};
}

static QString textOf(JobSummaryPane::Row row, const QString& file, const JobSummary& summary) {
    switch (row) {
    case JobSummaryPane::Name:
        return summary.Name;
    case JobSummaryPane::Place:
        return summary.Place;
    case JobSummaryPane::Route:
        return summary.Route;
    case JobSummaryPane::Begin:
        return summary.BeginDate;
    case JobSummaryPane::End:
        return summary.EndDate;
    case JobSummaryPane::Folder:
        // The name of the folder alone: C:/Jobs/Bridge/Photo.lxg gives Bridge.
        return QFileInfo(QFileInfo(file).path()).fileName();
    case JobSummaryPane::Software:
        return summary.Software;
    }
    return {};
}

void JobSummaryPane::setCaptions(bool isEngagement) {
    // Filled into a copy, as m_title must keep its "%1" for the next job.
    setTitle(QString(m_title).replace("%1", isEngagement ? "業務" : "工事"));
    for (const Field& field : m_fields)
        field.caption->setText(caption(field.row, isEngagement));
}

void JobSummaryPane::showJob(const QString& file, const JobSummary& summary) {
    setCaptions(summary.IsEngagement);
    for (const Field& field : m_fields) {
        const QString text = textOf(field.row, file, summary);
        field.text->setText(text);
        field.text->setToolTip(text);
        // setText leaves the cursor at the end, and a long text would show its tail.
        field.text->setCursorPosition(0);
    }
}

void JobSummaryPane::clear() {
    for (const Field& field : m_fields) {
        field.text->clear();
        field.text->setToolTip({});
    }
}
