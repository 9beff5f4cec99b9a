// Items and buffs, used by touch.
#include <gtest/gtest.h>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/effects/Effects.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/Rewind.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Format.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/services/PlayScript.h"
#include "runtime/ui/Controls.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

using Item = ItemManager::ItemID;
using Kick = EngineMessages::PzInput;
constexpr int nearLevel = 11000, passLevel = 11001, penaltyLevel = 11006;
constexpr int wideLevel = 12174;   // the hero has the ball and few mates
constexpr int duelLevel = 11150;   // an opponent stands before him

// Expects exactly one kick among the messages sent so far, so a test that has kicked before must
// call ForgetSent first. With none sent it returns an empty kick, because reading the last element
// of an empty list is undefined.
Kick SwipeForKick(ControlledMatch& game) {
    game.Wait(1);   // a boost may turn the camera
    game.KickAsSuggested();
    const auto kicks = game.SentAs<Kick>(OpCode::CsPzInput);
    EXPECT_EQ(kicks.size(), 1u);
    return kicks.empty() ? Kick() : kicks.back();
}

TEST(Boosts, EachItemChangesTheKickAndIsSpentByIt) {
    for (int index = 0; index < ItemManager::Count; ++index) {
        const Item item{index};
        SCOPED_TRACE(ItemManager::NameOf(item));
        // Choosing a mate needs a level with a pass to play. The other items are tried with an
        // opponent before the hero.
        ControlledMatch game({.scene = 9, .levels = {item == Item::TargetMate ? passLevel : duelLevel}},
                             "simple_bonus_item=true\nplot_text=true");
        ASSERT_TRUE(game.ReachMatch());
        // Given between reaching the match and the decision, so that the board finds it when it is
        // filled.
        ItemManager::Instance().AddItem(item, 1);
        ASSERT_TRUE(game.ReachDecision());
        const std::string button = rt::Format("Items/Shelf/Slots/{0}/Item", ItemManager::NameOf(item));
        EXPECT_EQ(game.HudSays(button + "/Count"), "1");
        const PZ::BallDestInput& input = *game.Match().ballDestInput;
        // Read before anything is pressed, since the wide aim changes it.
        const float usualAngle = input.slideAngle;

        // Three presses leave the item on. After the second it is off, and the angle must be back
        // to the usual one.
        for (int press = 0; press < 3; ++press) {   // on, off and on again costs nothing
            game.PressHud(button);
            game.Wait(0.7);
            if (press == 1) {
                EXPECT_EQ(input.slideAngle, usualAngle);
            }
        }
        game.Picture("hud_item_" + std::string(ItemManager::NameOf(item)));
        EXPECT_EQ(ItemManager::Instance().Quantity(item), 1);
        // The feint opens the full 180 degrees and the wide aim adds 15. The other items must
        // leave the angle alone.
        EXPECT_EQ(input.slideAngle, item == Item::Feint   ? 180
                                    : item == Item::Sight ? usualAngle + 15
                                                          : usualAngle);
        // Read while the item is on and before the tap, so the kick can be compared with the mate
        // who was offered.
        const int mate = input.CurrentInput->targetid();
        if (item == Item::TargetMate) {
            const rt::Vec3 chest =
                game.Match().GetPlayerInfo(0, mate)->Place().Position() + rt::Vec3{0, 1, 0};
            // Tap takes pixels, so the point one unit above the mate's place is projected through
            // the camera of play.
            const rt::Vec3 pixel = game.Match().PlayCamera()->WorldToPixels(chest);
            game.Tap({pixel.x, pixel.y});
            game.Wait(0.5);
            game.Picture("hud_item_picked");
            EXPECT_TRUE(game.HudShows("Plot")) << "he reads that the pass is his to play";
        }

        const Kick kick = SwipeForKick(game);
        // Each flag must be set by its own item and by no other. A kick without a chosen mate
        // carries -1.
        EXPECT_EQ(kick.feint(), item == Item::Feint);
        EXPECT_EQ(kick.forceshoot(), item == Item::ForceShoot);
        EXPECT_EQ(kick.targetid(), item == Item::TargetMate ? mate : -1);
        EXPECT_EQ(ItemManager::Instance().Quantity(item), 0);
        EXPECT_FALSE(game.HudShows("Items/Shelf/Slots"));
    }
}

