// Pages of the start menu beside its lists of jobs: links to tasks, and pages to read.
#pragma once

#include <QWidget>

#include <functional>

class QLabel;
class QPushButton;
class QTextBrowser;

// The heading of a page, with a line below it.
class PageHeading : public QWidget {
public:
    PageHeading(const QString& title, const QString& prompt);
};

// Tasks as links. The one under the mouse or with the focus is explained below them.
class TaskPage : public QWidget {
    Q_OBJECT

public:
    explicit TaskPage(const QString& title);

    // A task that can't be done yet is grey.
    void addTask(const QString& text, const QString& description, bool enabled, std::function<void()> run);

protected:
    bool eventFilter(QObject* link, QEvent* event) override;

private:
    QWidget* m_links;
    QLabel* lblLinkInfo;
};

// The pages "id0000.htm" to "id9999.htm" of a folder, one after the other in a circle.
class TopicsPage : public QWidget {
    Q_OBJECT

public:
    explicit TopicsPage(const QString& folder);

    void showFirst() { turn(0); }
    void showNext() { turn(1); }
    void showPrevious() { turn(-1); }
    QString page() const; // the file name of the one that shows

private:
    void turn(int pages);

    QString m_folder;
    QTextBrowser* webTopics;
};

// An HTML file of the program; its links to the web open in the user's browser.
QTextBrowser* createBrowser();
