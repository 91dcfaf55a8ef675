// Dates as texts, Japanese eras (明治 to 令和) included.
#pragma once

#include <QDate>
#include <QStringList>

namespace Dates {

// Reads 20030401, 2003-4-1, 2003/04/01, 2003年4月1日, 平成15年4月1日 and H15.4.1, full-width digits and any
// dashes too; behind them a weekday and a time. An era's years go on after its end: 平成32年 is 2020. Two
// digits are a year of this century (030401, 03/4/1) unless that lies ahead. Month and day alone (4/1,
// 4月1日, 0401) are of the given year. An invalid date for anything else.
QDate parse(const QString& text, int year = 0);
// The same of what another program has written: digits alone are a date only when there are eight. 200903 may
// be a month, or a day of an era.
QDate parseWritten(const QString& text);

// Jobs store a date in eight digits: 20030401.
QString stored(const QDate& date); // empty for an invalid one
// A month or day out of range carries over, as in compose; anything but eight digits is invalid.
QDate ofStored(const QString& text);
// As it is shown and delivered: 2003-04-01. By its digits alone, and other texts stay: it may be no date.
QString hyphenated(const QString& stored);
// Back to the stored form; any text that isn't 2003-04-01 or alike stays.
QString withoutHyphens(const QString& shown);

// A month or day out of range carries over: month 13 is January of the next year, day 0 the last day of the
// month before.
QDate compose(int year, int month, int day);

// Public works are counted by years that begin in April.
int fiscalYear(const QDate& date = QDate::currentDate());

// 令和, 平成 and so on, newest first.
QStringList eraNames();

// By a pattern of yyyy, yy, mm, m, dd, d, ggg (平成), gg (平), g (H), ee and e (year of the era), in either
// letter case; other characters stay.
QString format(const QDate& date, const QString& pattern);

} // namespace Dates
