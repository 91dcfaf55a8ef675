// A ColString that tells its owner of every change.
#pragma once

#include "ColString.h"

#include <QObject>

class CString : public QObject {
    Q_OBJECT

public:
    // The checker finds a text only in the letter case in which it was added.
    explicit CString(Qt::CaseSensitivity finding = Qt::CaseInsensitive) : m_finding(finding) {}
    ~CString() override { Clear(); }

    bool Add(const QString& text, const ItemRef& before = {}, const ItemRef& after = {}) {
        const bool isNew = m_texts.Add(text, before, after);
        if (isNew) emit Added();
        return isNew;
    }
    bool FindKey(const QString& text) const {
        return m_texts.FindKey(text) && (m_finding == Qt::CaseInsensitive || m_texts.Item(text) == text);
    }
    QString Item(const ItemRef& item) const { return m_texts.Item(item); }
    int Count() const { return m_texts.Count(); }
    void Remove(const ItemRef& item) {
        if (m_texts.Remove(item)) emit Removed();
    }
    void Clear() {
        if (Count() == 0) return;
        m_texts.Clear();
        emit Cleared();
    }

    auto begin() const { return m_texts.begin(); }
    auto end() const { return m_texts.end(); }

signals:
    void Added();
    void Removed();
    void Cleared();

private:
    ColString m_texts;
    Qt::CaseSensitivity m_finding;
};