/// A mate's shirt, or whatever he wears of a boost.
std::vector<const rt::Material*> WornBy(const PZ::Match& match) {
    // The same material is listed once for each part that wears it, and the pointers own nothing.
    // Callers only ask whether the list is empty.
    std::vector<const rt::Material*> worn;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
        for (const auto* part : match.GetPlayer(0, slot)->Owner().AllBelow<rt::SkinnedMeshRenderer>(true))
            for (const auto& material : part->materials)
                if (material->name.find("match_skill") != std::string::npos) worn.push_back(material.get());
    return worn;
}

TEST(Boosts, WhatWasSwitchedOnIsGoneAfterARestartAndARewind) {
    for (const Item item : {Item::Feint, Item::TargetMate, Item::ForceShoot, Item::Sight}) {
        SCOPED_TRACE(ItemManager::NameOf(item));
        ControlledMatch game({.scene = 9, .levels = {item == Item::TargetMate ? nearLevel : duelLevel}},
                             "simple_bonus_item=true");
        ASSERT_TRUE(game.ReachMatch());
        // More than one, because the item is switched on twice here and spent by the kick in
        // between.
        ItemManager::Instance().AddItem(item, 5);
        ASSERT_TRUE(game.ReachDecision());
        const PZ::BallDestInput& input = *game.Match().ballDestInput;
        // The starting angle is copied when this is made, while the input is read live. Fresh
        // means the usual angle, waiting for input and nobody wearing a boost, so a leftover of
        // any of the three shows.
        const auto isFresh = [&, angle = input.slideAngle] {
            return input.slideAngle == angle &&
                   input.InputStep() == PZ::BallDestInput::INPUT_STATE::WAITING_INPUT &&
                   WornBy(game.Match()).empty();
        };
        ASSERT_TRUE(isFresh());
        const auto switchOn = [&] {
            game.PressHud(rt::Format("Items/Shelf/Slots/{0}/Item", ItemManager::NameOf(item)));
            game.Wait(0.7);
            EXPECT_FALSE(isFresh());
            // The other items act with their button. Choosing a mate takes a second tap on him,
            // after which the state must still differ from a fresh one.
            if (item != Item::TargetMate) return;
            const rt::Vec3 pixel = game.Match().PlayCamera()->WorldToPixels(
                game.Match().GetPlayerInfo(0, input.CurrentInput->targetid())->Place().Position() +
                rt::Vec3{0, 1, 0});
            game.Tap({pixel.x, pixel.y});
            game.Wait(0.5);
            EXPECT_FALSE(isFresh());
        };

        // The first time the boost is on but no kick was made, so the restart has to take it back.
        // The second time it is carried into a kick and undone by a rewind.
        switchOn();
        game.PressBack();   // as when the window loses its focus
        ASSERT_TRUE(game.ReachWindow(Common::WindowID::Win_InGameSettingSimple));
        game.Press(Common::WindowID::Win_InGameSettingSimple, "Restart");
        game.Wait(3);
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_TRUE(isFresh());
        switchOn();
        game.KickAsSuggested();
        game.Wait(0.5);
        // The effect has to end here, before the rewind, or the check after the rewind could not
        // tell which of them cleared it.
        game.Tell(OpCode::ScLastTouchPlayer);
        EXPECT_TRUE(game.WaitUntil([&] { return WornBy(game.Match()).empty(); }, 2))
            << "it ends with who touches the ball next";
        game.View().rewind->RewindGame();
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_TRUE(isFresh()) << "after a rewind";
    }
}

TEST(Boosts, NoneIsOfferedToAKeeperWhoIsToDive) {
    ControlledMatch game({.scene = 27, .levels = {31000}}, "simple_bonus_item=true");
    ASSERT_TRUE(game.ReachMatch());
    // He holds an item, so the shelf is hidden because of the kind of level and not because it is
    // empty.
    ItemManager::Instance().AddItem(Item::TargetMate, 1);
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(1);
    EXPECT_FALSE(game.HudShows("Items/Shelf/Slots"));
}

