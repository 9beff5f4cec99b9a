#pragma once

namespace content {
class Build;

/// Makes templates and scenes of the UI from the layouts in `assets/ui`.
void DeclareWindows(Build& build);

}   // namespace content
