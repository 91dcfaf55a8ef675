// Whom work on several discs asks: for the next one, and what to do about a fault. This one is for work that
// nobody watches: it gives up.
#pragma once

#include <QString>

class DiscPrompts {
public:
    virtual ~DiscPrompts() = default;

    enum class Use { Read, Write };
    // True once the disc is in, where the folder says, which the user may have changed. False: he gives up.
    virtual bool insertDisc(const QString& /*message*/, Use, QString& /*folder*/) { return false; }
    // Why the disc that is in won't do; the next question is for another one.
    virtual void refuseDisc(const QString& /*fault*/) {}

    // What to do about a fault that the user can mend, or put up with. Without canRetry he is offered only to
    // ignore it and to give up, but may still think better of that: then it's tried again.
    enum class Answer { GiveUp, Retry, Ignore };
    virtual Answer decide(const QString& /*fault*/, bool /*canRetry*/) { return Answer::GiveUp; }
};
