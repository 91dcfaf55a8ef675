// LXXMLC8: the check of delivery files against the standard that they follow, and the list of what it found.
#pragma once

#include <QObject>
#include <QString>

#include <memory>

class ErrLogs;
class PicInfo3s;
class Progress;
class QWidget;

namespace LXXMLC8 {

// What a finding is about, as ErrLog::SrcID1. SrcID2 is the item of the index file, or the number by which
// the standard knows the photo; 0 for a file as a whole.
enum class CheckList { Photos = 1, Index = 2, Supplement = 3 };

class DataCheck : public QObject {
    Q_OBJECT

public:
    enum List { IndexList, PhotoList, FullestList };
    enum EditType { WorksIndex = 1, Photos, EngagementIndex };
    // In place of a photo's number: the photos that aren't delivered, since they lie in the import folder or
    // the user has said so.
    static constexpr int ImportFolder = -2, NotSubmitted = -1;

    // What the next run checks. The codes of the standards are 0 for none.
    int StandardTypeIndexC = 6;
    int StandardTypeIndexD = 4;
    int StandardTypePhoto = 9;
    QString PathIndex; // the index file; of files without one: the photo management file
    QString PathPhoto; // the photo management file; empty when there is none

    // Lets the user choose what the check demands of such files, by the code of their standard.
    virtual void ShowCheckSetting(EditType type, int standard, QWidget* owner) = 0;

    virtual bool DataChecked() const = 0; // false until a run, and after a reset
    virtual void ResetDataCheck() = 0;    // forgets the findings; an open list keeps showing them

    // The fullest list is that of the photos, unless it is empty. Without a run it asks whether to start one.
    virtual void ShowCheckList(QWidget* owner, List list = FullestList) = 0;
    virtual void HideCheckList() = 0;
    virtual bool ListVisible() const = 0;

    virtual std::shared_ptr<ErrLogs> ErrorLogs() const = 0; // of the latest run; null without one
    // What its list shows of each photo, by the photo's number; null without a run.
    virtual std::shared_ptr<PicInfo3s> PicInfos() const = 0;
    virtual int ErrorLogsCount() const = 0;
    virtual int ErrCountKoji() const = 0;    // about the index file
    virtual int ErrCountKoji_JS() const = 0; // about its supplement
    virtual int ErrCountPhoto() const = 0;

    virtual void Start(Progress& progress) = 0; // returns when the run is over
    // Whether the latest run went to its end. One that didn't was cancelled, or tells why by a finding.
    virtual bool isComplete() const = 0;
    virtual bool Canceled() const = 0;

signals:
    // The user wants to see what a finding is about: the item of the index file (negative: of its
    // supplement), or the photo's serial number; 0 for the file as a whole.
    void Jump(LXXMLC8::DataCheck::List list, int item);
    void StartDataCheck(); // the user asks for a run
    void ListHide();       // by the user
    void ListShow();
};

} // namespace LXXMLC8
