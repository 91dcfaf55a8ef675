// The findings of checks and writers, collected instead of stopping at the first.
#pragma once

#include "KeyedList.h"

#include <memory>

struct ErrLog {
    int ErrType = 0; // 1 notice, 2 warning, 3 error
    int ErrNumber = 0;
    QString ErrMessage;
    QString SrcName;
    int SrcID1 = 0; // what the finding is about; the check that makes it says how
    int SrcID2 = 0;
    int SrcID3 = 0;
    int SrcID4 = 0;
    int SrcID5 = 0;
    int HelpContext = 0;
    QString HelpFile;
};

class ErrLogs {
public:
    using Record = std::shared_ptr<ErrLog>;

    // A new record for the caller to fill in. Throws DuplicateKey for a key that is taken.
    Record Add(const QString& key = {});
    // Throw InvalidCall when there is no such record.
    Record Item(const ItemRef& item) const;
    void Remove(const ItemRef& item);

    int Count() const { return m_records.count(); }
    void Clear() { m_records.clear(); }

    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }

private:
    KeyedList<Record> m_records;
};
