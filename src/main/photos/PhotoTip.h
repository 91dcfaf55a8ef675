// The pop-up beside the pointer when it rests on a photo: some of its items, the meaning of its marks, or
// what the last check found about it.
#pragma once

#include "Deferred.h"
#include "PicInfo3.h"

#include <QFrame>

class JobSession;
class PhotoPane;
class QLabel;

class PhotoTip : public QFrame {
    Q_OBJECT

public:
    PhotoTip(JobSession& session, PhotoPane& pane);

    // The line of an item by its number in the settings; empty when there is nothing to tell.
    static QString lineOf(int tag, const PicInfo3& photo);

private:
    void pointerMoved(int index, const QPoint& position);
    void open();
    bool tellFindings(int photo, const QPoint& inCell, const QSize& cell);
    bool tellPhoto(int photo);
    void place();

    JobSession& m_session;
    PhotoPane& m_pane;
    int m_index = -1;
    QPoint m_position;
    int m_findingsTold = 0;
    QLabel* lblThumbnailTips;
    QList<QWidget*> pnlCheckTips; // one for each mark
    Deferred m_rest;
};
