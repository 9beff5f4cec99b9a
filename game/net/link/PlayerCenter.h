#pragma once

namespace Common {
class GameMessage;
}

/// The player as the game server knows him.
class PlayerCenter {
public:
    /// Of the last login, also of an earlier run; -1 before the first.
    static int MyPlayerId();
    /// From now on, gifts of energy that the server confirms are paid.
    static void Init();

private:
    static void OnReceiveMsg(const Common::GameMessage& message);
};
