// The texts of a job that its labels show. Most follow the job's record; one that the user has changed is
// the label's own from then on.
#pragma once

#include <QList>
#include <QString>

#include <array>

struct LinkedText {
    QString Value;
    bool FollowsDb = true;

    bool operator==(const LinkedText&) const = default;
};

struct LinkedAddressList {
    struct Address {
        QString Code, Name;
        bool operator==(const Address&) const = default;
    };
    QList<Address> List{Address()}; // one at least
    bool FollowsDb = true;

    bool operator==(const LinkedAddressList&) const = default;
};

// Of an engagement, KojiNo is its TECRIS number and KojiPlace the code of its design documents. Dates have
// eight digits.
struct LabelData {
    LinkedText KojiNendo, KojiNo, KojiRosen, KojiName, KojiPlace;
    LinkedAddressList KojiAddress;
    LinkedText KojiBegin, KojiEnd;

    LinkedText OrderCode, OrderL, OrderM, OrderS, OrderLbl, OrderChargeName, OrderChargeEmail, OrderNote;
    LinkedText CompCode, CompName, CompNote;

    LinkedText CreateDate, CheckDate; // these follow the calendar
    QString Page;                     // how many labels are printed
    QString VirusSoft, VirusDef, Format;
    std::array<QString, 10> KojiReserve;

    bool operator==(const LabelData&) const = default;
};
