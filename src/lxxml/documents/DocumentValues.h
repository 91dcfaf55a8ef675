// Texts of the delivery files that aren't simply what the job holds.
#pragma once

#include "Database.h"
#include "DocumentTable.h"

namespace DocumentValues {

// A stored date in the form of the element: 20080401 becomes 2008-04-01. Texts of another length stay; so
// does one of eight characters that is no date, and isDate tells it.
QString date(const QString& text, TextForm form, bool* isDate = nullptr);

// What files tell of the program that made them, by the column that keeps it of others. The name stands alone
// where a file has the version beside it.
QString software(const char* column, bool nameAlone);

// A photo's management values, as text or as its table.
QString managementValues(const Database& job, const Query& photo);

// 2007 becomes 平成19年度, by the era of its first of January; empty for what is no year.
QString eraYear(const QString& year);
// And back: 平成19年度 becomes 2007; other texts stay.
QString yearOfEra(const QString& text);
// As eraYear, but a text that isn't a number stays.
QString orderYear(const QString& year);

// An engagement's name may begin with its year (令和7年度): the year with two digits, and the name without
// it.
struct EngagementName {
    QString year; // empty: the name has none
    QString name;
};
EngagementName splitEngagementName(const QString& name);

} // namespace DocumentValues
