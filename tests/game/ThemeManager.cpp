/*
 * Checks which colours and picture names the manager gives while the theme in effect is changed,
 * and how a saved event id picks the challenge collection.
 */
#include "game/ui/ThemeManager.h"

#include <gtest/gtest.h>

#include "game/foundation/Colors.h"
#include "game/net/save/ABTestSave.h"
#include "tests/game/gamedata/CareerGame.h"

TEST(ThemeManager, AnswersForTheThemeInEffect) {
    CareerGame game;
    using enum ThemeManager::Theme;
    ThemeManager& themes = ThemeManager::Instance();
    EXPECT_EQ(themes.MainColor(), Common::Util::HexToColor(0xE7EEFEFF));
    EXPECT_EQ(themes.PopupBlockImage(), "");

    themes.SetEffectiveTheme(DailyChallenge);
    EXPECT_EQ(themes.PopupBGImage(), "popup_block_challenge");
    themes.SetEffectiveTheme(PlaceHolde);
    EXPECT_EQ(themes.MaskImage(), "null");   // a sprite of that name
    themes.SetEffectiveTheme(ThemeManager::Theme(9));
    // Setting 9 reads back as DailyChallenge, although PlaceHolde was in effect just before.
    EXPECT_EQ(themes.EffectiveTheme(), DailyChallenge);

    ABTestSave::SetString("daily_challenge_event_id", "71");
    // The id "71" selects collection 5 and not 3.
    EXPECT_TRUE(themes.ChallengeCollection5());
    EXPECT_FALSE(themes.ChallengeCollection3());
}
