#pragma once

/// Makes the components of this folder known to templates, and its steps to the start. Start-up and tests
/// call it.
void RegisterFoundation();
