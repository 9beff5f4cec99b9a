#pragma once

namespace rt {

/// Makes all UI components known to templates. Start-up and tests call it.
void RegisterUi();

}   // namespace rt
