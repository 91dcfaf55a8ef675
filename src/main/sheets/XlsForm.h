// A form that was made with a spreadsheet program, as an Excel file (.xls): texts go into its cells, and all
// else stays as it is.
#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

class XlsForm {
public:
    // Throws when the file can't be read, or is no such file.
    explicit XlsForm(const QString& path);

    int sheetCount() const { return int(m_sheets.size()); }
    // Sheets count from 1; a cell is named as in the program: "B5".
    void setText(int sheet, const QString& cell, const QString& text);
    // Whether the text stands in any cell, also by itself within a longer one.
    bool holds(const QString& text) const;
    // Into another file. Throws.
    void save(const QString& path) const;

    struct Record {
        quint16 type;
        QByteArray data;
    };

private:
    using Records = QList<Record>;
    static QByteArray joined(const Records& records);

    QString m_path;
    Records m_globals; // of the whole workbook
    QList<Records> m_sheets;
};
