// The label styles from which a job's labels can begin.
#pragma once

#include <QList>
#include <QString>

namespace mdlFileTemplate {

struct Template {
    QString name;
    QString path;
};

// Those that are installed.
QList<Template> GetFileTemplates();

} // namespace mdlFileTemplate
