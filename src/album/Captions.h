// What stands beside a photo on paper: the items of its information that the user chose, in his order and
// fonts. Albums take formatted texts over as they are stored; thumbnail sheets have fonts of their own.
#pragma once

#include "CFont.h"
#include "PhotoItems.h"
#include "RtfText.h"
#include "mdlKanriGridMain.h"
#include "mdlLX5RegView.h"

#include <QStringList>

class Captions {
public:
    enum Flavour { Album, Thumbnail };

    // By the settings as they are now. One object serves any number of photos.
    explicit Captions(Flavour flavour);
    // Whether both say the same of any photo.
    bool operator==(const Captions& other) const;

    // Rich text; empty when there is nothing to say.
    QString of(const PicInfo3& photo);
    // Whether it shows fewer digits of the photo's measured values than were typed.
    bool losesDigits(const PicInfo3& photo) const;

    // Which items are printed, and in which order, until the user chooses.
    static QList<mdlLX5RegView::CommentItem> usualItems();
    // The ways to write a shooting date that the user can choose from.
    static const QStringList& dateFormats();

private:
    struct Item {
        PhotoItem item;
        QString title;
        CFont titleFont;
        CFont font;
        QString lastRtf = {}; // neighbours in an album mostly share their folders' names
        RtfText last = {};
    };

    RtfText content(Item& item, const PicInfo3& photo) const;
    RtfText managementValues(const Item& item, const PicInfo3& photo) const;
    QString shootDate(const QString& stored) const;

    Flavour m_flavour;
    bool m_titles;
    bool m_titleParagraph; // titles stand on lines of their own
    bool m_closeBlank;     // an empty item leaves no line
    bool m_kanriTable;     // print the table of management values when there is no text
    mdlKanriGridMain::Style m_kanriStyle;
    QString m_dateFormat;
    QList<CFont> m_tableFonts; // of the columns, on thumbnail sheets; albums use the table's own
    QList<Item> m_items;
};
