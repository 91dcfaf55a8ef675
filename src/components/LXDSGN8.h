// LXDSGN8: the editor for the page layouts that users draw.
#pragma once

#include <QObject>
#include <QString>

namespace LXDSGN8 {

class CLoad_DsgnFile : public QObject {
    Q_OBJECT

public:
    QString StFile;               // the file of the user's layouts
    QString SamplePho, SamplePic; // pictures that preview and test print show in the boxes

    bool NewFlg = false; // a new layout; else the one at the place SheetIndex, from 1
    int SheetIndex = 0;

    // Of a new layout: its name, its paper by the Windows number, whether that lies across (1), its photos (0
    // to 4), and the side of their captions (0 left, 1 right).
    QString ShtName;
    int ShtSizeIndex = 9;
    int ShtOrIndex = 0;
    int ChohyoType = 3;
    int ComPosi = 0;

    // Opens the editor and returns at once. False when it can't be opened; the user has been told why then.
    virtual bool OpenDsng() = 0;

signals:
    void Closed(); // by the user
};

} // namespace LXDSGN8
