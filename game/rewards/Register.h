#pragma once

/// Chests, prizes, the glory room and the glory journey; and what the map asks of them.
void RegisterRewards();
