#pragma once

/// The duel's link to its server, and the two windows that tell of it.
void RegisterDuelLink();
