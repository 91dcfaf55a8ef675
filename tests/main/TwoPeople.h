// A job that two people have open: one in the main window, the other by a connection of his own.
#pragma once

#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "frmMain.h"

#include <QTest>

#include <memory>

class TwoPeople {
protected:
    void open(SampleJob& job) {
        job.close();
        m_main = std::make_unique<frmMain>();
        m_main->show();
        QVERIFY(QTest::qWaitForWindowActive(m_main.get()));
        QVERIFY(m_main->session.open(job.databaseFile()));
        m_other = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_other->OpenProjectFile(job.databaseFile()));
    }
    void leave() {
        m_other.reset();
        m_main->session.close(false);
        m_main.reset();
    }

    std::unique_ptr<frmMain> m_main;
    std::unique_ptr<ProjectDatabase> m_other;
};
