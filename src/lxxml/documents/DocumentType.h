// The document type (DTD) of a delivery file, made from its table: what the standard has validates, also what
// our own files never hold.
#pragma once

#include "DocumentTable.h"

namespace DocumentType {

struct File {
    QString folder; // below DEFINE
    QString name;
    QByteArray content;
};

// All that the tables tell.
QList<File> all();

} // namespace DocumentType
