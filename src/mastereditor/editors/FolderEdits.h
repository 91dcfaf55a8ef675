// One level of a master of folder names, while the user edits it: names that stand below the same parents,
// known by their codes. Nothing is stored before keep().
#pragma once

#include "Database.h"

#include <functional>
#include <optional>

class FolderEdits {
public:
    struct Entry {
        int code;
        QString name;
        QString reading;
    };

    explicit FolderEdits(const Database& master) : m_master(master) {}

    // A table with the columns of its codes, those of the parents first, and the columns of names and
    // readings.
    struct Level {
        QString table;
        QStringList codes;
        QString name;
        QString reading;
    };
    static Level workTypes(int depth);     // 0 work types, 1 kinds, 2 subkinds
    static Level photoClasses(bool major); // in an order, which their codes tell

    QList<Entry> list(const Level& level, const QVariantList& parents, bool byReading) const;
    bool has(const Level& level, const QVariantList& parents, const QString& name) const;

    // All throw, and then nothing has changed.
    int add(const Level& level, const QVariantList& parents, const QString& name, const QString& reading);
    void change(const Level& level, const QVariantList& codes, const QString& name, const QString& reading);
    void remove(const QList<Level>& levels, const QVariantList& codes); // and what lies below
    void renumber(const Level& level, const QList<Entry>& entries);     // in their new order

    bool isEmpty() const { return m_steps.isEmpty(); }
    // Throws when the master can't be written. The edits are there all the same, for the next try.
    void keep();

private:
    struct Step {
        QString sql;
        QVariantList values;
    };
    void run(const QList<Step>& steps);
    void attempt(const std::function<void()>& step);
    void begin();

    Database m_master;
    std::optional<Transaction> m_transaction; // from the first edit on
    QList<Step> m_steps;                      // all that was done in it
};
