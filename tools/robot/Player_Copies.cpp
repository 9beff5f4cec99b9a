/*
 * Puts a career through cloud copies, damaged saves and changes of style, and throws when he
 * afterwards has something other than he must. Each play wins some matches, notes progress or
 * possessions, drives the windows by the names of their controls and compares once the game runs
 * again. What was noted lives in local values, since the save under it is replaced. EndByRestore
 * is the shared last step: its tap must restart the game, and nothing may be compared before the
 * other career has loaded.
 */
#include <cstdio>
#include <map>

#include "game/gamedata/GameData.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

/// What no book holds.
std::string BoostsAndLooks() {
    // One line of text, so that two states can be compared as strings and both shown in an error.
    const Srv::SyncData& career = PlayerSetting::setting().syncdata();
    std::string told = rt::Format("{0}, number {1}, {2} energy, boosts", PZ::GameData::HeroName(),
                                  PlayerSeasonDataSave::GetClubNumberInSeason(GameProgress::SeasonID()),
                                  ShopData::Instance().Energy());
    for (int item = 0; item < ItemManager::Count; ++item)
        told += rt::Format(" {0}", ItemManager::Instance().Quantity(ItemManager::ItemID{item}));
    told += ", wears";
    // A protobuf map has no fixed order. Copied into a std::map it is sorted by part, so equal
    // looks give equal text.
    for (const auto& [part, worn] : std::map(career.avatarconfig().begin(), career.avatarconfig().end()))
        told += rt::Format(" {0}:{1}", part, worn);
    return told;
}

}   // namespace

void Player::OpenCloudWindow() {
    ReachMap();
    TapInTurn({"Settings", "Login"});
    TapIfThere("SignIn", 1.5f);   // only the first time
}

void Player::EndByRestore() {
    // Read before the tap, as the restart may already have happened when the tap returns.
    const int startsBefore = session.Starts();
    TapInTurn({"Yes"});
    Demand(session.Starts() > startsBefore, "the game must end after a restore");
    AwaitOtherCareer();
}

void Player::PlayAndRestore(int matches) {
    PlayCareer(matches);
    OpenCloudWindow();
    // Reads the save at each call; the pairs below are snapshots of it.
    const auto career = [] { return std::pair(GameProgress::RawProgress(), GameProgress::Medal()); };
    const auto copied = career();
    TapInTurn({"Upload", "Yes"});
    session.PictureOnce("copied");
    TapInTurn({"Yes", "Close"});
    hand.PressBack();

    // One more win makes the played career differ from the copy. Otherwise the checks below could
    // not tell which of the two came back.
    ActUntil([&] { return GameProgress::RawProgress() > copied.first; });
    // Both turns restore the copy and are offered the way back. The first accepts it and must find
    // the played career; the second stops with the offer still open, to be declined after the
    // loop.
    for (const bool thinksBetter : {true, false}) {
        OpenCloudWindow();
        const auto played = career();
        TapInTurn({"Restore"});
        session.PictureOnce("restore");
        TapInTurn({"Yes"});
        session.PictureOnce("close_game");
        EndByRestore();
        Demand(career() == copied, "the next start must have the copy's career");
        ActUntil([] { return WindowName() == "AutoSaveFile"; });
        session.PictureOnce("way_back");
        if (!thinksBetter) break;
        TapInTurn({"Yes", "Yes"});
        EndByRestore();
        Demand(career() == played, "the career that the copy has replaced must be back");
    }
    // Declines the way back and confirms it; from here the copy is the career.
    TapInTurn({"No", "Yes"});
    ReachPoster();
    Demand(career() == copied, "the copy's career must go on");
}

void Player::LoseAndRegain(int matches) {
    PlayCareer(matches);
    const int reached = GameProgress::RawProgress();
    // Progress is one more than the wins: if copies begin at progress 11, he needs 10 wins.
    if (const int first = PZ::ABTest::SaveUploadLevel(); reached < first)
        throw rt::Error(rt::Format("a career has its first copy after {0} wins", first - 1));
    session.SpoilSave();
    AwaitOtherCareer();
    // Progress 1 proves that neither save file was read, so what returns later comes from the
    // offered copy.
    if (GameProgress::RawProgress() != 1) throw rt::Error("without a save a new career must begin");
    ActUntil([] { return WindowName() == "AutoSaveFile"; });
    session.PictureOnce("welcome_back");
    // EndByRestore taps the third "Yes", the one that ends the game.
    TapInTurn({"Yes", "Yes"});
    EndByRestore();
    if (GameProgress::RawProgress() != reached) throw rt::Error("the lost career must be back");
    ReachPoster();
}

void Player::PlayBothStyles(int matches) {
    // Four visits with a change after each take him through both styles twice and back to the
    // first.
    for (int visit = 0; visit < 4; ++visit) {
        firstScene = GameProgress::RawProgress();
        PlayCareer(matches);
        Balance before = Balance::Of(PlayerSetting::setting());
        // Taken before the change, like the balance, because afterwards the save belongs to the
        // other style's run.
        const std::string others = BoostsAndLooks();
        session.ChangeStyle();
        AwaitOtherCareer();
        const Balance now = Balance::Of(PlayerSetting::setting());
        before.bagMark = now.bagMark;   // it also passes matches without a bag
        // Must come before ReachNextMatch, where the new style pays what it owes and so changes
        // the balance rightly.
        if (now != before || BoostsAndLooks() != others)
            throw rt::Error(rt::Format("the way to the other style changes {0}; {1} becomes {2}",
                                       before.ChangesTo(now), others, BoostsAndLooks()));

        ReachNextMatch();   // each style pays what it owes for the other's matches
        std::printf("robot: match %d: %s\n", GameProgress::RawProgress(), others.c_str());
    }
}

}   // namespace robot
