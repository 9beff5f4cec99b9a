#pragma once

/// Makes the lobby of the duels and its windows known, also to the match.
void RegisterDuelLobby();
