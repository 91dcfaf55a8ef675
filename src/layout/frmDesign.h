// The window of the layout editor. It works on the first page of one layout; the others of the file stay as
// they are.
#pragma once

#include "CDesignSheets.h"
#include "LXDSGN8.h"
#include "LayoutBox.h"
#include "PrintSetup.h"

#include <QMainWindow>

#include <memory>
#include <optional>

class CommandBars;
class DesignCanvas;
class DesignCommands;
class DesignScene;
class SamplePages;
class ValueBar;
class frmProperty;
struct PropertyPage;

class frmDesign : public QMainWindow {
    Q_OBJECT

public:
    // Reads the file; a Failure when it can't be read, for then it mustn't be written either.
    explicit frmDesign(const LXDSGN8::CLoad_DsgnFile& task);
    ~frmDesign() override;

signals:
    void closed();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    CDesignSheet& sheet() { return m_sheets[m_index]; }
    const CDesignSheets& takeOver(); // the file's layouts with what is on the canvas
    bool hasPhoto(const QString& title);
    bool SaveLayout(); // false when the user thought better of it, or when it failed

    void makeCommands();
    void takeTyped(); // values that the user hasn't left yet
    void run(const QString& id);
    void setTool(int kind);
    // Of the layout as it is now. Their paper is chosen, as far as the printer has it.
    SamplePages samplePages(const QString& title);
    void showPreview();
    void print();

    void showName();
    PropertyPage properties();
    bool setName(const QString& name);
    bool refuse(const QString& text);

    QString m_file;
    CDesignSheets m_sheets;
    CDesignSheets m_saved;
    qsizetype m_index;
    LayoutPage::Samples m_samples;
    std::optional<PrintSetup> m_printing; // from the first page on, for as long as the editor is open

    DesignScene* m_scene;
    DesignCanvas* m_canvas;
    CommandBars* m_bars;
    DesignCommands* m_commands;
    ValueBar* m_values;
    std::unique_ptr<frmProperty> m_properties; // goes first, since it reads the others
};
