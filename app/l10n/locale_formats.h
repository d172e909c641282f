#pragma once

#include <QDate>
#include <QString>

// Numbers and days as the person's language writes them.

// With exactly so many digits after its point or comma: "1,234.50".
QString formatNumber(double value, int decimals);
// For a measure, which has no mark between its thousands: "1234.5".
QString formatMeasure(double value, int decimals);

// Without the year, for which Qt has no patterns.
QString shortDay(QDate day);      // "5/14"
QString namedDay(QDate day);      // "May 14"
QString shortWeekday(QDate day);  // "Thu"