TEST(Boosts, AKeeperDivesAfterARestartWhateverWasPickedBefore) {
    ControlledMatch game({.scene = 27, .levels = {31000}}, "plot_text=true");
    ASSERT_TRUE(game.ReachMatch());
    ItemManager::Instance().AddItem(Item::TargetMate, 1);
    // Projects a place and drops the depth, since touches need only x and y.
    const auto pixel = [&](rt::Vec3 place) {
        const rt::Vec3 seen = game.Match().PlayCamera()->WorldToPixels(place);
        return rt::Vec2{seen.x, seen.y};
    };
    // The first round picks a mate and restarts. The second must begin without a trace of that and
    // accept the dive.
    for (const bool isPicking : {true, false}) {
        ASSERT_TRUE(game.ReachDecision());
        ASSERT_TRUE(game.WaitUntil([&] { return game.HudShows("Menu/SavePenaltyPrepare"); }));
        game.PressHud("Menu/SavePenaltyPrepare");
        // Searched for at each call, because the hint appears only after the button is pressed and
        // the restart does away with the first one.
        const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
        ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }, 5));
        EXPECT_TRUE(WornBy(game.Match()).empty());
        if (isPicking) {
            // Started directly, since the board offers a keeper no such button.
            game.Match().ballDestInput->TargetMate(true);
            game.Tap(pixel(game.Match().GetPlayer(0, 5)->Place().Position() + rt::Vec3{0, 1, 0}));
            EXPECT_FALSE(WornBy(game.Match()).empty());
            game.View().RestartGame(false);
            game.Wait(2);
            continue;
        }
        // The counts below start from here, so messages of the first round cannot be taken for a
        // dive.
        game.ForgetSent();
        // The hint's first two points give the start and direction of the right swipe. From (100,
        // 200) with a way of (50, 0), the wrong drag ends at (50, 200) and the right one at (150,
        // 200).
        const rt::Vec2 from = pixel(hint()->PointAt(0)), way = pixel(hint()->PointAt(1)) - from;
        game.View().words->ShowPlot(false);   // the lesson has said the same
        game.Drag(from, from - way);
        // A swipe the wrong way must send nothing, so he can try again: the next drag still has to
        // send the one dive.
        EXPECT_TRUE(game.Sent(OpCode::CsPzInput).empty());
        EXPECT_TRUE(game.HudShows("Plot"));
        EXPECT_EQ(game.HudSays("Plot"), StringLoader::Instance().GetString("Aim_Dive")) << "and he reads why";
        game.Drag(from, from + way);
        EXPECT_EQ(game.Sent(OpCode::CsPzInput).size(), 1u);
    }
}

TEST(Boosts, OnlyTheOneFromTheBoardIsTakenFromWhatHeHolds) {
    struct Case {
        const char* button;
        int held, heldAfter;
        bool isFree = true;
    };
    // The free and the video buff give a power shot without his holding any, and the count stays
    // at 0. The button on the shelf takes one of two.
    for (const auto& [button, held, heldAfter, isFree] :
         {Case{"Buffs/FreeBuff", 0, 0}, Case{"Buffs/VideoBuff", 0, 0, false},
          Case{"Items/Shelf/Slots/ForceShoot/Item", 2, 1}}) {
        SCOPED_TRACE(rt::Format("{0} with {1}", button, held));
        ControlledMatch game({.scene = 31, .levels = {penaltyLevel}},
                             "simple_bonus_item=true\nvideo_shoot_buff=30;5");
        ASSERT_TRUE(game.ReachMatch());
        PZ::ABTest::SetSimpleStyle(false);
        // Has to be set before the decision, because it settles whether the free button or the one
        // with the video is shown.
        EasySave::SetInt("free_power_up", isFree ? 200 : 0);
        ItemManager& items = ItemManager::Instance();
        items.AddItem(Item::ForceShoot, static_cast<unsigned>(held));
        items.AddItem(Item::Feint, 3);
        // Remembered so that the end can show that no boost was paid with medals.
        const int medals = ShopData::Instance().Medal;
        game.Script(rt::playSheets);
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(1);
        game.Picture("hud_held_boosts");

        game.PressHud(button);
        game.Wait(3);   // a video
        EXPECT_TRUE(SwipeForKick(game).forceshoot());

        EXPECT_EQ(items.Quantity(Item::ForceShoot), heldAfter);
        EXPECT_EQ(ShopData::Instance().Medal, medals);
        // Goes back to the levels, where the counts are taken once more: leaving the match may
        // neither return nor take anything.
        game.View().Back2Levels(true, false);
        EXPECT_EQ(items.Quantity(Item::ForceShoot), heldAfter) << "the next match has them too";
        EXPECT_EQ(items.Quantity(Item::Feint), 3);
    }
}

