// What tells jobs apart whose folders bear the same name. A copy of a job has the same id: whoever makes
// another job of the copy forgets it.
#pragma once

#include <QByteArray>

class Database;

namespace JobId {

QByteArray of(const Database& job);  // empty when it has none yet, or can't be read
QString homeOf(const Database& job); // the folder in which it got its id; empty when that can't be read
bool wasCopied(const Database& job); // the id was given to a job in another folder
void ensure(const Database& job);
void forget(const Database& job);

} // namespace JobId
