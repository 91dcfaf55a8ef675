// Takes what the user has registered with CORINS or TECRIS into the form of a job's record.
#pragma once

#include "ImportRows.h"

class InputHost;
class RecordPages;

namespace Registration {

enum System { Corins, Tecris };

// Lets the user choose a file and what the record takes from it.
void read(System system, std::span<const ImportRow> rows, RecordPages& pages, const InputHost& host);

} // namespace Registration
