// What pages and covers say of the job.
#pragma once

#include <QDate>
#include <QString>

class ProjectDatabase;

struct CPrintManageInfo {
    bool isDesignWork = false; // an engagement: its cover names things otherwise
    QString KojiName;
    QString KojiRosen;
    QString KojiPlace; // without one, the first address of the site
    QDate KojiBegin;
    QDate KojiEnd;
    QString CompName;
    QString Comments; // of a thumbnail sheet: the folders on the way to its photos

    static CPrintManageInfo read(const ProjectDatabase& job);
    bool operator==(const CPrintManageInfo&) const = default;
};
