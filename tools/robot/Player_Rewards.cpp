// Chests, what they have given, and the glory room.

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "runtime/core/Text.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

/// He watches the video of every second chest.
bool Player::OpenChest() {
    if (SceneNames() != "OpenTourChest") return false;
    if (TapIfThere("Open all")) return true;
    if (TapIfThere("Open")) {
        hand.Wait(2);
        // The count rises first, so the first picture is chest1.
        session.PictureOnce(rt::Format("chest{0}", ++chests));
    } else if (chests % 2 == 1 || !TapIfThere("Bonus")) {
        // Reached with an odd count, or with an even one when no video is offered. Whichever of
        // these buttons are there are tapped in this order.
        for (const char* name : {"Keep", "Continue", "Go on", "Give up"}) TapIfThere(name);
    }
    return true;
}

// Both visits look for their way in on the map, so the first has to close the locker before the
// second begins.
void Player::EnjoyRewards() {
    ReachMap();
    WearWhatWasWon();
    VisitGloryRoom();
}

void Player::WearWhatWasWon() {
    if (!TapIfThere("Locker")) throw rt::Error("the map has no way to the locker room");
    hand.Wait(1);
    for (const char* tab : {"Style", "hair", "beard", "AddOns", "shoe", "sleeve", "glove", "glasses"}) {
        if (!TapIfThere(tab)) continue;
        for (const auto& [id, item] : TourChestManager::Instance().Collections) {
            // Passes over what still lacks pieces, and what this tab does not show.
            if (AvatarManager::PiecesCollected(id) < item.Quantity || !TapIfThere(rt::ToText(id))) continue;
            // The tap must have reached the save: the part that this item belongs to has to hold
            // its id now.
            if (AvatarSave::GetAvatarID(Srv::AvatarParts(BaseInfo::GetTypeById(id)), false) != id)
                throw rt::Error(rt::Format("item {0} is won and cannot be worn", id));
            worn.insert(id);
        }
    }
    if (worn.empty()) throw rt::Error("the chests have given nothing to wear");
    session.PictureOnce("dressed");
    TapIfThere("Close");
    hand.Wait(1);
}

void Player::VisitGloryRoom() {
    if (!TapIfThere("Player")) throw rt::Error("the map has no way to the profile");
    // The tap alone proves nothing, so the scene is checked as well.
    if (!TapIfThere("Trophies") || SceneNames() != "GloryRoomNew")
        throw rt::Error("the glory room is closed: it opens with the first trophy, after match 20");
    for (const char* tab : {"Trophies", "Badges", "Achievements"})
        if (TapIfThere(tab)) session.PictureOnce(tab);
    if (!TapIfThere("Image")) throw rt::Error("no achievement can be looked at");
    session.PictureOnce("medal");
    // One press leaves the medal and one the room. The check below wants the map after exactly
    // these two.
    for (int key = 0; key < 2; ++key) {
        hand.PressBack();
        hand.Wait(1);
    }
    if (SceneNames() != "LevelTour") throw rt::Error("the back key does not lead out of the glory room");
    session.PictureOnce("back");
}

// Each achievement is told by its id, the count so far and the next target, such as 4: 7/10.
std::string Player::RewardFigures() const {
    std::string text =
        rt::Format("{0} chests opened, {1} items worn; achievements (id: count/next)", chests, worn.size());
    for (const AchievementItem& item : TourChestManager::Instance().AchievementItems) {
        const auto step = TourChestManager::CheckAchievement(item);
        text += rt::Format(" {0}: {1}/{2}", item.Id, step.count, step.target);
    }
    return text;
}

}   // namespace robot
