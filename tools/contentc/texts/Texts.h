#pragma once

namespace content {
class Build;

/// Joins the files of `assets/text` into the tables of texts.
void DeclareTexts(Build& build);

}   // namespace content
