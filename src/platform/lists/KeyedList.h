// What the small collections share: values in order, at positions from 1, some under a key. Letter case makes
// no difference in keys.
#pragma once

#include <QHash>
#include <QList>
#include <QString>

// An item by its key or by its position.
class ItemRef {
public:
    ItemRef() = default;
    ItemRef(int position) : m_position(position), m_isGiven(true) {}
    ItemRef(const QString& key) : m_key(key.toCaseFolded()), m_isGiven(!key.isEmpty()) {}
    ItemRef(const char* key) : ItemRef(QString::fromUtf8(key)) {}

    bool isGiven() const { return m_isGiven; }
    bool isKey() const { return !m_key.isEmpty(); }
    const QString& key() const { return m_key; } // folded
    int position() const { return m_position; }

private:
    QString m_key;
    int m_position = 0;
    bool m_isGiven = false;
};

template <typename Value>
class KeyedList {
public:
    int count() const { return int(m_values.size()); }
    auto begin() const { return m_values.cbegin(); }
    auto end() const { return m_values.cend(); }

    bool contains(const QString& key) const { return m_byKey.contains(key.toCaseFolded()); }

    // Nothing when there is no such item.
    const Value* find(const ItemRef& item) const {
        if (item.isKey()) {
            const auto found = m_byKey.constFind(item.key());
            return found == m_byKey.constEnd() ? nullptr : &*found;
        }
        return isPosition(item) ? &m_values[item.position() - 1] : nullptr;
    }

    // False for a key that is taken, and for a neighbour's key that isn't there. A neighbour's position out
    // of range appends. "before" goes before "after".
    bool add(const Value& value, const QString& key = {}, const ItemRef& before = {},
             const ItemRef& after = {}) {
        const QString folded = key.toCaseFolded();
        if (!key.isEmpty() && m_byKey.contains(folded)) return false;
        qsizetype index = m_values.size();
        if (const ItemRef& neighbour = before.isGiven() ? before : after; neighbour.isGiven()) {
            const qsizetype found = indexOf(neighbour);
            if (found < 0 && neighbour.isKey()) return false;
            if (found >= 0) index = before.isGiven() ? found : found + 1;
        }
        m_values.insert(index, value);
        m_keys.insert(index, folded);
        if (!key.isEmpty()) m_byKey.insert(folded, value);
        return true;
    }

    bool remove(const ItemRef& item) {
        const qsizetype index = indexOf(item);
        if (index < 0) return false;
        m_byKey.remove(m_keys.takeAt(index));
        m_values.removeAt(index);
        return true;
    }

    void clear() { *this = {}; }

private:
    bool isPosition(const ItemRef& item) const { return item.position() >= 1 && item.position() <= count(); }

    qsizetype indexOf(const ItemRef& item) const {
        if (item.isKey()) return m_byKey.contains(item.key()) ? m_keys.indexOf(item.key()) : -1;
        return isPosition(item) ? item.position() - 1 : -1;
    }

    QList<Value> m_values;
    QList<QString> m_keys; // folded; empty without one
    QHash<QString, Value> m_byKey;
};