TEST(Boosts, TheClassicBoardSellsForMedalsLocksAndExplainsWhatIsNew) {
    ControlledMatch game({.scene = 10});   // it unlocks the wide aim
    ASSERT_TRUE(game.ReachMatch());
    PZ::ABTest::SetSimpleStyle(false);
    // With none in stock the buttons show a price instead of a count.
    ItemManager::Instance().ClearItems();
    const int medals = ShopData::Instance().Medal;
    ASSERT_TRUE(game.ReachDecision());
    const float usualAngle = game.Match().ballDestInput->slideAngle;
    game.Picture("hud_item_guide");
    EXPECT_TRUE(game.HudShows("Items/Shelf/Guide"));
    EXPECT_EQ(game.HudSays("Items/Shelf/Slots/Sight/Item/Price"), "10");

    // One press does two things: it closes the guide and switches the wide aim on.
    game.PressHud("Items/Shelf/Slots/Sight/Item");
    EXPECT_FALSE(game.HudShows("Items/Shelf/Guide"));
    EXPECT_EQ(game.Match().ballDestInput->slideAngle, usualAngle + 15);
    game.PressHud("Items/Shelf/Slots/Feint/Lock");
    game.Wait(0.2);
    game.Picture("hud_item_shelf");
    // The explanation of the lock is a window of its own, so it is read from the current window
    // and not from the hud.
    EXPECT_EQ(
        game.TextOf(Common::ViewManager::Instance().GetCurrentWindow()->Owner().Find("Plate/Text")->Path()),
        "Opens at level 12");

    SwipeForKick(game);
    // Ten medals, as the price said. The locked feint that was pressed as well must cost nothing.
    EXPECT_EQ(ShopData::Instance().Medal, medals - 10);
    EXPECT_FALSE(game.HudShows("Items/Shelf/Slots"));
    // Only the item that was explained is remembered. Pressing the lock of another does not add
    // that one.
    EXPECT_EQ(game.View().itemBoard->guidedItem, std::set{static_cast<int>(Item::Sight)});
}

TEST(Boosts, ALevelThatTeachesGivesTheNewItemOnce) {
    ControlledMatch game({.scene = 10, .levels = {nearLevel}});
    ASSERT_TRUE(game.ReachMatch());
    PZ::ABTest::SetSimpleStyle(false);
    ItemManager::Instance().ClearItems();
    ASSERT_TRUE(game.ReachDecision());
    // The stock was emptied above, so this one can only have come from the level.
    EXPECT_EQ(ItemManager::Instance().Quantity(Item::Sight), 1);
    EXPECT_EQ(ItemManager::Instance().Quantity(Item::Feint), 0);   // still locked

    ItemManager::Instance().ClearItems();
    // Shows the board a second time in the same level. The item was given already, so the stock
    // must stay empty.
    game.View().itemBoard->Show(*game.Match().ballDestInput->CurrentInput);
    EXPECT_EQ(ItemManager::Instance().Quantity(Item::Sight), 0);
}

