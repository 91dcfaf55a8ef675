// main() of a test whose windows look and behave as they do in the programs: these have rules for keys,
// clicks and menus that Qt's own application hasn't.
//
//   int main(int count, char** arguments) { return runProgramTest<tst_windows>(count, arguments); }
#pragma once

#include "Application.h"

#include <QTemporaryFile>
#include <QTest>

template <class Test>
int runProgramTest(int count, char** arguments) {
    // Windows fit themselves to the screen: a laptop's, unless another one is asked for.
    QTemporaryFile screen;
    if (qgetenv("QT_QPA_PLATFORM") == "offscreen" && screen.open()) {
        screen.write(R"({"screens": [{"name": "laptop", "width": 1366, "height": 768}]})");
        screen.close();
        qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + screen.fileName().toUtf8());
    }
    const Application application(count, arguments);
    Test test;
    return QTest::qExec(&test, count, arguments);
}
