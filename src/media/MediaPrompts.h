// Whom the reading of a delivery asks when a disc or a file isn't there. This one answers by itself: what is
// missing is reported, and nobody is asked.
#pragma once

#include <QString>

class MediaPrompts {
public:
    virtual ~MediaPrompts() = default;

    enum class Disc {
        Inserted, // or to be read from the folder, which the user may have changed
        Ignored,  // its files count as missing
        Cancelled,
    };
    virtual Disc insertDisc(int /*number*/, QString& /*folder*/) { return Disc::Ignored; }
    // What he gave is of another job; he is asked again.
    virtual void refuseDisc(int /*number*/, const QString& /*job*/) {}
    // It is of the same job, but its list of photos is another one: maybe that of an earlier delivery.
    virtual bool takesOtherDelivery(int /*number*/) { return true; }

    enum class Missing { Retry, Ignore, IgnoreAll, Cancelled };
    virtual Missing missingFile(const QString& /*message*/) { return Missing::IgnoreAll; }
};
