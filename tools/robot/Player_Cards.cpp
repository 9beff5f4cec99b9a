// Packs of cards, the album, its store and the wildcard.

#include <algorithm>

#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

/// He watches the video of every second pack, and cuts every third one short.
bool Player::LookAfterCards() {
    if (WindowName() == "CardCollectionWildCardSelect") {
        const auto controls = Pressables();
        const auto card =
            std::ranges::find_if(controls, [](const Pressable& one) { return one.name.starts_with("Card"); });
        if (card != controls.end() && TapIfThere(card->name)) session.PictureOnce("chosen");
        wildcards += TapIfThere("Take");
        return true;
    }
    if (WindowName() == "CardCollectionWildCardAppear") return TapIfThere(WindowName());
    if (!WindowName().empty() || SceneNames() != "CardCollectionOpen") return false;
    if (TapIfThere("Open all") || TapIfThere("Open")) {
        if (++packs % 3 == 0) TapIfThere("Open");
        hand.Wait(3.5f);
        session.PictureOnce(rt::Format("pack{0}", packs));
    } else if ((packs % 2 == 0 && TapIfThere("Bonus")) || TapIfThere("Continue") || TapIfThere("Go on")) {
        TapIfThere("Open");   // he has seen enough of the filing
    }
    return true;
}

void Player::EnjoyCards() {
    constexpr int bagWithWildcard = 2;
    while (CardCollectionSave::StarBalance() < CardCollectionConfig::GetStoreBag(bagWithWildcard)->Stars) {
        if (CardCollectionManager::IsCardCollectionClosed()) return ReachMap();   // he has won all of it
        const int scene = GameProgress::RawProgress();
        ActUntil([scene] { return GameProgress::RawProgress() > scene; });
    }
    ReachMap();
    if (CardCollectionManager::IsCardCollectionClosed()) return;
    for (const char* name : {"Cards", "Info", "Yes", "Binder1", "Card", "Close", "Next", "Close", "Store"})
        TapOrFail(name);

    std::vector<Pressable> buys = Pressables();
    std::erase_if(buys, [](const Pressable& control) { return control.name != "Buy"; });
    hand.Tap(buys.at(bagWithWildcard - 1).place);
    hand.Wait(1);
    ActUntil([] { return SceneNames() == "LevelTour"; });
    hand.Wait(1);
    session.PictureOnce("back");
    if (wildcards == 0 && CardCollectionSave::Round() == 1)
        throw rt::Error("the wildcard that he bought never came");
}

std::string Player::CardFigures() const {
    return rt::Format("{0} packs opened, {1} wildcards used; {2}", packs, wildcards,
                      CardCollectionSave::Dump());
}

}   // namespace robot
