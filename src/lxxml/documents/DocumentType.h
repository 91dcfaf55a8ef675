// The document type (DTD) of a delivery file, made from its table: what the standard has validates, also what
// our own files never hold.
#pragma once

#include "DocumentTable.h"

#include <QSet>

namespace DocumentType {

struct File {
    QString folder; // below DEFINE
    QString name;
    QByteArray content;
};

// All that the tables tell.
QList<File> all();

// What the file of a document type declares, whoever worded it.
struct Declarations {
    QSet<QString> elements;
    bool hasVersion = false; // the attribute DTD_version
    QString version;         // its only value; empty: any
};
Declarations read(const QString& path);

} // namespace DocumentType
