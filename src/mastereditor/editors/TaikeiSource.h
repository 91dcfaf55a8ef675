// A table from outside that becomes the classification file: made with a spreadsheet, or another such file.
#pragma once

#include "QuotedRecords.h"

class TaikeiSource {
public:
    TaikeiSource() = default;
    // Throws when the file isn't text.
    explicit TaikeiSource(const QByteArray& content) : m_content(content) { read(QuotedRecords::Commas); }

    void read(QuotedRecords::Dialect separator);

    const QString& title() const { return m_title; } // empty when the table has none
    // Paths of five names, from that line of the table on. Lines without any text count only here.
    QList<QStringList> rows(int firstLine) const;

private:
    QByteArray m_content;
    QString m_title;
    QuotedRecords::Rows m_lines;
};
