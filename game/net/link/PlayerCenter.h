#pragma once

#include <string>

namespace Common {
class GameMessage;
}

/// The player as the game server knows him.
class PlayerCenter {
public:
    /// Of the last login, also of an earlier run; -1 before the first.
    static int MyPlayerId();
    /// The hero's name, for a login that is about to go out.
    static std::string NameForLogin();
    /// Logs in anew when the hero has got another name since: no other op tells it, and guilds and boards
    /// show it.
    static void TellName();
    /// From now on, gifts of energy that the server confirms are paid.
    static void Init();

private:
    static void OnReceiveMsg(const Common::GameMessage& message);
};
