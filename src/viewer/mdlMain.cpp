/*
 * Starts the viewer: settings, error handling and the two views are ready before the first window
 * is made, and the splash screen stays up until the main window shows.
 */
#include "mdlMain.h"

#include "Product.h"
#include "UimNotice.h"
#include "basErrTrap.h"
#include "frmMain.h"
#include "frmSplash.h"
#include "mdlCreateObject.h"
#include "mdlLX5RegView.h"

#include <QApplication>
#include <QFileInfo>

void mdlMain::UseViewerSettings() {
    Product::set("LumidexXMLビューア8.0", "Lumidex XMLビューア官公庁用");
}

int mdlMain::Main() {
    mdlCreateObject::LoadControls();
    UseViewerSettings();
    basErrTrap::SetForm(basErrTrap::Form::Viewer);
    for (const auto view : {mdlLX5RegView::MediumView, mdlLX5RegView::FoundView})
        mdlLX5RegView::LoadView(view);

    frmSplash splash;
    splash.ShowAndCheckColors();
    frmMain window;
    window.show();
    splash.hide();
    UimNotice::tell(&window);

    // What is no medium is passed over: the wizard asks for one.
    const QString path = QApplication::arguments().mid(1).join(u' ');
    // A path with spaces that arrives as several arguments has been joined again, so "C:/My" and
    // "Data" become "C:/My Data".
    window.start(QFileInfo::exists(path) ? QFileInfo(path).absoluteFilePath() : QString());
    return QApplication::exec();
}
