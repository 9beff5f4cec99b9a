#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Why the server that the player's `server.json` names cannot be reached, for the log and in words for him.
/// The server inside the game has none of this: he has never heard of it.
class ServerTrouble {
public:
    enum class Kind { Silent, OtherKey, OtherProgram, FileUnreadable, OtherMachine };

    /// The first one since the server was last there goes to the log.
    static void Note(Kind kind, std::string_view reason);
    /// The same for its web side, of which windows tell by themselves.
    static void NoteWeb(std::string_view reason);
    static void HasAnswered();
    /// Another machine has logged in with this one's id. Until the player tries again, or comes back to this
    /// one, the link stays closed: else the two would throw each other out for ever.
    static void HasSentAway(std::string_view otherMachine);
    static bool IsSentAway();
    static void TryAgain();

    /// A text with one place, and what belongs there. None: there is nothing to tell.
    struct Words {
        std::string id, place;
    };
    static std::optional<Words> Now();
};
