// Shows the help pages: a small viewer, so that help needs no browser and closes with the program.
#pragma once

#include <QWidget>

class QTextBrowser;

class HelpWindow : public QWidget {
    Q_OBJECT

public:
    explicit HelpWindow(QWidget* owner);

    // The same page again: where the reader was.
    void open(const QString& page);

private:
    void standOpen();

    QTextBrowser* m_pages;
    QString m_contents;
    QString m_asked;
};
