// The start by a linked product, which says on the command line which job it means. The job gets the
// product's record, and is the first one that opens.
#pragma once

#include "CommandContext.h"
#include "Masters.h"

namespace LinkStart {

struct Link {
    LinkMode mode = LinkMode::None;
    QString data;                                // the database that tells of the job
    int number = 0;                              // by which the portal knows the job
    QString job;                                 // our database; it may not exist yet
    QString planFile;                            // with folders for the job; it may not exist
    QList<std::pair<Master, QString>> masters{}; // the product's own, which take the place of ours
};
// Without a mode when nobody asks for a job, or the product that does isn't known here.
Link ParseCommandLine(const QStringList& arguments);

// True when the product's job is open. Else the user has been told why, and the program starts as usual.
bool Open(CommandContext& context, const QStringList& arguments);

// The commands that only such a start offers.
void addCommands(CommandContext& context);

// A program that runs already keeps its job: tells the user of a linked product how to get to his.
void TellToClose(const QStringList& arguments);

} // namespace LinkStart
