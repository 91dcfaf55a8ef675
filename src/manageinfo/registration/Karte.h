// What a file of the registration systems, CORINS for works and TECRIS for engagements, tells about a job.
#pragma once

#include <QString>

struct KarteText {
    QString text;
    QString code; // that belongs to it: of a place or a route, or the kind of work before a method
    // Found by a code in a table of our own: the user has to agree.
    bool isDoubtful = false;

    bool isEmpty() const { return text.trimmed().isEmpty() && code.trimmed().isEmpty(); }
};

struct Karte {
    KarteText SystemName, SystemVersion;

    KarteText Ji_entryno, Ji_code, Ji_name;
    KarteText Ji_koki_s, Ji_koki_e; // yyyy/MM/dd
    KarteText Ji_hacode, Ji_haname, Ji_haorder2, Ji_haorder3, Ji_haorder4;
    KarteText Ji_gy_name;
    KarteText Ji_kojibunya, Ji_kojiGyousyu;
    KarteText Ji_kojino1, Ji_kojino2, Ji_kojino3, Ji_kojino4, Ji_kojino5;
    KarteText Ji_basho_s, Ji_basho_e; // with their codes
    KarteText Ji_basho_name;
    KarteText Ji_rosen; // all of them, as works have it
    KarteText Ji_rosen1, Ji_rosen2;
    KarteText Ji_gyomubunya1, Ji_gyomubunya2, Ji_gyomubunya3;
    KarteText Ji_gyomukeyword1, Ji_gyomukeyword2, Ji_gyomukeyword3, Ji_gyomukeyword4, Ji_gyomukeyword5;
    KarteText Ji_gyomugaiyo, Ji_gyomunaiyo;
};