TEST(Boosts, EachFreeBuffActsAndIsPaidFromItsCounter) {
    // A button, the flags and scene in which it is offered, the saved counter that pays for it
    // with its value afterwards, and the effect that the press must have.
    struct Case {
        const char* button;
        const char* flags;
        int scene, level;
        const char* counter;
        int counterAfter;
        std::function<void(ControlledMatch&)> check;
    };
    const auto shootsWithPower = [](ControlledMatch& game) { EXPECT_TRUE(SwipeForKick(game).forceshoot()); };
    const auto aimsWide = [](ControlledMatch& game) {
        EXPECT_GT(game.Match().ballDestInput->slideAngle, 35);
    };
    const auto weakensOpponents = [](ControlledMatch& game) {   // by a tenth more than the career does
        const auto& teams = game.Match().GetMatchConfig().team_data();
        // The last man of the second team stands for all of the opponents.
        const auto& striker = *teams[1].players().rbegin();
        // The configured value is the listed property 0 if there is one, else the base value of
        // the player.
        const auto listed = striker.properties().find(0);
        const float configured = listed != striker.properties().end() ? listed->second : striker.base_stat();
        // Ids count through both teams, first team first: with 11 men each, the last opponent has
        // id 21.
        const int id = teams[0].players_size() + teams[1].players_size() - 1;
        float balance = 0;
        // Goes through the updates in the order sent, so the last one for this man and property
        // counts. With none the balance stays 0 and the comparison fails.
        for (const auto& update : game.SentAs<EngineMessages::FloatValues>(OpCode::CsUpdatePlayerProperty))
            if (update.values(0) == static_cast<float>(id) && update.values(1) == 0)
                balance = update.values(2);
        EXPECT_FLOAT_EQ(balance, configured - 0.3f);
    };
    const Case cases[] = {
        {"FreeBuff", "video_shoot_buff=30;5", 31, penaltyLevel, "free_power_up", 105, shootsWithPower},
        {"Free2", "video_buff=2;0", 31, penaltyLevel, "powerful_shoot", 125, shootsWithPower},
        {"RowFree2", "video_buff=1;0", 43, penaltyLevel, "powerful_shoot", 125, shootsWithPower},
        {"Free0", "video_buff=2;0\nadjust_difficulty_by_fail=true", 31, 11008, "capability_up", 125,
         weakensOpponents},
        {"Free3", "video_buff=2;0", 88, wideLevel, "anlge_expansion", 125, aimsWide},
        {"RowFree3", "video_buff=1;0", 43, wideLevel, "anlge_expansion", 125, aimsWide},
        {"Free1", "video_buff=2;0\nadjust_difficulty_by_fail=true\nvideo_capability_buff=8;4;0;1.1", 128,
         11008, "capability_up_hero", 125,
         [&](ControlledMatch& game) {
             // The 8 is the first of the four numbers in video_capability_buff above, passed on to
             // the engine as text.
             EXPECT_EQ(game.SentSettings("ai_skill_followup_shoot_radius"), std::vector<std::string>{"8"});
             weakensOpponents(game);
             // Lists the men of the hero's team whose sign is playing. A sign that is there but
             // stopped does not count, which is how it ends after the goal.
             const auto wearers = [&] {
                 std::vector<const rt::Object*> men;
                 for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
                     const rt::Object& man = game.Match().GetPlayer(0, slot)->Owner();
                     const rt::Object* sign = man.Find("fx_buff_capability_state");
                     if (sign && sign->GetBelow<rt::ParticleSystem>()->IsPlaying()) men.push_back(&man);
                 }
                 return men;
             };
             // After this wait the hero alone may wear the sign, though the buff was taken for the
             // team's sake as well as his.
             game.Wait(5);
             EXPECT_EQ(wearers(), std::vector<const rt::Object*>{&game.Match().heroBoneHolder->Owner()});
             game.TellGoal();
             game.Step();
             EXPECT_TRUE(wearers().empty()) << "nobody celebrates with it";
         }},
    };
    for (const auto& [button, flags, scene, level, counter, counterAfter, check] : cases) {
        SCOPED_TRACE(button);
        ControlledMatch game({.scene = scene, .levels = {level}}, flags);
        ASSERT_TRUE(game.ReachMatch());
        // Saved before the decision is reached, as are the counter and the plan below, because the
        // offer is chosen on the way there.
        EasySave::SetInt("difficulty_level", -2);
        if (scene == 43)
            EasySave::SetInt(counter, 200);   // who has had a boost keeps it, however late it opens
        // Only one is free at a time, and the shipped plan never offers the stronger team.
        using Buff = PZ::GameData::VideoBuff;
        // The plan is edited in place through the reference it is returned by, so the board
        // chooses from the changed one. Removing the power shot frees the one place for the wide
        // aim.
        auto& plan = const_cast<std::map<Buff, std::vector<int>>&>(PZ::GameData::VideoBuffPlan());
        if (level == wideLevel) plan.erase(Buff::powerful_shoot);
        if (std::string_view(counter) == "capability_up") plan[Buff::capability_up] = {30, 200, 25};
        ASSERT_TRUE(game.ReachDecision());
        const std::string path = std::string("Buffs/") + button;
        ASSERT_TRUE(game.HudShows(path));
        game.Wait(1.6);
        game.Picture(std::string("hud_") + button);
        // Cleared just before the press, so the checks see only what the press itself sends to the
        // engine.
        game.ForgetSent();

        game.PressHud(path);

        // These three act on the next kick, so their buttons stay visible after the press. The
        // others act at once and disappear.
        const bool isForKick = path == "Buffs/FreeBuff" || path == "Buffs/Free2" || path == "Buffs/Free3";
        EXPECT_EQ(game.HudShows(path), isForKick) << "what waits for the kick shows it";
        // Drops the first six characters, so Buffs/Free2 gives hud_armed_Free2.
        if (isForKick) game.Picture("hud_armed_" + path.substr(6));
        EXPECT_EQ(EasySave::GetInt(counter, 0), counterAfter);
        check(game);
    }
}

