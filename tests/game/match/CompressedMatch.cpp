/*
 * Plays up to a decision with compressed jerseys and reads the debug overlay, which names the
 * textures in use. It needs a driver that reads ASTC and can copy textures, and is skipped
 * otherwise.
 */
#include <gmock/gmock.h>

#include <cstdlib>

#include "game/foundation/AppState.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/UiText.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

using testing::HasSubstr;

TEST(CompressionOverlay, NamesWhatARealMatchWears) {
    // Makes a small offscreen target of its own unless the environment asks for pictures.
    const auto gpu = std::getenv("GOALRUSH_PICTURES") ? nullptr : rt::Gpu::Offscreen(54, 96);
    if (gpu) gpu->isWatched = false;
    ControlledMatch game({.scene = 12, .levels = {11000}}, "jersey_texture_limit=1");
    if (const auto driver = rt::GpuAbilities::Current(); !driver.readsAstc || !driver.copies)
        GTEST_SKIP() << "no ASTC";
    ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
    ABTestSave::SetString("jersey_texture_limit", "1");   // a served value counts from the next start
    LocalDataBase::Data().set_cheated(true);
    // Switched on before the decision is reached, as the text is read from the overlay in that
    // view.
    PZ::AppState::Instance().ShowDebugInfo = true;
    ASSERT_TRUE(game.ReachDecision());
    game.View().ShowButtons(false);
    game.Wait(0.6);
    game.Picture("compression_overlay");

    // The overlay must name the compressed kit and report no failures, so a silent fall back to
    // plain textures would be noticed.
    const std::string told = game.View().Owner().FindBelow("Texture Info")->Get<rt::UiText>()->Text();
    EXPECT_THAT(told, HasSubstr("Uniform home 1: MatchAvatar_ASTC6x6_1152x768"));
    EXPECT_THAT(told, HasSubstr("Compression failures: 0"));
    EXPECT_THAT(told, HasSubstr("MatchHair_Astc_Atlas"));
    EXPECT_THAT(told, HasSubstr("2 atlas pages, 0 loose"));
}

}   // namespace
