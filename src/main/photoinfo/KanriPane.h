// The management values of a photo in their two forms, each on a tab of its own: the table and the text. One
// can be made of the other.
#pragma once

#include "FlexGrid.h"
#include "Options.h"
#include "PicInfo3.h"

#include <QLabel>
#include <QWidget>

class Deferred;
class ItemBox;
class JobSession;
class QTabBar;

class KanriPane : public QWidget {
    Q_OBJECT

public:
    explicit KanriPane(JobSession& session, QWidget* parent = nullptr);
    ~KanriPane() override;

    enum Tab { Table, Text };
    QTabBar* tabKanri;
    FlexGrid* vfaGrid;
    ItemBox* rtfKanri;

    // 0: none. Values that are only a text come with their tab, others with the one that the user chose last.
    void showPhoto(int photo);
    // Both forms can always be read and copied.
    void setEditable(bool editable);
    bool isEdited() const;
    bool save(); // false when something couldn't be saved

    // Overwrites the other form, after a question.
    void copyTableToText();
    void copyTextToTable();

    // The edit commands while the table has the focus.
    void paste(); // the table grows as it needs
    void deleteSelection();

    // Of the columns in which cells are selected.
    CFont selectedFont() const;
    void changeFont(const std::function<void(CFont&)>& change);

signals:
    void saved();
    void editStateChanged();

private:
    void initGrid();
    void showTable(const KanriTable& table);
    void showAgain(const KanriTable& table); // the user's place stays
    void showFonts();
    void growTo(int rows);
    bool isBlank(int row) const;
    KanriTable table() const;

    void tabChanged();
    void showTab(int tab);
    void showForm(bool takesFocus);
    bool wants(Option setting, const QString& question);
    bool toText();
    void copyToText();
    void toTable();
    void tableEdited();
    bool saveTable();
    bool isTextOfTable(const KanriTable& table) const;
    KanriTable shownFor(const KanriTable& stored) const;
    bool isTextBehind() const;
    void showWhatCounts();
    QString conforming(int column, const QString& text);
    void drop(const FlexGrid::Drop& drop);

    JobSession& m_session;
    int m_photo = 0;
    int m_chosenTab = Table;
    KanriTable m_fonts; // only the fonts: cells bear those that Qt draws
    bool m_measuredFirst = true;
    bool m_edited = false;
    KanriTable m_saved;                    // as the job has it
    bool m_isFromText = false;             // it has no rows yet: they were read from the text
    QString m_textBefore;                  // what stayed, when the table's text had no room
    std::unique_ptr<Deferred> m_saveLater; // once for all cells that change together
    QLabel* lblOwnText = new QLabel;
};