TEST(Boosts, VideosOfferNothingThatHelpsNobody) {
    constexpr int aloneBeforeGoal = 11153;
    for (const auto& [what, scene, level, buff] :
         {std::tuple("a faster hero among mannequins", 145, 0, "1"),
          {"a wide aim at a goal that is in it", 88, aloneBeforeGoal, "3"}}) {
        SCOPED_TRACE(what);
        // A level of 0 stands for none given, which leaves the list empty and the scene with its
        // own levels.
        ControlledMatch game({.scene = scene, .levels = level ? std::vector{level} : std::vector<int>()},
                             "video_buff=2;0");
        ASSERT_TRUE(game.ReachMatch());
        auto& plan =
            const_cast<std::map<PZ::GameData::VideoBuff, std::vector<int>>&>(PZ::GameData::VideoBuffPlan());
        // Otherwise the power shot could take the one offer, and the buttons below would be
        // missing for the wrong reason.
        plan.erase(PZ::GameData::VideoBuff::powerful_shoot);
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(1);
        // Each buff has a free button and one with a video, told apart by the prefix. Neither may
        // appear.
        for (const std::string button : {"Buffs/Free", "Buffs/Video"})
            EXPECT_FALSE(game.HudShows(button + buff)) << button;
    }
}

TEST(Boosts, AKickIsNeverAFeintAndAPowerShot) {
    ControlledMatch game({.scene = 31, .levels = {duelLevel}}, "simple_bonus_item=true\nvideo_buff=2;0");
    ASSERT_TRUE(game.ReachMatch());
    ItemManager::Instance().AddItem(Item::Feint, 1);
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(1.6);
    const std::string feint = "Items/Shelf/Slots/Feint/Item", power = "Buffs/Free2";
    ASSERT_TRUE(game.HudShows(feint) && game.HudShows(power));
    const PZ::BallDestInput& input = *game.Match().ballDestInput;

    const auto press = [&](const std::string& button) {
        game.PressHud(button);
        game.Wait(0.7);
    };
    // With the feint on, the power shot is refused. The second press switches the feint off, and
    // only then is the power shot accepted, which in turn locks the feint.
    press(feint);
    press(power);
    EXPECT_EQ(input.BuffType, PZ::BallCharge::NoCharge);
    press(feint);
    press(power);
    EXPECT_EQ(input.BuffType, PZ::BallCharge::PowerByVideo);
    EXPECT_FALSE(game.View().Owner().Find(feint)->Get<rt::Toggle>()->IsInteractable());
    // A copy of the current input with the next sequence id stands for the following kick. The
    // charge belongs to the kick it was bought for and must not carry over.
    Kick next = *input.CurrentInput;
    next.set_sequenceid(next.sequenceid() + 1);
    EXPECT_FALSE(input.KickAfter(next).isPowerShot) << "the next kick is free again";
}

