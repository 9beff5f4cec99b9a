#pragma once

namespace PZ {

/// The scene of the current match as analytics name it: every mode has numbers of its own.
int SceneCode();

}   // namespace PZ
