// How far a piece of long work is. The work tells it here, whoever shows it, and hears whether the user gave
// up: services take a Progress&, windows and wizards implement it.
#pragma once

#include <QString>

class Progress {
public:
    virtual ~Progress() = default;
    // The part that is done (0 to 1), what is being done and with which thing; an empty text leaves the shown
    // one. False once the user has given up. Call it as often as you like.
    virtual bool step(double share, const QString& what = {}, const QString& detail = {}) = 0;
    // From here on the work can't be given up: the user isn't offered it any more.
    virtual void mustFinish() {}
};

// Nobody watches, nobody gives up.
class NoProgress final : public Progress {
public:
    bool step(double, const QString&, const QString&) override { return true; }
};

// One leg of longer work: its 0 to 1 are from "begin" to "end" of the whole.
class PartProgress final : public Progress {
public:
    PartProgress(Progress& whole, double begin, double end) : m_whole(whole), m_begin(begin), m_end(end) {}
    bool step(double share, const QString& what, const QString& detail) override {
        return m_whole.step(m_begin + share * (m_end - m_begin), what, detail);
    }

private:
    Progress& m_whole;
    double m_begin, m_end;
};
