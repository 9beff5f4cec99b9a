#pragma once

/// The windows before, in and after a match.
void RegisterMatchWindows();
