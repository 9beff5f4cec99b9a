// Packs of cards, the album, its store and the wildcard.

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

/// He watches the video of every second pack, and cuts every third one short.
bool Player::LookAfterCards() {
    // He marks the first card that can be pressed and then takes it. The wildcard counts when
    // "Take" could be pressed, and the window is reported as handled either way.
    if (WindowName() == "CardCollectionWildCardSelect") {
        const auto controls = Pressables();
        const auto card =
            std::ranges::find_if(controls, [](const Pressable& one) { return one.name.starts_with("Card"); });
        if (card != controls.end() && TapIfThere(card->name)) session.PictureOnce("chosen");
        wildcards += TapIfThere("Take");
        return true;
    }
    // The control to press here bears the same name as its window.
    if (WindowName() == "CardCollectionWildCardAppear") return TapIfThere(WindowName());
    // Packs open in a scene of their own, not in a window. If a window lies over it, that one must
    // be answered first, so this gives false.
    if (!WindowName().empty() || SceneNames() != "CardCollectionOpen") return false;
    if (TapIfThere("Open all") || TapIfThere("Open")) {
        // The count goes up before the test, so packs 3, 6 and 9 get the second tap, and the first
        // picture is called pack1.
        if (++packs % 3 == 0) TapIfThere("Open");
        hand.Wait(3.5f);
        session.PictureOnce(rt::Format("pack{0}", packs));
    } else if ((packs % 2 == 0 && TapIfThere("Bonus")) || TapIfThere("Continue") || TapIfThere("Go on")) {
        TapIfThere("Open");   // he has seen enough of the filing
    }
    // True even if nothing could be pressed yet: the scene is still this method's business while
    // it plays.
    return true;
}

void Player::EnjoyCards() {
    constexpr int bagWithWildcard = 2;
    // Each turn plays one match further and then looks at the stars again, since matches may bring
    // packs or close the collection.
    while (CardCollectionSave::StarBalance() < CardCollectionConfig::GetStoreBag(bagWithWildcard)->Stars) {
        if (CardCollectionManager::IsCardCollectionClosed()) return ReachMap();   // he has won all of it
        const int scene = GameProgress::RawProgress();
        ActUntil([scene] { return GameProgress::RawProgress() > scene; });
    }
    ReachMap();
    // Asked once more, because the way to the map may itself have opened the packs that ended the
    // collection.
    if (CardCollectionManager::IsCardCollectionClosed()) return;
    for (const char* name : {"Cards", "Info", "Yes", "Binder1", "Card", "Close", "Next", "Close", "Store"})
        TapOrFail(name);

    BuyStoreBag(bagWithWildcard);
    hand.Wait(1);
    session.PictureOnce("back");
    // The demand holds in round 1 alone. The count covers the whole run, so a wildcard used
    // earlier satisfies it too.
    if (wildcards == 0 && CardCollectionSave::Round() == 1)
        throw rt::Error("the wildcard that he bought never came");
}

/// In the open store, and opens all that it held.
void Player::BuyStoreBag(int bag) {
    // Bags are numbered from 1 and found by the order of the pressable "Buy" buttons: bag 2 is the
    // element at 1. With too few buttons `at` throws.
    std::vector<Pressable> buys = Pressables();
    std::erase_if(buys, [](const Pressable& control) { return control.name != "Buy"; });
    hand.Tap(buys.at(bag - 1).place);
    hand.Wait(1);
    ActUntil([] { return SceneNames() == "LevelTour"; });
}

/// No career gets there in its 200 matches, so he is put before the last card.
void Player::EndAlbum() {
    constexpr int dearestBag = 3;   // two packs and a wildcard
    ReachMap();
    // The save is altered here on the map, before the card windows are opened and can read it. He
    // then gets the full price of the bag on top of his stars, so he can pay whatever he had.
    LackOneCardOfTheLastAlbum();
    CardCollectionSave::AddStars(CardCollectionConfig::GetStoreBag(dearestBag)->Stars);
    // The cards, items and stars above came from no play, so the books have to start from the
    // altered save.
    session.BeginBooksAnew();
    TapInTurn({"Cards", "Store"});
    BuyStoreBag(dearestBag);
    if (!CardCollectionManager::IsCardCollectionClosed())
        throw rt::Error("the last album is full, and its event goes on");
    ActUntil([this] { return session.HasSeen("UnseenReward"); });   // the tickets for what was left
    session.PictureOnce("tickets");
    ActUntil([] { return WindowName() == "NewCardCollection"; });
    hand.Wait(1);
    session.PictureOnce("over");
    ReachMap();
    session.PictureOnce("back");
}

void Player::LackOneCardOfTheLastAlbum() {
    using Tables = CardCollectionConfig;
    // Afterwards he has each item of the three pools; those he already owned are left alone.
    for (const auto pool : {Tables::BasicCardPool, Tables::HeroCardPool, Tables::ActivityCardPool})
        for (const CollectionConfig& item : pool().Items)
            if (!AvatarManager::Instance().IsItemUnLocked(item.Id, false)) TourChestManager::Unlock(item);
    constexpr int album = 2, easiest = 1;   // each pack has cards of one star
    CardCollectionSave::SetRound(album);
    CardCollectionSave::SetBonusExhaustRound(album, true);
    // The save takes a difference, not a total. With 10 nodes a round the total must be 2 * 10 - 2
    // = 18, so a progress of 5 is raised by 13.
    CardCollectionSave::AddCollectionProgress(album * CardCollectionManager::BonusNodesPerRound - 2 -
                                              CardCollectionSave::CollectionProgress());
    // Old cards must go first, or he might already hold the one that is to be missing.
    CardCollectionSave::ClearCards();
    // Stays null until the first card of one star is found. That card is passed over, and the
    // others, later ones of one star included, are collected.
    const CardCollectionBinderCard* last = nullptr;
    for (const auto& [binder, cards] : Tables::BinderCards())
        for (const CardCollectionBinderCard& card : cards)
            if (!last && card.CardStar == easiest)
                last = &card;
            else
                CardCollectionSave::CollectCard(binder, card.CardId);
    CardCollectionSave::SetPity(easiest, Tables::GetPityRepeat(easiest));   // the next pack holds it
}

std::string Player::CardFigures() const {
    return rt::Format("{0} packs opened, {1} wildcards used; {2}", packs, wildcards,
                      CardCollectionSave::Dump());
}

}   // namespace robot
