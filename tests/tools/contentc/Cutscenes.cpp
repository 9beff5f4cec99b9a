/*
 * Reads short scene scripts, plays them and checks both the errors for unknown words and the flaws
 * found in the picture. ScriptsOf() supplies the head of the script; a test takes its first scene
 * and hands it to Bake(), or plays its first take and films it at a chosen moment.
 */
#include "tools/contentc/cutscenes/Cutscenes.h"

#include <gmock/gmock.h>

#include "runtime/core/Error.h"

namespace {

std::vector<content::cutscene::Script> ScriptsOf(const std::string& lines) {
    static const football::Motions gestures =
        football::CompileMotions("clip shake upper\n0 rarm 30 0 30 50\n");
    return content::cutscene::ReadScripts("folder test\nscene one 2 at 10 -20 view 30\n" + lines, "test.txt",
                                          gestures);
}

}   // namespace

TEST(CutsceneScripts, AMistakeIsToldWithFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"hero 0 0: moonwalk", "unknown gesture \"moonwalk\""},
        {"3-4 0 0: glad", "unknown man \"3-4\""},
        {"hero 0 0: look 2-5", "unknown man \"2-5\""},
        {"hero behind 2-5: glad", "unknown man \"2-5\""},
        {"hero 0 0: walk yonder", "unknown mark \"yonder\""},
        {"hero 0 0: hold cup", "unknown prop \"cup\""},
        {"shot 1 whole hero 0", "unknown man \"hero\""},
        {"prop cup vase 1 0 0", "unknown form \"vase\""},
        {"effect 1 fx_none 0 0", "unknown effect \"fx_none\""},
        {"sound 1 Play_02_gaol", "unknown sound \"Play_02_gaol\""},
    };
    for (const auto& [line, why] : cases) {
        // Stays empty if nothing is thrown, which fails the check below.
        std::string told;
        try {
            // The tested line comes after two head lines and two good ones, hence the 5 in the
            // message. Reading, baking and SceneOf() share the try, so it does not matter which of
            // them finds the mistake.
            const auto script = ScriptsOf(std::string("1-2 3 3: glad\nshot 0 whole 1-2 0\n") + line).at(0);
            SceneOf(script, Bake(script), {});
        } catch (const rt::DataError& error) {
            told = error.what();
        }
        EXPECT_THAT(told, testing::AllOf(testing::StartsWith("test.txt"), testing::HasSubstr("5"),
                                         testing::EndsWith(why)));
    }
}

TEST(CutsceneScripts, MenPassTheirMarksAndHandsMeetInTheMiddleOfThePicture) {
    const auto script = ScriptsOf(
                            "hero -2 0: walk -.4 0, 1.4 shake 2-5\n2-5 .4 .1: turn hero, 1.4 shake "
                            "hero\nshot 0 knees hero+2-5 20")
                            .at(0);
    const content::cutscene::Performance played(script.takes[0]);
    EXPECT_NEAR(played.ManAt(0, 0).pose.place.x, -2, 0.04);
    const auto hand = [&](int man) {
        return football::Joints(played.ManAt(man, 2).pose, 1.8f).at[football::RightHand];
    };
    // The men end 0.8 apart, at -0.4 and 0.4, and the shake set for 1.4 has begun by 2.
    EXPECT_LT(Distance(hand(0), hand(1)), 0.17f);
    // The film takes the last two coordinates of a joint the other way round.
    const rt::Vec3 seen = Film(script, played, 2).ToViewport({hand(0).x, hand(0).z, hand(0).y});
    EXPECT_NEAR(seen.x, 0.5, 0.12);
    EXPECT_TRUE(FindFlaws(script, played).empty());

    // 2-5 walks from z -2 to 3, straight through the hero at 0.
    const auto blind =
        ScriptsOf("hero 0 0: glad\n2-5 0 -2: walk 0 3\n2-6 1.1 -1.3: glad\nshot 0 chest hero 0").at(0);
    const auto fromAbove = ScriptsOf("hero 0 0: glad\nshot 0 whole hero 0 high").at(0);
    std::string flaws;
    // The texts from both scripts are joined, so the check does not ask which one a flaw came
    // from.
    for (const auto& filmed : {blind, fromAbove})
        for (const auto& flaw : Bake(filmed).flaws) flaws += flaw.text + ";";
    EXPECT_THAT(flaws,
                testing::AllOf(testing::HasSubstr("2-5 hides hero"), testing::HasSubstr("2-5 runs into hero"),
                               testing::HasSubstr("wide window shows 2-6 without his head"),
                               testing::HasSubstr("wide window shows little but lawn")));
}
