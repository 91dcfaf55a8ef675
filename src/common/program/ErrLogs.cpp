/*
 * Collects findings as shared records in a keyed list and turns a taken key or a missing record
 * into a Failure.
 */
#include "ErrLogs.h"

#include "Failure.h"

namespace {

[[noreturn]] void failForMissing() {
    throw Failure(Failure::InvalidCall, QStringLiteral("プロシージャの呼び出し、または引数が不正です。"));
}

} // namespace

ErrLogs::Record ErrLogs::Add(const QString& key) {
    // List and caller share the record, so what the caller fills in later is seen in the list.
    auto record = std::make_shared<ErrLog>();
    if (!m_records.add(record, key))
        throw Failure(Failure::DuplicateKey,
                      QStringLiteral("このキーは既にこのコレクションの要素に割り当てられています。"));
    return record;
}

ErrLogs::Record ErrLogs::Item(const ItemRef& item) const {
    const Record* record = m_records.find(item);
    if (!record) failForMissing();
    return *record;
}

void ErrLogs::Remove(const ItemRef& item) {
    if (!m_records.remove(item)) failForMissing();
}
