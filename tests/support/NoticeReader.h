// Reads the notices of changed texts while a test runs, and closes each, as a user does.
#pragma once

#include "frmStringConvMsg.h"

#include <QApplication>
#include <QStringList>
#include <QTimer>

class NoticeReader {
public:
    NoticeReader() {
        QObject::connect(&m_timer, &QTimer::timeout, [this] {
            auto* notice = qobject_cast<frmStringConvMsg*>(QApplication::activeModalWidget());
            if (!notice) return;
            read << notice->DetailMessage();
            notice->accept();
        });
        m_timer.start(20);
    }

    QStringList read;

private:
    QTimer m_timer;
};
