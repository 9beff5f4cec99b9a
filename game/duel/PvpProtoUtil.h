#pragma once

#include <optional>

#include "game/gamedata/looks/ProfilePicInfo.h"

namespace Srv {
class ProfilePicInfo;
}

/// Between what a player sees and what the server tells: a portrait and the card in which it travels
/// (eighteen numbers, ids of items and of colours), and the word for how a duel was lost.
class PvpProtoUtil {
public:
    /// Of the career's hero.
    static Srv::ProfilePicInfo BuildMyProfilePic();
    static Srv::ProfilePicInfo ToServerProfile(const ProfilePicInfo& local);
    static ProfilePicInfo ToLocalProfile(const Srv::ProfilePicInfo& server);
    /// None for a card that this game cannot draw: show the grey portrait. A national kit or a shirt number
    /// that does not exist is left out.
    static std::optional<ProfilePicInfo> TryToLocalProfile(const Srv::ProfilePicInfo& server);
    /// The catalogue has its head, hair and face.
    static bool IsRenderableProfile(const ProfilePicInfo& local);
    static const char* WordsForLoss(int reason);   // a `Srv::PvpEndReason`
};
