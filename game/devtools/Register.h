#pragma once

/// The developer mode, its overlays and the scenes of the tools.
void RegisterDevTools();