TEST(Boosts, TheGiftFliesToItsButton) {
    for (const Item held : {Item::Feint, Item::ForceShoot}) {   // a gift of the other kind moves the row
        ControlledMatch game({.scene = 31, .levels = {duelLevel}}, "simple_bonus_item=true");
        ASSERT_TRUE(game.ReachMatch());
        ItemManager::Instance().AddItem(held, 1);
        ASSERT_TRUE(game.ReachDecision());
        game.PressHud("Items/Shelf/Slots/Chest");
        // Read at once after the press: the gift is booked before its picture has landed.
        const int feints = ItemManager::Instance().Quantity(Item::Feint);
        // The comparison gives the stock before the chest, 1 if he held a feint and else 0. Any
        // more than that means the chest gave a feint.
        const Item won = feints > (held == Item::Feint) ? Item::Feint : Item::ForceShoot;
        // Long enough for the gift to come near its button while the flying picture is still
        // shown.
        game.Wait(0.9);
        const rt::Object& hud = game.View().Owner();
        const std::string button = rt::Format("Items/Shelf/Slots/{0}/Item", ItemManager::NameOf(won));
        EXPECT_TRUE(game.HudShows("Items/FlyItem") && game.HudShows(button));
        EXPECT_LT(
            Length(hud.Find("Items/FlyItem")->Place().Position() - hud.Find(button)->Place().Position()), 1);
        game.Picture("hud_gift");
    }
}

TEST(Boosts, NoOtherPowerShotIsOfferedBesideHisOwn) {
    // The first round has no power shot of his own and must show the free one. It proves that the
    // other two rounds hide something that would be there.
    for (const char* own : {"", "Items/Shelf/Slots/ForceShoot/Item", "Pickups/Power"}) {
        SCOPED_TRACE(own);
        const bool isItem = std::string_view(own).starts_with("Items");
        const bool isPickup = std::string_view(own).starts_with("Pickups");
        ControlledMatch game({.scene = 31, .levels = {duelLevel}}, "simple_bonus_item=true\nvideo_buff=2;0");
        ASSERT_TRUE(game.ReachMatch());
        // The flag is the amount: 1 in the round with the item, else 0.
        ItemManager::Instance().AddItem(Item::ForceShoot, isItem);
        if (isPickup) game.Match().tools->OnPickUp.Invoke(PZLevel::BuffType::Power, {600, 1000});
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(1.6);
        EXPECT_EQ(game.HudShows("Items/Shelf/Slots/ForceShoot/Item"), isItem);
        EXPECT_EQ(game.HudShows("Pickups/Power"), isPickup);
        // Shown only when he has neither an item nor a pick-up for the same shot.
        EXPECT_EQ(game.HudShows("Buffs/Free2"), !isItem && !isPickup);
    }
}

TEST(Boosts, APickUpWaitsOnItsButtonUntilItIsUsed) {
    for (const auto& [type, button] : {std::pair{PZLevel::BuffType::Power, "Pickups/Power"},
                                       {PZLevel::BuffType::Curve, "Pickups/Curve"}}) {
        SCOPED_TRACE(button);
        const bool isPower = type == PZLevel::BuffType::Power;
        ControlledMatch game({.scene = 9, .levels = {nearLevel}});
        ASSERT_TRUE(game.ReachMatch());
        // Reported as picked up before the decision, so the hud must keep them until it can show
        // the button.
        for (int taken = 0; taken < 3; ++taken) game.Match().tools->OnPickUp.Invoke(type, {600, 1000});
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_EQ(game.HudSays(std::string(button) + "/Count"), "3");
        game.Picture("hud_pickup");

        // The second tap comes while the first is still waiting for its kick and must not take
        // another: three become two, not one.
        for (int tap = 0; tap < 2; ++tap) game.PressHud(button);

        EXPECT_EQ(game.HudSays(std::string(button) + "/Count"), "2") << "one kick takes one";
        game.Wait(3);                              // it lasts as long as he aims
        // Another boost changes the aim, and the effect of the pick-up has to survive that.
        game.Match().ballDestInput->Sight(true);   // also when he takes another boost
        game.Wait(0.5);
        game.Picture(isPower ? "hud_armed_power" : "hud_armed_curve");
        EXPECT_TRUE(
            Effects::Instance().IsPlaying(isPower ? EffectID::fx_power_buff : EffectID::fx_curve_buff2));
        // Only the power pick-up forces the shot. The curve must leave that flag unset.
        EXPECT_EQ(SwipeForKick(game).forceshoot(), isPower);
        EXPECT_FALSE(game.HudShows(button)) << "the others lie over nobody while play runs";
        game.Tell(OpCode::ScLastTouchPlayer);
        EXPECT_TRUE(game.WaitUntil(
            [&] {
                return !Effects::Instance().IsPlaying(isPower ? EffectID::fx_power_buff
                                                              : EffectID::fx_curve_buff2);
            },
            2))
            << "it ends with who touches the ball next";
    }
}

