// The photo search beside a photo list: conditions that the user ticks, and the pages of what was found.
// Which conditions there are and what the pane says is data, so that every program has the same pane.
#pragma once

#include "PhotoSearch.h"

#include <QWidget>

class DateField;
class Database;
class QCheckBox;
class QComboBox;
class QLabel;
class QListWidget;
class QPushButton;

// One condition. It asks for a text, unless there are choices or it is about the shooting date.
struct SearchField {
    struct Choice {
        QString caption;
        PhotoSearch::Condition condition;
    };
    QString caption;
    QString column = {};
    QString words = {}; // the query for those that are offered
    QList<Choice> choices = {};
    bool isDate = false;
};

struct SearchPaneSetup {
    QList<SearchField> fields;
    QString title = "写真検索"; // of the messages
    QList<int> pageSizes = {4, 10, 20, 30, 50, 75, 100};
    int usualPageSize = 100;
    bool keepsPageSize = false; // from one search to the next
    QString pageSizeText = "%1 件";
    QString foundText = "%1 件中 %2 - %3 件目";
    QString noneText = "0 件中 0 件目";
    QString previousText = "前の %1 件";
    QString nextText = "次の %1 件";
    QString nothingFound = "検索条件に一致する写真は見つかりませんでした。";
    int tooMany = 10000; // the search stops there, and the user is told; no more than 10,000 are kept
    QString tooManyFound = "検索結果が 9999 件を超えました。\n結果は 10000 件まで表示します。";
};

class SearchPane : public QWidget {
    Q_OBJECT

public:
    explicit SearchPane(SearchPaneSetup setup, QWidget* parent = nullptr);

    // A new search: the words of this job are offered, and the first fields get these texts.
    void prepare(const Database& job, const QStringList& texts = {});
    // By what is ticked, within what always holds. Throws, with nothing found, when the job can't be
    // searched.
    void search(const Database& job, const PhotoSearch::Condition& always = PhotoSearch::all({}));

    const QList<int>& found() const { return m_found; }
    void showPage() { showPage(m_page); } // the one that was shown last
    void forgetFound() { setFound({}); }  // but not the conditions
    // Found photos got other numbers, or are gone (0).
    void followNumbers(const QHash<int, int>& numbers);

signals:
    void searchWanted();
    void pageChosen(const QList<int>& photos); // those to show now; none after a search that found nothing

private:
    struct Field {
        QCheckBox* chkSearch;
        QWidget* input;
        QComboBox* cboSearch = nullptr;
        DateField* from = nullptr;
        DateField* to = nullptr;
        QStringList words = {}; // to be offered as soon as the field is ticked
    };
    Field makeField(const SearchField& field);
    QWidget* makeConditions();
    QWidget* makeResults();
    PhotoSearch::Condition conditionOf(int field) const;
    void leaveKeysToMenus();
    void offerWords(int field);
    bool canSearch();
    void setFound(const QList<int>& photos);
    int pageCount() const;
    void showPage(int page);
    void describePage();

    const SearchPaneSetup m_setup;
    QList<Field> m_fields;
    QComboBox* cboViewNum;
    QWidget* fraSearch;
    QLabel* lblSearchPages;
    QPushButton* pnlSearchPrev;
    QPushButton* pnlSearchNext;
    QListWidget* vfaSearch; // the numbers of the pages

    QList<int> m_found;
    int m_pageSize;
    int m_page = 1;
};
