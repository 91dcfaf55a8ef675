/*
 * Composes an inquiry mail from the program's title and revision, the system's name and the
 * installed printers, and passes it to basShell with the support address. The user's own words go
 * into the blank lines at the top.
 */
#include "mdlQuestionMail.h"

#include "basShell.h"
#include "mdlLX6App.h"
#include "mdlLX6Help.h"

#include <QCoreApplication>
#include <QPrinterInfo>
#include <QSysInfo>

// One line for each printer; the default one is marked.
static QStringList printers() {
    QStringList lines;
    for (const QPrinterInfo& printer : QPrinterInfo::availablePrinters()) {
        const QString name = printer.printerName(), driver = printer.makeAndModel();
        // The driver is added only if it tells more than the name: "Office" with driver "PCL 6"
        // gives "Office, PCL 6", but "PCL 6" with the same driver stays "PCL 6".
        lines += "    " + name + (driver.isEmpty() || driver == name ? "" : ", " + driver) +
                 (printer.isDefault() ? " ◎" : "");
    }
    return lines;
}

QString mdlQuestionMail::GetOSName() {
    return QSysInfo::prettyProductName() + u' ' + QSysInfo::kernelVersion();
}

QString mdlQuestionMail::GetBody() {
    // The part after the last dot: 25 for 1.2.3.25.
    const QString revision = QCoreApplication::applicationVersion().section(u'.', -1);
    const QStringList lines =
        QStringList{"［お問い合わせ内容］",
                    "※こちらにご記入ください",
                    "",
                    "",
                    "",
                    "［システム情報］",
                    "　ソフトウェア： " + mdlLX6App::GetFormalTitle() + u'.' + revision,
                    "　OSの種類：　　 " + GetOSName(),
                    "　プリンタ名："} +
        printers() +
        QStringList{"", "※お客様の情報はサポートおよびシステムの改善のために使用させていただきます。"};
    return lines.join("\r\n");
}

void mdlQuestionMail::SendQuestionMail(QWidget* owner) {
    const QString subject = "お問い合わせ 【" + mdlLX6App::GetFormalTitle() + "】";
    basShell::SendMailTo(mdlLX6Help::GetSupportMail(), subject, GetBody(), owner, true);
}