TEST(Boosts, APowerShotIsThereAgainAfterARewind) {
    for (const auto charge : {PZ::BallCharge::PowerByVideo, PZ::BallCharge::PowerByRewind}) {
        const bool isBought = charge == PZ::BallCharge::PowerByVideo;   // else it comes with the rewind
        SCOPED_TRACE(isBought);
        ControlledMatch game({.scene = 9, .levels = {nearLevel}});
        ASSERT_TRUE(game.ReachDecision());
        PZ::BallDestInput& input = *game.Match().ballDestInput;
        // A bought charge is set before the first kick and must return by itself. The other kind
        // is set after the rewind, though still before the decision is reached.
        if (isBought) input.ChargeBall(charge);
        SwipeForKick(game);
        game.Wait(0.5);
        // Stops the visible effect only, so that the rewind has to bring the charge back and not
        // merely leave it running.
        PZ::KickEffects::StopCharges();   // as at each miss
        game.View().rewind->RewindGame();
        if (!isBought) input.ChargeBall(charge);
        ASSERT_TRUE(game.ReachDecision());
        input.Sight(true);   // with another boost
        // SwipeForKick accepts a single kick, and the one before the rewind was recorded too.
        game.ForgetSent();
        EXPECT_TRUE(SwipeForKick(game).forceshoot());
    }
}

TEST(Boosts, AQuestionThatIsAskedAgainOffersTheSameForNothing) {
    for (const auto& [flags, free, counter] :
         {std::tuple("video_shoot_buff=30;5", "FreeBuff", "free_power_up"),
          {"video_buff=2;0", "Free2", "powerful_shoot"}}) {
        SCOPED_TRACE(counter);
        ControlledMatch game({.scene = 31, .levels = {penaltyLevel}}, flags);
        ASSERT_TRUE(game.ReachMatch());
        EasySave::SetInt(counter, 100);
        const std::string button = std::string("Buffs/") + free;
        ASSERT_TRUE(game.ReachDecision());
        // Read once the question has been asked, so it includes what asking may have cost. From
        // here neither taking the boost nor rewinding may change it.
        const int booked = EasySave::GetInt(counter, 0);
        // The first round leaves the offer and finds it again after the rewind. The second takes
        // it and must find it already taken.
        for (const bool takesIt : {false, true}) {
            EXPECT_TRUE(game.HudShows(button));
            if (takesIt) game.PressHud(button);
            game.ForgetSent();
            SwipeForKick(game);
            game.Wait(0.5);
            game.View().rewind->RewindGame();
            ASSERT_TRUE(game.ReachDecision());
            EXPECT_EQ(EasySave::GetInt(counter, 0), booked);
        }
        EXPECT_TRUE(game.HudShows(button));
        // The button is shown but cannot be pressed, so the boost that he took is kept and cannot
        // be booked a second time.
        EXPECT_FALSE(game.View().Owner().Find(button)->Get<rt::Button>()->IsInteractable())
            << "still pressed";
    }
}

TEST(Boosts, TheRewindBuffActsOnceWithoutAWindow) {
    ControlledMatch game({.scene = 9}, "simple_bonus_item=true");
    ASSERT_TRUE(game.ReachDecision());
    // Moves on to the second level, where a rewind, which stays at index 1, can be told from a
    // restart at index 0.
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([] { return PZ::MatchLevels::LevelIndex() == 1; }));
    ASSERT_TRUE(game.ReachDecision());
    // Set by hand at the decision, in place of whatever would have given him the buff.
    BuffManager::Instance().BonusItemBuff = BuffID::AutoRewind;

    game.KickAsSuggested();
    game.Wait(0.5);
    game.TellLoss();

    // The phase must turn to Retry with no button pressed, as the buff takes the place of the
    // answer to an offer.
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().GamePhase == PZ::GamePhase::Retry; }, 15));
    // Used up by this one loss, so a second one would not be rewound by it.
    EXPECT_EQ(BuffManager::Instance().BonusItemBuff, BuffID::None);
    ASSERT_TRUE(game.ReachDecision());
    EXPECT_EQ(PZ::MatchLevels::LevelIndex(), 1);
}

}   // namespace
