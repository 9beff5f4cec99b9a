#pragma once

namespace content {

class Build;
class Check;

/// Makes templates and scenes of the UI from the layouts in `assets/ui`.
void DeclareWindows(Build& build);

/// Every component of a template is one that the game knows, and so is each of its fields.
void CheckFields(Check& check);

}   // namespace content
