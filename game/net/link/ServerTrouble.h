#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Srv {
class KickOutMessage;
}

/// Why the server that the player's `server.json` names cannot be reached, for the log and in words for him.
/// The server inside the game has none of this: he has never heard of it.
class ServerTrouble {
public:
    enum class Kind {
        Silent,
        OtherKey,
        OtherProgram,
        FileUnreadable,
        Full,
        TooManyNew,
        HasFault,
        NotInvited,
        OtherMachine
    };

    /// The first one since the server was last there goes to the log.
    static void Note(Kind kind, std::string_view reason);
    /// The same for its web side, of which windows tell by themselves.
    static void NoteWeb(std::string_view reason);
    static void HasAnswered();
    /// The server closes the link, and says why. When another machine has logged in with this one's id, it
    /// stays closed until the player tries again, or comes back to this one: else the two would throw each
    /// other out for ever.
    static void HasTurnedAway(const Srv::KickOutMessage& told);
    /// Link or web side want the word that the player's line lacks.
    static void HasNotInvited();
    static bool IsSentAway();
    /// The link was closed before the login was answered.
    static void HasRefusedLogin();
    static void TryAgain();

    /// A text with one place, and what belongs there. None: there is nothing to tell. Also that the game
    /// still connects.
    struct Words {
        std::string id, place;
    };
    static std::optional<Words> Now();
};
