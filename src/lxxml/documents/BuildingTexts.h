// The texts of a delivery of building works: lines of a label and what the job holds under it.
#pragma once

#include "Database.h"

#include <QString>

namespace BuildingTexts {

// The lists that lie at the top of the delivery, by the names that we and others give them.
enum class List { Works, Photos };
QString nameOf(List list);
QString find(const QString& folder, List list); // its path; empty when there is none

// Each line ends with CR LF; what is empty has none. Both rows are read with all their columns.
QString ofWorks(const Query& management);
QString ofPhoto(const Database& job, const Query& photo);

// The labels of the works' text with their texts, in the order of the file.
QList<std::pair<QString, QString>> read(const QString& path);

} // namespace BuildingTexts
