// Captions of albums that the user has written himself don't follow what is known of their photos. This
// stands around a correction: soon after it the user is told which albums still have the old words.
#pragma once

#include <QHash>
#include <QList>
#include <QStringList>

class ProjectDatabase;

class OwnCaptions {
public:
    OwnCaptions(const ProjectDatabase& job, const QList<int>& photos);
    ~OwnCaptions();
    OwnCaptions(const OwnCaptions&) = delete;
    OwnCaptions& operator=(const OwnCaptions&) = delete;

private:
    struct Caption {
        int album, photo;
        QString text;
    };
    using Lines = QHash<int, QStringList>; // by photo
    Lines usualLines() const;
    QStringList outdated() const;

    const ProjectDatabase& m_job;
    QList<Caption> m_captions;
    Lines m_before; // of captions that follow their photos
};
