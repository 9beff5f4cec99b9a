#pragma once

/// The player as the game server knows him.
class PlayerCenter {
public:
    /// Of the last login, also of an earlier run; -1 before the first.
    static int MyPlayerId();
};
