/*
 * Opens the shared file windows with the CSV filters, starting in the documents folder unless
 * toOpen is given another, and warns of characters that were left out of a file.
 */
#include "CsvFiles.h"

#include "FileWindows.h"
#include "Messages.h"
#include "basGetSpecialFolder.h"

static const QStringList filters{"CSV ファイル (*.csv)", "すべてのファイル (*)"};

static QString documents() {
    return basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL);
}

QString CsvFiles::toOpen(QWidget* owner, const QString& title, const QString& folder) {
    return FileWindows::toOpen(owner, title, folder.isEmpty() ? documents() : folder, filters);
}

QString CsvFiles::toSave(QWidget* owner, const QString& title, const QString& name) {
    // With an empty name the starting path is the folder and a slash.
    return FileWindows::toSave(owner, title, documents() + u'/' + name, filters, ".csv");
}

void CsvFiles::tellLacking(QWidget* owner, const QString& title, const QStringList& characters) {
    if (characters.isEmpty()) return;
    Messages::warn(
        owner, "次の文字はこのファイルに保存できないため、取り除きました。\n" + characters.join(u' '), title);
}
