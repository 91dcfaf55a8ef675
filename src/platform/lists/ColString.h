// A list of distinct texts, none of them empty; letter case makes no difference.
#pragma once

#include "KeyedList.h"

class ColString {
public:
    // False for an empty text and for one that is there. Neighbours as in KeyedList.
    bool Add(const QString& text, const ItemRef& before = {}, const ItemRef& after = {}) {
        return !text.isEmpty() && m_items.add(text, text, before, after);
    }
    bool FindKey(const QString& text) const { return m_items.contains(text); }
    // An empty text when there is no such item.
    QString Item(const ItemRef& item) const {
        const QString* text = m_items.find(item);
        return text ? *text : QString();
    }
    int Count() const { return m_items.count(); }
    bool Remove(const ItemRef& item) { return m_items.remove(item); }
    void Clear() { m_items.clear(); }

    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

private:
    KeyedList<QString> m_items;
};
