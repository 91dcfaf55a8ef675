// The layout editor as the main program opens it: from its library, on a file of its own.
#pragma once

#include "CommandBars.h"
#include "LXDSGN8.h"
#include "Messages.h"
#include "PageLayouts.h"
#include "mdlCreateObject.h"
#include "mdlDesignFileIO.h"

#include <QApplication>
#include <QMainWindow>
#include <QTemporaryDir>
#include <QTest>

// Opens the layout editor on a file in a temporary folder and works it by commands and keys. A
// test calls openNew() or open(), acts on the window through the static helpers, and reads the
// result back with file(). Messages are collected in told and answered with whatever answer holds
// at that moment, so a test sets it before the step that asks.
struct LayoutEditor {
    QTemporaryDir folder;
    std::unique_ptr<LXDSGN8::CLoad_DsgnFile> task = mdlCreateObject::CreateLoadDsgnFile();
    QStringList told; // by the messages, which are answered like this
    QMessageBox::StandardButton answer = QMessageBox::Yes;
    Messages::Answers answers{[this](const Messages::Message& message) {
        told << message.text;
        return answer;
    }};

    LayoutEditor() { task->StFile = folder.filePath("DSGNUSR.LXD"); }

    // Reads the file afresh at each call, so changes that are not yet saved don't show.
    CDesignSheets file() const { return mdlDesignFileIO::LoadLayoutFile(task->StFile); }

    void openNew(const QString& name, int photos = 3) {
        task->NewFlg = true;
        task->ShtName = name;
        task->ChohyoType = photos;
        QVERIFY(task->OpenDsng());
        QVERIFY(QTest::qWaitForWindowExposed(window()));
    }
    // The index counts from 1: open(1) shows the layout that is file()[0].
    void open(int index) {
        task->NewFlg = false;
        task->SheetIndex = index;
        QVERIFY(task->OpenDsng());
        QVERIFY(QTest::qWaitForWindowExposed(window()));
    }

    // Null when no editor is visible; the helpers below need an open one.
    static QMainWindow* window() {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->objectName() == u"frmDesign" && window->isVisible())
                return qobject_cast<QMainWindow*>(window);
        return nullptr;
    }
    static CommandBars* bars() { return window()->findChild<CommandBars*>(); }
    static void run(const QString& id) {
        bars()->click(id);
        // Lets events that the command has left in the queue run before the test looks.
        QTest::qWait(1);
    }
    static void press(int key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(window()->centralWidget(), Qt::Key(key), modifiers);
    }
};
