// Asks before photos or folders are deleted.
#pragma once

#include <QMessageBox>

class QWidget;

namespace frmConfirmDelete {

enum Icon { DustBin = 1, Delete = 2 };

bool ask(QWidget* owner, const QString& message, Icon icon,
         const QString& caption = QStringLiteral("ファイル削除の確認"),
         QMessageBox::StandardButton preselected = QMessageBox::Yes);

} // namespace frmConfirmDelete
