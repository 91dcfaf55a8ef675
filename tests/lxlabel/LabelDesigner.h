// The label designer on a sample job, as the main program opens it, and a user who answers its dialogs.
#pragma once

#include "CommandBars.h"
#include "InstallFolder.h"
#include "LXLABEL8.h"
#include "Messages.h"
#include "SampleJob.h"
#include "basDesignFileIO.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDir>
#include <QMainWindow>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

// Plays the user of one label designer on its own sample job, so that a test can act and then look
// at the saved file and the messages. Modal dialogs hold up the code that opens them, so whenOpen
// has to be armed before the call that brings the dialog up. The helpers run, canvas and drag work
// on the visible window, which they look up anew each time, and so need open first.
struct LabelDesigner {
    SampleJob job;
    std::unique_ptr<LXLABEL8::CDesign> designer = mdlCreateObject::CreateLabelDesign();
    QStringList told; // by the messages, which are answered like this
    QMessageBox::StandardButton answer = QMessageBox::Yes;
    Messages::Answers answers{[this](const Messages::Message& message) {
        told << message.text;
        // Read when a message comes, so a test can change it between two steps.
        return answer;
    }};

    LabelDesigner() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        job.fill();
        designer->CurrentFolder = job.folder();
    }
    ~LabelDesigner() {
        // With No the window gets past its question about unsaved changes and writes nothing into
        // the job.
        answer = QMessageBox::No;
        if (window()) window()->close();
    }

    // Once a modal window of that name is there.
    static void whenOpen(const QString& name, const std::function<void(QWidget&)>& act) {
        auto* timer = new QTimer(qApp);
        // Copies name and act, since whenOpen has returned by the time the dialog comes. What act
        // holds by reference has to live until then. An empty name takes whichever modal window is
        // active.
        QObject::connect(timer, &QTimer::timeout, timer, [=] {
            QWidget* dialog = QApplication::activeModalWidget();
            if (!dialog || (!name.isEmpty() && dialog->objectName() != name)) return;
            // Stopped before acting, as act may open a further dialog, whose event loop would let
            // this timer fire again.
            timer->stop();
            timer->deleteLater();
            act(*dialog);
        });
        timer->start(20);
    }
    static void click(QWidget& dialog, const QString& button) {
        dialog.findChild<QAbstractButton*>(button)->click();
    }

    // Opens the layout at that place of the list.
    void open(int layout = 0) {
        whenOpen("frmSelectLayout", [=](QWidget& dialog) {
            auto* list = dialog.findChild<QTreeWidget*>();
            list->setCurrentItem(list->topLevelItem(layout));
            click(dialog, "cmdEdit");
        });
        designer->Show();
        QTRY_VERIFY(window() && window()->windowTitle().contains("デザイン"));
    }
    void reopen(int layout = 0) {
        QVERIFY(designer->Close());
        // Shown again only when the designer has finished with the layout it closed.
        QTRY_VERIFY(!designer->AppBusy);
        open(layout);
    }

    // The labels that the job has. Until some are saved they are the shipped ones.
    QString path() const { return job.folder() + "/style/Klblstl.ztd"; }
    LabelStyle file() const {
        return basDesignFileIO::ReadStyleFile(
            QFile::exists(path()) ? path() : mdlLX6App::GetAppPath() + "/style/KDefault.ztd");
    }
    void store(const LabelStyle& style) const {
        QDir(job.folder()).mkpath("style");
        basDesignFileIO::WriteStyleFile(path(), style);
    }

    static QMainWindow* window() {
        // A window that was closed may exist a little longer, so only a visible one counts.
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->objectName() == u"frmDesign" && window->isVisible())
                return qobject_cast<QMainWindow*>(window);
        return nullptr;
    }
    static void run(const QString& id) {
        window()->findChild<CommandBars*>()->click(id);
        QTest::qWait(1);
    }
    static QWidget* canvas() {
        return window()->centralWidget()->findChild<QWidget*>("qt_scrollarea_viewport");
    }
    static void drag(const QPoint& from, const QPoint& to) {
        QTest::mousePress(canvas(), Qt::LeftButton, {}, from);
        QTest::mouseMove(canvas(), (from + to) / 2);
        QTest::mouseMove(canvas(), to);
        QTest::mouseRelease(canvas(), Qt::LeftButton, {}, to);
    }
};
