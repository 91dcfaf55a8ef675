// The tools beside a caption that is edited: fonts, alignment, and whether the caption is the user's own or
// follows the photo's information.
#pragma once

#include "CommandBars.h"
#include "FontBar.h"

#include <QFrame>

#include <optional>

class frmCommentEditTools : public QFrame {
    Q_OBJECT

public:
    explicit frmCommentEditTools(QWidget* window);

    struct State {
        bool isOwn = false;
        bool canFollow = false;            // the slot has a photo to follow
        std::optional<FontTraits> letters; // what is selected
        Qt::Alignment alignment;           // none: several
    };
    void showState(const State& state);
    void run(const QString& command);

signals:
    void closeClicked();
    void ownChosen(bool isOwn);
    void lettersChosen(const FontTraits& change);
    void alignmentChosen(Qt::Alignment alignment);
    void listLeft(); // the focus belongs to the caption again

private:
    CommandBars* atbMain;
    FontBar* m_fonts;
    State m_state;
};
