// LXLABEL8: labels for the discs of a job and their cases.
#pragma once

#include <QObject>
#include <QString>

namespace LXLABEL8 {

class CDesign : public QObject {
    Q_OBJECT

public:
    bool AppBusy = false;  // while the designer is open
    QString CurrentFolder; // of the job
    QString CurrentFile;
    int ShowType = 1; // 1 works, 2 an engagement

    // Opens the designer and returns at once.
    virtual void Show() = 0;
    // As the user closes it: it may ask him to save. False when it stays open.
    virtual bool Close() = 0;

signals:
    void AppTerminate(); // the user has closed it
};

} // namespace LXLABEL8
