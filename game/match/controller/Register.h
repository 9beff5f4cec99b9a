#pragma once

/// The controller of a match, the parts of its HUD and what its levels put on the pitch.
void RegisterMatchController();
