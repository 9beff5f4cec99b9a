// The other style: its main menu, its two bags, the energy, and the boosts that he holds.

#include <algorithm>

#include "game/foundation/AppState.h"
#include "game/match/controller/GameView.h"
#include "game/net/save/GameProgress.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "runtime/ui/Controls.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

// Runs the menu of the other style and keeps account of energy and boosts. The two Watch methods
// compare what he holds with their last look and add the difference to what was spent or gained,
// so they must be called often enough to catch each change. ChooseHeldBoost and StartOver cause
// such changes on purpose, LookAfterMenu opens bags and passes the time, and MenuFigures tells the
// sums.
void Player::WatchEnergy() {
    if (!session.IsOtherStyle() || !PZ::AppState::Instance().GameReady) return;
    const ShopData& wallet = ShopData::Instance();
    // The new number is stored before the method can return, so the next call compares with a
    // fresh one. From 5 to 4 adds 1 to energySpent, from 3 to 5 adds 2 to energyRegained.
    const int before = std::exchange(energy, wallet.Energy());
    if (wallet.InfiniteEnergy() || before == 0) return;
    (energy < before ? energySpent : energyRegained) += std::abs(energy - before);
}

void Player::WatchBoosts() {
    if (!session.IsOtherStyle() || !PZ::AppState::Instance().GameReady) return;
    int held = 0;
    for (int item = 0; item < ItemManager::Count; ++item)
        held += ItemManager::Instance().Quantity(ItemManager::ItemID{item});
    // A negative number means that there was no earlier count; the first look just sets the start.
    const int before = std::exchange(boostsHeld, held);
    if (before < 0) return;
    (held < before ? boostsSpent : boostsWon) += std::abs(held - before);
    if (boostsSpent > boostsChosen) throw rt::Error("a boost is gone that he has not chosen");
}

bool Player::ChooseHeldBoost() {
    if (!takesBoosts || !session.IsOtherStyle() || chance.Int(0, 4) > 0) return false;
    const rt::Object* shot = PZ::GameView::Current()->Owner().Find("Items/Shelf/Slots/ForceShoot/Item");
    // A second tap would switch a chosen boost off again, so he keeps away from one that is on.
    if (!shot->IsActiveInScene() || shot->Get<rt::Toggle>()->IsOn() || Pressables(shot).empty()) return false;
    hand.Tap(Pressables(shot).front().place);
    hand.Wait(0.6f);
    session.PictureOnce("held_boost");
    // Raises what WatchBoosts allows to be spent; without it the later loss of this boost would
    // fail the run.
    ++boostsChosen;
    return true;
}

bool Player::StartOver() {
    constexpr int match = 13;
    // Endless energy would hide the cost, and the one match keeps him from starting over again and
    // again.
    if (!session.IsOtherStyle() || GameProgress::RawProgress() != match || session.HasSeen("BuyEnergy") ||
        ShopData::Instance().InfiniteEnergy())
        return false;
    const int spentBefore = energySpent;
    hand.Wait(3);   // the buttons come after the minute
    TapInTurn({"Exit", "Restart"});
    if (WindowName().find("Confirm") != std::string::npos) TapInTurn({"Leave"});
    // Brings energySpent up to date before the comparison. If he had no energy left, the window
    // that sells it is accepted instead of a loss.
    WatchEnergy();
    if (energySpent == spentBefore && WindowName() != "BuyEnergy")
        throw rt::Error("starting over has cost no energy");
    return true;
}

/// He opens what he has earned, now and then all at once. He rests until endless energy is over, so that his
/// misses cost some, and again until it is back.
bool Player::LookAfterMenu() {
    const std::string scenes = SceneNames();
    if (scenes == "Treasure_bag") {
        if (!WindowName().empty()) return false;
        // The count was raised when the bag was tapped, so the first match bag is number 1 and is
        // opened all at once, the second piece by piece.
        if (matchBags % 2 == 1 && TapIfThere("Open all")) return true;
        if (TapIfThere("Claim") && SceneNames() == scenes) {
            hand.Wait(0.6f);
            session.PictureOnce(rt::Format("bag{0}", matchBags + starBags));
        }
        return true;
    }
    // The menu may be loaded first or behind other scenes, whose names are joined by a plus.
    if (!scenes.starts_with("MainMenu+") && scenes.find("+MainMenu") == std::string::npos) return false;
    if (session.SightSeconds() < 1.6) return true;   // the stars are in the air
    const auto controls = Pressables();
    if (std::ranges::count(controls, "Kick off", &Pressable::name) == 0) return TapIfThere("Home");
    // Five steps of progress share a name: 10 to 14 all give menu2.
    session.PictureOnce(rt::Format("menu{0}", GameProgress::Progress() / 5));

    for (const auto& [name, count] : {std::pair{"Match bag", &matchBags}, {"Star bag", &starBags}}) {
        const auto bag = std::ranges::find(controls, name, &Pressable::name);
        if (bag == controls.end() ||
            !rt::Object::FindInScenes("Menu/Safe/Tabs/Home")->Find(name)->Find("Face/Open")->IsActive())
            continue;
        // Counted before the tap, because the bag's own scene reads the number.
        ++*count;
        return TapIfThere(name);
    }
    if (LookAfterActivities()) return true;
    // Energy here is what WatchEnergy saw last. While it is endless or not yet full he stays away
    // for half an hour and returns true, so that the next call looks again.
    if (!ShopData::Instance().InfiniteEnergy() && energy >= ShopData::maxEnergy()) return false;
    session.StayAway(1800);
    hand.Wait(1);
    return true;
}

std::string Player::MenuFigures() const {
    return rt::Format(
        "{0} match bags, {1} star bags, {2} energy spent, {3} regained; boosts: {4} won, {5} spent, "
        "{6} held",
        matchBags, starBags, energySpent, energyRegained, boostsWon, boostsSpent, boostsHeld);
}

}   // namespace robot
