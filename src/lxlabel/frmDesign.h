// The label designer. It opens the labels of a job, lets the user choose one of their layouts, and shows it
// to be changed, previewed and printed.
#pragma once

#include "DesignScene.h"
#include "FontBar.h"
#include "JobLabels.h"
#include "PrintSetup.h"

#include <QMainWindow>

#include <map>
#include <optional>
#include <tuple>

class CommandBars;
class DesignCanvas;
class DesignCommands;
class LabelPages;
class QLabel;
class ValueBar;
class frmProperty;
struct LabelProperty;
struct PropertyPage;

class frmDesign : public QMainWindow {
    Q_OBJECT

public:
    frmDesign(const QString& jobFolder, int showType);
    ~frmDesign() override;

signals:
    void closed();

protected:
    void showEvent(QShowEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    // The style and its layouts
    void openStyle();
    void takeStyle(const QStringList& problems);
    void takeData();
    void reopenStyle();
    bool SaveStyle();
    bool askToSave(); // false when the user thought better of it, or when saving failed
    void selectLayout();
    bool createLayout(const LabelSheet* source);
    void importLayout();
    void showSheet(int place);
    void closeSheet();
    void takeOver(); // what is on the canvas
    LabelSheet* sheet();
    LabelPage& page() { return sheet()->DPages.first(); }

    // Commands
    void makeCommands();
    void takeTyped(); // values that the user hasn't left yet
    void run(const QString& id);
    void enableCommands();
    void setTool(int kind);
    void editOptions();
    void editData();

    // Paper
    using PaperKind = std::tuple<double, double, bool>; // width, height, whether it isn't to be turned
    LabelPages pagesOf(const LabelSheet& sheet);
    void fitPaper(const LabelSheet& sheet, const QSizeF& size);
    void preview(int place);
    void print();

    // Objects
    void rememberFont();
    void changeFonts(const FontTraits& change);
    void stepFontSize(int step);
    std::optional<FontTraits> font();
    void dropTable(const QString& text, const QPointF& place);
    QString askForPicture(const QString& title);
    void insertBackground();
    void loadBackground();
    void drawBackground(PagePainter& painter) const;

    // Properties
    void showName();
    PropertyPage properties();
    PropertyPage sheetProperties();
    bool setProperty(const LabelProperty& property, const QString& text);
    bool setName(const QString& name);
    bool setSize(int paper, int orientation, const CSize& size);
    void loadPicture();
    bool refuse(const QString& text);

    QString m_folder;
    int m_showType;
    JobLabels m_labels;
    std::shared_ptr<LabelData> m_data; // as the canvas shows it
    int m_sheet = -1;                  // the place of the one that is shown
    bool m_hasBegun = false;
    CFont m_font; // of the next text
    QString m_pictureFolder;
    LabelPicture m_background;
    std::optional<PrintSetup> m_printing; // from the first page on, for as long as the designer is open
    PaperKind m_paperKind;                // for which it was fitted
    std::map<PaperKind, PrintSetup> m_leftPrinting;

    DesignScene* m_scene;
    DesignCanvas* m_canvas;
    CommandBars* m_bars;
    DesignCommands* m_commands;
    ValueBar* m_values;
    FontBar* m_fonts;
    QLabel* m_page;
    std::unique_ptr<frmProperty> m_properties; // goes first, since it reads the others
};
