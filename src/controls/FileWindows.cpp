/*
 * Runs the file dialog for opening, saving and appending. All three ways go through choose, which
 * widens the filters, sets up the dialog and returns an empty path on cancel. toAppend adds the
 * ending to that path, and toSave repeats toAppend until the name is free, overwriting is agreed
 * to or the user cancels.
 */
#include "FileWindows.h"

#include "FilePlaces.h"
#include "Messages.h"
#include "basGetSpecialFolder.h"

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>

// GNOME's window heeds the letter case, and KDE's finds only names by patterns that begin with '*' (Qt 6.4
// and 6.8).
static QStringList forAllDesktops(QStringList filters) {
    for (QString& filter : filters) {
        // A filter must end with its patterns in brackets, parted by single spaces. "PDF (*.pdf)"
        // gives "*.pdf", again "*.pdf" and "*.PDF"; without the repeated one the filter becomes
        // "PDF (*.pdf *.PDF)".
        const qsizetype begin = filter.lastIndexOf(u'(') + 1;
        QStringList patterns;
        for (const QString& pattern : filter.mid(begin).chopped(1).split(u' '))
            for (const QString& name : {pattern, pattern.toLower(), pattern.toUpper()})
                patterns << (name.startsWith(u'*') ? name : u'*' + name);
        patterns.removeDuplicates();
        filter = filter.left(begin) + patterns.join(u' ') + u')';
    }
    return filters;
}

static QString choose(QFileDialog::AcceptMode mode, QWidget* owner, const QString& title,
                      const QString& place, const QStringList& filters, qsizetype chosen = 0) {
    const QStringList all = forAllDesktops(filters);
    QFileDialog dialog(owner, title, place);
    if (place.isEmpty() && dialog.directory() == QDir::current()) // the programs' own folder, perhaps
        dialog.setDirectory(basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL));
    dialog.setAcceptMode(mode);
    dialog.setFileMode(mode == QFileDialog::AcceptOpen ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog.setSupportedSchemes({QStringLiteral("file")});
    dialog.setOption(QFileDialog::HideNameFilterDetails);
    dialog.setOption(QFileDialog::DontConfirmOverwrite); // before the name has its ending
    dialog.setNameFilters(all);
    // The filter is selected by its text, so it has to be the widened one that the dialog was
    // given.
    dialog.selectNameFilter(all.value(chosen));
    FilePlace::showIn(dialog);
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

QString FileWindows::toOpen(QWidget* owner, const QString& title, const QString& place,
                            const QStringList& filters, qsizetype chosen) {
    return choose(QFileDialog::AcceptOpen, owner, title, place, filters, chosen);
}

QString FileWindows::toAppend(QWidget* owner, const QString& title, const QString& place,
                              const QStringList& filters, const QString& ending) {
    const QString path = choose(QFileDialog::AcceptSave, owner, title, place, filters);
    // An empty path stays empty, or a cancelled choice would become a file named ".pdf".
    // "plan.txt" becomes "plan.txt.pdf", while "plan.PDF" is kept.
    return path.isEmpty() || path.endsWith(ending, Qt::CaseInsensitive) ? path : path + ending;
}

QString FileWindows::toSave(QWidget* owner, const QString& title, const QString& place,
                            const QStringList& filters, const QString& ending) {
    QString path = place;
    // The question is about the name with its ending, the one that will be written. After a "no"
    // the window opens again with the refused path as proposal; a cancelled window gives an empty
    // path, which doesn't exist and so ends the loop.
    do {
        path = toAppend(owner, title, path, filters, ending);
    } while (QFileInfo::exists(path) &&
             !Messages::ask(
                 owner,
                 QStringLiteral("%1 は既に存在します。\n上書きしますか?").arg(QFileInfo(path).fileName()),
                 title, QMessageBox::No, QMessageBox::Warning));
    return path;
}
