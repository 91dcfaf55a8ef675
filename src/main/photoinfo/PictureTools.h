// The tools of the photo information window for files: they bring a picture or a drawing into the tab that is
// shown, from a file, the clipboard or a scanner, edit it and delete it.
#pragma once

#include "PhotoFiles.h"

#include <QObject>

class CommandBars;
class JobSession;
class PicturePane;

class PictureTools : public QObject {
    Q_OBJECT

public:
    PictureTools(JobSession& session, CommandBars* bars, PicturePane* pictures, QWidget* window);

    // False when the command isn't one of them.
    bool run(const QString& command);
    // Enables them; call it after whoever else has a say in copying and pasting.
    void update(bool canEdit);

private:
    void open();
    void edit();
    void remove();
    void copy();
    void paste(bool asksForFormat);
    void scan();
    void chooseFigure();

    // Puts the file into the tab. False when it can't be, or the user doesn't want it. The name of a
    // temporary file tells nothing.
    bool load(const QString& file, bool isNameless = false);
    PhotoFiles::Form decidedForm(const QString& file) const;
    bool isPictureActive() const;

    JobSession& m_session;
    CommandBars* m_bars;
    PicturePane* m_pictures;
    QWidget* m_window;
    bool m_canEdit = false;
    QString m_folder; // from which the last file came
};
