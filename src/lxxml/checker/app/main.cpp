// LXXMLCHK, the checker of delivery media. The command line is the path of a medium's folder, or of an XML
// file on it.
#include "Application.h"
#include "InstallFolder.h"
#include "basErrTrap.h"
#include "frmCheckXMLWis.h"
#include "mdlCreateObject.h"

int main(int argc, char** argv) {
    Application application(argc, argv);
    mdlCreateObject::LoadControls();
    basErrTrap::SetForm(basErrTrap::Form::Viewer);
    basErrTrap::reported([] { InstallFolder::update(); }); // the check looks codes up in its masters

    frmCheckXMLWis wizard;
    QObject::connect(&wizard, &QDialog::finished, &application, &QCoreApplication::quit);
    wizard.show();
    if (const QString path = Application::arguments().mid(1).join(' '); !path.isEmpty())
        wizard.StartWithPath(path);
    return Application::exec();
}
