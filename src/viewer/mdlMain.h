// How the viewer starts.
#pragma once

namespace mdlMain {

int Main();

// The viewer keeps what is its own apart from the main program's settings.
void UseViewerSettings();

} // namespace mdlMain
