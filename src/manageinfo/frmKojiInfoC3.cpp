/*
 * Edits works records; modernize() passes one to SewageItems only if RuleType() is among the
 * agency codes.
 */
#include "frmKojiInfoC3.h"

#include "ImportRows.h"
#include "RecordForm.h"
#include "SewageItems.h"

frmKojiInfoC3::frmKojiInfoC3(QWidget* owner) : RecordEditor(worksForm(), worksImport(), owner) {}

void frmKojiInfoC3::modernize(JobRecord& record) const {
    if (includes(WorksCodes::agency, RuleType())) SewageItems::takeFromReserve(record);
}
