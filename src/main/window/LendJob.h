// A command that a component library carries out: the library gets the open job for one call, and the main
// window takes it back afterwards, whatever happened.
#pragma once

#include "CommandContext.h"
#include "mdlLX5RegView.h"

#include <utility>

// The library's object is a new one, which goes before the job is back, or a pointer to one that is kept. The
// work gets the object and the job: its file, and a way to come back with another one. False, with the job
// still open, when there is no object.
template <typename Pointer, typename Work>
bool lendJob(CommandContext& context, Pointer object, Work&& work) {
    if (!object) return false;
    mdlLX5RegView::SaveViewSettings(); // libraries read them, and some let the user change them
    JobSession::HandOver job(context.session);
    const Pointer library = std::move(object);
    work(*library, job);
    mdlLX5RegView::LoadViewSettings();
    return true;
}
