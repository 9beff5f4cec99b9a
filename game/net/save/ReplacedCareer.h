#pragma once

namespace Srv {
class AllSettings;
}

/// The career that a restored cloud copy has replaced. It waits in a file of its own until the player says
/// which of the two goes on.
///
/// That he still has to say so stands in the save alone, and comes there with the copy, at one stroke. So a
/// file that was left behind never asks him anything.
class ReplacedCareer {
public:
    /// `copy` becomes the save, and this career waits. Nothing is saved any more: end the game. False: all is
    /// as before.
    [[nodiscard]] static bool GiveWayTo(Srv::AllSettings& copy);
    static bool IsWaiting();
    /// The copy goes on, and this career is gone.
    static void Settle();

    /// At each start: a kill or damage may have parted the file from the save that asks about it.
    static void FindAtStart();
};
