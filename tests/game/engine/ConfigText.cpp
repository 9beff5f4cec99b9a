/*
 * Pins the configuration text handed to the engine: once as a whole by size and digest, once by
 * the lines that follow from a level and the match settings, and once by the bound on a setting
 * read from the saved test values. The levels are built in memory through a small holder of a
 * flatbuffer, so the first two tests need no assets. The last one needs a career game and a season
 * set up before the setting is read.
 */
#include "game/engine/ConfigText.h"

#include <gmock/gmock.h>

#include "game/engine/MatchSettings.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/ABTestSave.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Digest.h"
#include "tests/game/gamedata/CareerGame.h"

namespace {

struct Level {
    // The fill runs while the table is open, so it may add plain fields only: flatbuffers forbids
    // creating a string, vector or second table before Finish.
    explicit Level(const std::function<void(PZLevel::LevelDataBuilder&)>& fill = {}) {
        PZLevel::LevelDataBuilder level(builder);
        if (fill) fill(level);
        builder.Finish(level.Finish());
    }
    const PZLevel::LevelData& operator*() const {
        // Points into the builder's memory, so the result must not outlive this Level. A
        // temporary, as in *Level(), lasts just to the end of the full expression.
        return *flatbuffers::GetRoot<PZLevel::LevelData>(builder.GetBufferPointer());
    }

    flatbuffers::FlatBufferBuilder builder;
};

}   // namespace

/// The engine's tuning depends on this text to the letter.
TEST(ConfigText, OfAnOrdinaryLevelIsFixed) {
    const ConfigText config = WriteConfigText(*Level(), {105, 0}, true, {});
    const std::string text = WriteConfigPrefix(false, false) + "\n" + config.lines;
    // A wrong size shows at once that characters were added or lost; the digest also catches
    // changes that keep the length.
    EXPECT_EQ(text.size(), 1601u);
    EXPECT_EQ(rt::Md5Hex(text), "2b5e44ae1eb1bcb81f066e0b213238e0");
}

TEST(ConfigText, FollowsLevelAndSettings) {
    using testing::HasSubstr;
    using testing::Not;
    const Level score([](auto& level) {
        level.add_TarScore(2);
        // The level's own version wins over the {105, 7} passed below: the text shows 110, and the
        // sub version becomes 0 instead of 7.
        level.add_AiVersion(110);
    });
    MatchSettings settings;
    // Version 3 is spelled out as the list of all versions up to it, v1,v2,v3, which is why the
    // number needs a limit.
    settings.animationVersion = 3;
    settings.aiLessTackle = true;
    const ConfigText config = WriteConfigText(*score, {105, 7}, true, settings);
    EXPECT_TRUE(config.scoreMode);
    EXPECT_THAT(config.lines,
                HasSubstr("\"ai_offside\" \"false\"\n\"ai_version\" \"110\"\n\"ai_sub_version\" \"0\"\n"));
    EXPECT_THAT(config.lines, HasSubstr("\"goal_shootable\" \"false\""));
    EXPECT_THAT(config.lines, Not(HasSubstr("groundFriction")));
    EXPECT_THAT(config.delayed, testing::Contains(std::pair<std::string, std::string>(
                                    "animation_testing_versions", "v1,v2,v3")));
    // Checked by index, so the order of the delayed pairs is fixed too.
    EXPECT_EQ(config.delayed[2], (std::pair<std::string, std::string>("max_defend_distance", "3.0f")));
    EXPECT_EQ(WriteConfigPrefix(true, true), "\n\"referee_no_foul\" \"false\"");
}

/// Each version becomes a word of the text: a huge one would never end.
TEST(ConfigText, ServedAnimationVersionsHaveALimit) {
    CareerGame game;
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(1));
    ABTestSave::SetString("animation_version", "2147483647");
    EXPECT_LT(CurrentMatchSettings().animationVersion, 1000);
}
