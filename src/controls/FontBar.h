// The tools by which the user sets letters: names, sizes, bold, italic, underlined, colours. They know
// nothing of what is edited. Whoever edits it (a text, cells of a table, labels on a sheet) says what is
// selected, and takes the change.
#pragma once

#include "CFont.h"
#include "CommandBars.h"

#include <functional>
#include <optional>

class QComboBox;
class QTextCursor;
class QTextEdit;

// What all selected letters have in common; or a change of them, which leaves alone what isn't given.
struct FontTraits {
    std::optional<QString> name;
    std::optional<double> size;
    std::optional<bool> bold, italic, underline;
    std::optional<unsigned> color; // as in CFont

    static FontTraits of(const CFont& font);
    static FontTraits of(const QTextEdit& box);
    static FontTraits of(const QTextCursor& cursor); // of its selection, or of what is typed there
    void keepCommon(const FontTraits& other);

    void applyTo(CFont& font) const;
    void applyTo(QTextCursor& cursor) const;
    void applyTo(QTextEdit& box) const;
};

class FontBar : public QObject {
    Q_OBJECT

public:
    // Nothing while there are no letters to change: the tools are off then.
    using Selected = std::function<std::optional<FontTraits>()>;

    static QList<CommandBars::Command> commands(); // FONT_BOLD, FONT_COLOR ...
    static QString colorCommands();                // what the menu FONT_COLOR holds

    FontBar(CommandBars* bars, Selected selected, QWidget* window);

    // Other sizes than those of photo texts (3 to 72). "read" answers what a typed one means, or the problem,
    // which is told under the title.
    using SizeReader = std::function<double(const QString& text, QString& problem)>;
    void setSizes(const QStringList& offered, SizeReader read, const QString& title);

    void addLists(QToolBar* bar);     // names and sizes, before its buttons
    bool run(const QString& command); // false when it isn't one of these
    void update();                    // shows what is selected
    void take();                      // what was typed into the lists and not yet confirmed

    // The lists take the focus for a while: what they change is the text that had it before.
    bool isList(const QWidget* widget) const;

signals:
    void chosen(const FontTraits& change);
    void listLeft(); // the focus belongs to the text again

private:
    void keepColor(unsigned color);
    bool takeText(QComboBox* list); // false when it was refused
    void setName(const QString& text);
    void setSize(const QString& text, QString& problem);

    CommandBars* m_bars;
    Selected m_selected;
    SizeReader m_readSize;
    QString m_sizeTitle = QStringLiteral("フォント");
    unsigned m_color = 0; // the last one, which the button FONT_COLOR gives again
    QComboBox* m_names;
    QComboBox* m_sizes;
};
