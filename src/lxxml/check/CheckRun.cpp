#include "CheckRun.h"

void CheckRun::add(ElementRule::Severity severity, const QString& message, CheckList list, int item,
                   const CheckPlace& place, int drawing, int number) {
    const ErrLogs::Record record = ErrorLogs->Add();
    record->ErrType = severity;
    record->ErrNumber = number;
    record->ErrMessage = message;
    record->SrcName = place.file;
    record->SrcID1 = int(list);
    record->SrcID2 = item;
    record->SrcID3 = drawing;
    record->SrcID4 = place.line;
    record->SrcID5 = place.column;
}

void CheckRun::addFileError(int number, const QString& message, CheckList list, const CheckPlace& place) {
    const QString where =
        place.line > 0 ? QString("%1 %2 行 %3 文字目")
                             .arg(place.file, QString::number(place.line), QString::number(place.column))
                       : place.file;
    add(ElementRule::Error, QString("%1 (%2)").arg(message, where), list, 0, place, 0, number);
}

bool CheckRun::goOn(double share, const QString& phase, const QString& detail) {
    if (!m_abort && Watcher && !Watcher->step(share, phase, detail)) m_abort = true;
    return !m_abort;
}
