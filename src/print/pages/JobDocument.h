// A document of this library: after the page setup, or when others have written, it can read its job and the
// settings again.
#pragma once

#include "PagedDocument.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"

class JobDocument : public PagedDocument {
public:
    explicit JobDocument(ProjectDatabase& job) : m_job(job) {}
    virtual void reload() = 0;

protected:
    // Reads again when others have written. "read" gives a list of what the document has read: the places
    // where it is another one now are returned.
    template <typename Read>
    QList<int> changesIn(Read&& read) {
        if (m_job.ChangesOfOthers()) m_isBehind = true;
        if (!m_isBehind) return {};
        const PointerHourglass busy;
        const auto before = read();
        reload();
        m_isBehind = false;
        m_job.ChangesOfOthersSeen();
        const auto now = read();
        QList<int> changed;
        for (int i = 0; i < before.size(); ++i)
            if (i >= now.size() || before[i] != now[i]) changed << i;
        return changed;
    }

    ProjectDatabase& m_job;

private:
    bool m_isBehind = false; // also after a failure
};
