// A list of whole numbers, each under a key: "K" and the number unless another is given.
#pragma once

#include "KeyedList.h"

#include <algorithm>

class CLong {
public:
    // False for a key that is taken or a neighbour's key that isn't there.
    bool Add(int value, const QString& key = {}, const ItemRef& before = {}, const ItemRef& after = {}) {
        return m_items.add(value, key.isEmpty() ? u'K' + QString::number(value) : key, before, after);
    }
    bool FindKey(const QString& key) const { return m_items.contains(key); }
    bool FindValue(int value) const {
        return std::find(m_items.begin(), m_items.end(), value) != m_items.end();
    }
    // 0 when there is no such item.
    int ItemValue(const ItemRef& item) const {
        const int* value = m_items.find(item);
        return value ? *value : 0;
    }
    int Count() const { return m_items.count(); }
    void Remove(const ItemRef& item) { m_items.remove(item); }
    void Clear() { m_items.clear(); }

    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

private:
    KeyedList<int> m_items;
};
