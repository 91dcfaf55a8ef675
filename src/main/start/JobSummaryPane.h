// What the start menu tells of the selected job.
#pragma once

#include <QGroupBox>

#include <array>

struct JobSummary;
class QLabel;
class QLineEdit;
class QPushButton;
class QVBoxLayout;

class JobSummaryPane : public QGroupBox {
    Q_OBJECT

public:
    JobSummaryPane();

    void showJob(const QString& file, const JobSummary& summary);
    void clear();

    // Below one another at the right side.
    QPushButton* addButton(const char* name, const QString& icon, const QString& text);

private:
    struct Field {
        QLabel* caption;
        QLineEdit* text;
    };
    void setTexts(const std::array<QString, 6>& texts);
    void setCaptions(bool isEngagement);

    std::array<Field, 6> m_fields;
    QVBoxLayout* m_buttons;
};
