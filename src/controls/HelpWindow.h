// Shows the help pages: a small viewer, so that help needs no browser and closes with the program.
#pragma once

#include <QWidget>

class QTextBrowser;

class HelpWindow : public QWidget {
    Q_OBJECT

public:
    explicit HelpWindow(QWidget* owner);

    void open(const QString& page);

private:
    QTextBrowser* m_pages;
    QString m_contents;
};
