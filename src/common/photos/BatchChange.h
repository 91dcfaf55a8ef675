// Changes items of the photo information of many photos in one go: for all of them or, when something fails
// or the user gives up, for none.
#pragma once

#include <QDate>
#include <QList>
#include <QString>

#include <optional>

class Progress;
class ProjectDatabase;

namespace BatchChange {

struct ShootDate {
    enum From { File, Camera, User, Nothing }; // the camera's day is that of the file when it tells none
    From from;
    QDate date = {}; // the user's
    bool onlyEmpty = false;
};

// The management values: a new text, or one of their two forms made of the other where that holds something.
struct Values {
    enum How { TableToText, TextToTable, NewText };
    How how;
    QString text = {};
    bool onlyEmpty = false; // photos without that text, or that table
};

struct Printing {
    bool inAlbums, asThumbnails;
    enum Photos { All, Representative, ForSubmission }; // the others aren't printed at all
    Photos photos = All;
    bool onlyPrinted = false; // photos that aren't printed now stay so
};

enum class Delivery { No, Yes, Representative, ForSubmission };

// What isn't there stays as it is.
struct Changes {
    std::optional<QString> title;
    std::optional<QString> place;
    std::optional<ShootDate> date;
    std::optional<Values> values;
    std::optional<bool> isRepresentative;
    std::optional<bool> isForSubmission;
    std::optional<Printing> printing;
    std::optional<Delivery> delivery;
};

// How many photos get the date.
int countDates(const ProjectDatabase& job, const QList<int>& photos, const ShootDate& change);
// How many photos get other values, and how many of them have some that then no longer go out.
struct ValueCounts {
    int changed = 0, lost = 0;
};
ValueCounts countValues(const ProjectDatabase& job, const QList<int>& photos, const Values& change);

// False when the user gave up. Throws.
bool run(ProjectDatabase& job, const QList<int>& photos, const Changes& changes, Progress& progress);

} // namespace BatchChange
