/*
 * Brings a game to the point where the card album is open and gives tests small tables to play
 * with. The constructor sets the remote values first, then walks the career forward and activates
 * the album, so a derived test starts with event 1 running. Tests may then swap tables through
 * UseTinyAlbum or Config::Load and look at the raw saved text with Stored.
 */
#pragma once

#include <gmock/gmock.h>

#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "tests/game/OpenedGame.h"

/// A player before match 30, with an empty album.
struct WithAlbum : testing::Test, OpenedGame {
    using Rules = CardCollectionManager;
    using Save = CardCollectionSave;
    using Config = CardCollectionConfig;

    WithAlbum() : OpenedGame({.width = 547, .height = 972}) {
        ReachStartPage();
        PlayerSetting::SetHeroNameInputted(true);
        for (const auto& [key, value] : {std::pair{"card_collection_event_id", "1"},
                                         {"card_collection_level", "27"},
                                         {"card_collection_pitysystem_plan", "0"},
                                         {"card_collection_calendar", "2026-1-1,2099-12-31"},
                                         {"subpackage_download_remind", "10000;0"}})
            PZ::ABTest::SetRemoteValue(key, value);
        // Progress rises one match at a time, so that an offer can be signed at every step instead
        // of jumping straight to 30.
        for (int next = 2; next <= 30; ++next) {
            GameProgress::SetProgress(next);
            SceneHelper::SignFirstOffer();
        }
        EXPECT_TRUE(PZ::GameDataEffective::SetupForSeason(30));
        Rules::Activate();
        Save::MarkSceneClaimed(29);
        LocalDataBase::SetTourChestProgress(29);   // all were opened before his eyes
        EasySave::SetInt("lost_chests_are_back", 1);
    }

    /// Nine binders of one card; a common bag holds them all.
    static void UseTinyAlbum() {
        // Each of the nine slots gives a one-star card with a chance of 100, and there are nine
        // such cards, so a single bag can fill the album. Call this after Rules::Activate, which
        // looks for the event's own tables.
        std::string binders = "binder_id,card_id,card_star,drop_pool1,drop_pool2\n", drops = dropHeader,
                    bonuses = "progress,item_id,item_count,video_bonus_num,badge\n10,2,2,0,191\n";
        for (int number = 1; number <= 9; ++number) {
            binders += rt::Format("{0},1,1,50,50\n", number);
            drops += rt::Format("{0},100,0,0\n", number);
            bonuses += rt::Format("{0},1,1,0,0\n", number);
        }
        Config::Load({{"card_collection_binder_1.csv", binders},
                      {"card_collection_bag_drop1.csv", drops},
                      {"card_collection_bonus_1.csv", bonuses}});
    }
    // Returns the saved text as it stands, so tests can check its exact form. A missing key and an
    // empty one look the same.
    static std::string Stored(const std::string& key) {
        return EasySave::GetString("card_collection_" + key, "");
    }

    // Ends with a line break so that rows can follow directly. It is a plain pointer, so one
    // operand of a + must be a std::string.
    static constexpr const char* dropHeader = "card_slot,drop_star_1,drop_star_2,drop_star_3\n";
};
