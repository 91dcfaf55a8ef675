// A mail with files, handed to the user's mail program: there the user completes and sends it.
#pragma once

#include <QString>
#include <QStringList>

class QWidget;

struct OutgoingMail {
    QString address; // it may come from a stranger's job: anything but a plain one is left out
    QString text;
    QStringList files;

    // Mail programs get all of it in one argument, which has its limits. How much of that is taken: above 1
    // it doesn't fit.
    double fullness() const;
    // The user is told, a moment later, when no mail program takes it.
    void send(QWidget* owner) const;
};
