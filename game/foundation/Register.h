#pragma once

/// Makes the components of this folder known to templates. Start-up and tests call it.
void RegisterFoundation();
