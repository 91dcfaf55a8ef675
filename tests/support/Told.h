// What the user is told while a test runs.
#pragma once

#include "Messages.h"

#include <QStringList>

// Keeps the text of each message, and agrees to every question.
inline Messages::Answer agreeing(QStringList& told) {
    return [&told](const Messages::Message& message) {
        told << message.text;
        return message.buttons & QMessageBox::Yes ? QMessageBox::Yes : QMessageBox::Ok;
    };
}
