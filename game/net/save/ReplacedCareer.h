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
    /// as before. So it is while another one waits, for he can be asked about two careers only.
    [[nodiscard]] static bool GiveWayTo(Srv::AllSettings& copy);
    static bool IsWaiting();
    /// The copy goes on, and this career is gone.
    static void Settle();

    /// At each start, when the save has been read: only now may the files go whose careers it goes on with.
    /// What a kill or damage has parted from the save that asks about it is offered like a server's copy.
    static void FindAtStart();
};
