#include "CsvFiles.h"

#include "Messages.h"
#include "basGetSpecialFolder.h"

#include <QFileDialog>
#include <QFileInfo>

static const QString filters = QStringLiteral("CSV ファイル (*.csv *.CSV);;すべてのファイル (*)");

static QString documents() {
    return basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL);
}

QString CsvFiles::toOpen(QWidget* owner, const QString& title, const QString& folder) {
    return QFileDialog::getOpenFileName(owner, title, folder.isEmpty() ? documents() : folder, filters);
}

QString CsvFiles::toSave(QWidget* owner, const QString& title, const QString& name) {
    QString path = documents() + u'/' + name;
    for (;;) {
        path = QFileDialog::getSaveFileName(owner, title, path, filters, nullptr,
                                            QFileDialog::DontConfirmOverwrite);
        if (path.isEmpty()) return {};
        if (!path.endsWith(".csv", Qt::CaseInsensitive)) path += ".csv";
        if (!QFileInfo::exists(path) ||
            Messages::ask(owner,
                          QString("%1 は既に存在します。\n上書きしますか?").arg(QFileInfo(path).fileName()),
                          title, QMessageBox::No, QMessageBox::Warning))
            return path;
    }
}

void CsvFiles::tellLacking(QWidget* owner, const QString& title, const QStringList& characters) {
    if (characters.isEmpty()) return;
    Messages::warn(
        owner, "次の文字はこのファイルに保存できないため、取り除きました。\n" + characters.join(u' '), title);
}
