// What a closed job tells of itself, a line each, in its own words: works or an engagement.
#pragma once

#include <QGroupBox>
#include <QList>

struct JobSummary;
class QLabel;
class QLineEdit;
class QPushButton;
class QVBoxLayout;

class JobSummaryPane : public QGroupBox {
    Q_OBJECT

public:
    enum Row { Name, Place, Route, Begin, End, Folder, Software };
    // "%1" in the title stands for 工事 or 業務.
    explicit JobSummaryPane(const QList<Row>& rows = {Name, Place, Begin, End},
                            const QString& title = QStringLiteral("%1情報"));

    void showJob(const QString& file, const JobSummary& summary);
    void clear();

    static QString caption(Row row, bool isEngagement);

    // Below one another at the right side.
    QPushButton* addButton(const char* name, const QString& icon, const QString& text);

private:
    struct Field {
        Row row;
        QLabel* caption;
        QLineEdit* text;
    };
    void setCaptions(bool isEngagement);

    const QString m_title;
    QList<Field> m_fields;
    QVBoxLayout* m_buttons;
};
