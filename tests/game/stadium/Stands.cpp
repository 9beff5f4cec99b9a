/*
 * Builds stadium scenes for single matches and checks how the crowd, flags, banners, smoke and
 * tifo dress and behave in them. A test makes a GroundGame, opens a Stage on it, changes
 * something, steps time by hand and then looks up scene objects by path. Fans are judged by the
 * clip numbers in their meshes and by their materials, cloth by active objects, enabled renderers
 * and the textures it carries; two tests also count pixels, and skip where nothing can be drawn.
 * Settings such as an A/B value, the progress or Crowd::AllMine are read when a part is enabled,
 * so they are set before the Stage is built or before the part is shown again.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneSetting.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/Banner.h"
#include "game/stadium/stands/Crowd.h"
#include "game/stadium/stands/MatchDay.h"
#include "game/stadium/stands/Tifo.h"
#include "game/ui/Inks.h"
#include "runtime/assets/Files.h"
#include "runtime/effects/ParticleSystem.h"
#include "tests/game/stadium/GroundGame.h"
#include "tools/look/scenes/Grounds.h"

namespace {

/// Delay, first frame and frames of a seat's clip.
std::array<int, 3> ClipOf(const rt::MeshData& cards, size_t seat) {
    // Six vertices make a seat and the last of them is read, so seat 3 is found at vertex 3 * 6 +
    // 5 = 23. The delay lies in uv2.x and is cut to a whole number; green holds the first frame
    // and blue the number of frames.
    const size_t corner = seat * 6 + 5;
    return {static_cast<int>(cards.uv2[corner].x), cards.colors[corner].g, cards.colors[corner].b};
}

// Runs the part's enabling code once more, which is how the tests let new stadium data or a
// changed static flag take effect on a stage that is already open.
void ShowAgain(rt::Object& part) {
    part.SetActive(false);
    part.SetActive(true);
}

// Looks for a triangle whose plane is nearer to the point than reach and whose bounding box, grown
// by reach, holds it. The box stands in for the triangle's outline, so a point just beside a
// slanted edge counts too. No transform is applied, so the point must be given in the space of the
// mesh's positions.
bool LiesOn(const rt::MeshData& mesh, rt::Vec3 seat, float reach) {
    for (size_t i = 0; i < mesh.indexes.size(); i += 3) {
        const rt::Vec3 a = mesh.positions[mesh.indexes[i]], b = mesh.positions[mesh.indexes[i + 1]],
                       c = mesh.positions[mesh.indexes[i + 2]];
        rt::Bounds box{a, a};
        box.Add(b), box.Add(c);
        const rt::Vec3 above = seat - box.least, below = box.most - seat;
        // The smallest of the six distances is negative by as much as the point lies outside the
        // box. A level triangle has a box without height: at y = 2 with a reach of 0.4, a seat at
        // 2.3 gives -0.3 and passes, one at 2.5 gives -0.5 and fails. The plane's distance is
        // taken without its sign, so it does not matter which way the triangle is wound.
        if (std::min({above.x, above.y, above.z, below.x, below.y, below.z}) > -reach &&
            std::abs(Dot(seat - a, Normalized(Cross(b - a, c - a)))) < reach)
            return true;
    }
    return false;
}

}   // namespace

// Reads the clips at two moments of one celebration: right after its first step, when a few seats
// have begun to rise, and 40 steps later, when all of the player's fans cheer alike and all others
// still sit.
TEST(Crowd, ThePlayersFansRiseInAWave) {
    for (const bool isHome : {true, false}) {
        GroundGame game;
        Stage stage({.isHome = isHome});
        stage.Wait(1);
        const rt::MeshRenderer& first = RendererOf(stage, "crowd/crowd_north_1");
        constexpr std::array sitting{0, 10};

        Crowd::Instance()->ActiveCelebration(true, false);
        game.Step(1, 0.02);
        // This section sits with the hosts, so its first risers are looked at in the home match
        // alone. Seats 7, 15 and 23 begin with frames 6 to 39 and a delay of 1, while the seats
        // between them keep the sitting clip.
        for (size_t seat = 0; isHome && seat < 24; ++seat) {
            const auto [delay, start, frames] = ClipOf(first.mesh->Data(), seat);
            EXPECT_EQ((std::array{start, frames}), seat % 8 == 7 ? (std::array{6, 34}) : sitting) << seat;
            EXPECT_TRUE(seat % 8 != 7 || delay == 1);
        }

        game.Step(40, 0.02);
        EXPECT_EQ(first.materials.front()->values.Number("_UpdateTick"), 124);
        for (const rt::Object* section : PartOf(stage, "crowd").Children()) {
            // The player's fans are side 1 at home and side -1 away, so the same sections that
            // cheer in the first round have to stay seated in the second.
            const bool cheers = section->Get<Crowd::CrowdInfo>()->Side == (isHome ? 1 : -1);
            const rt::MeshData& cards = section->Get<rt::MeshRenderer>()->mesh->Data();
            for (size_t seat = 0; seat < cards.positions.size() / 6; ++seat) {
                const auto [delay, start, frames] = ClipOf(cards, seat);
                // An assertion rather than an expectation, so that a wrong clip ends the test at
                // its first seat instead of printing a line for thousands. The delay is compared
                // for cheering seats alone, since a seated one may hold another.
                ASSERT_EQ((std::array{start, frames}), cheers ? (std::array{22, 10}) : sitting)
                    << section->Name();
                ASSERT_TRUE(!cheers || delay == 8);
            }
        }
    }
}

// Photographs the home end and the away corner after two waves that differ in the standup argument
// alone. The home end has to look different the second time, while the away corner has to match to
// the pixel, which works only if both pictures are taken at the same point of the fans' swaying.
TEST(Crowd, TheAwayCornerWearsItsInkAndStaysSeatedAtAHomeGoal) {
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    Stage stage({});   // Flare against Sky
    // These have colours and movement of their own and would disturb pictures that are meant to
    // show nothing but fans.
    for (const char* other : {"flags", "smokes", "banners", "tifo_halloween"})
        PartOf(stage, other).SetActive(false);
    // The camera looks along x, and z chooses whom it sees: 0 is the home end, -26 the away
    // corner.
    const auto picture = [&](float z) {
        return *stage.Take(Towards({40, 3, z}, {63, 3, z}, 10, {96, 96}))->Read();
    };
    const auto blueShare = [](const rt::Image& image) {
        // A pixel counts as blue when its blue exceeds its red. Of the 9216 pixels at most 184 may
        // do so at the home end, and more than 4608 have to in the away corner.
        int blue = 0;
        for (int pixel = 0; pixel < 96 * 96; ++pixel)
            blue += image.Pixel(pixel % 96, pixel / 96).b > image.Pixel(pixel % 96, pixel / 96).r;
        return blue / (96. * 96);
    };
    const auto afterWave = [&](bool standup) {
        Crowd::Instance()->ActiveCelebration(standup, false);
        // Most of the wave passes in coarse steps, 0.95 s in all, and fine ones then lead up to
        // the tick. It is compared for equality, so the loop ends only when a step lands on
        // exactly 140.
        game.Step(19, 0.05);
        const rt::Material& fans = *RendererOf(stage, "crowd/crowd_north_6").materials.front();
        while (fans.values.Number("_UpdateTick") != 140) game.Step(1, 0.02);   // all sway alike again
        return std::pair{picture(0), picture(-26)};
    };
    const auto [home, away] = afterWave(false);
    const auto [homeAtGoal, awayAtGoal] = afterWave(true);

    EXPECT_LT(blueShare(home), 0.02);
    EXPECT_GT(blueShare(away), 0.5);
    EXPECT_GT(DifferentPixels(home, homeAtGoal), 2000);
    EXPECT_EQ(DifferentPixels(away, awayAtGoal), 0);
}

// Takes one corner of each fan's card, its foot, from the section's space to the world and looks
// for a chair triangle within 0.4 of it, on several grounds.
TEST(Crowd, EverySeatLiesOnAStand) {
    GroundGame game;
    for (const char* ground : {"city_training", "s2", "s3", "s1_new", "beach"}) {
        const Stage stage({.ground = ground});
        const rt::MeshData& chairs = RendererOf(stage, "chairs").mesh->Data();
        size_t seats = 0;
        for (const rt::Object* section : PartOf(stage, "crowd").Children()) {
            const auto& corners = section->Get<rt::MeshRenderer>()->mesh->Data().positions;
            seats += corners.size() / 6;
            // Feet are the corners 2, 8, 14 and so on, one to a seat, so foot / 6 in the message
            // is the seat's number within its section.
            for (size_t foot = 2; foot < corners.size(); foot += 6)
                ASSERT_TRUE(LiesOn(chairs, section->Place().TransformPoint(corners[foot]), 0.4f))
                    << ground << " " << section->Name() << " " << foot / 6;
        }
        // The lower bound matters because a crowd without seats would pass the loop above with
        // nothing checked. The upper one keeps a ground to 54000 card vertices.
        EXPECT_GT(seats, 100u) << ground;
        EXPECT_LE(seats, 9000u) << ground;
    }
}

// Cuts one of two data files to half its length in each round and keeps the other whole, so that
// either kind of damage has to produce the error and an empty stand by itself.
TEST(Crowd, ADamagedFileIsAnErrorAndLeavesTheStandsEmpty) {
    const std::string data = "Assets/GameData/", seats = data + "CrowdData/s2.bytes",
                      dressing = data + "StadiumData/bytes/match_day.bytes";
    for (const std::string& damaged : {seats, dressing}) {
        GroundGame game;
        const Stage stage({});
        // Both files are copied, since the whole data root moves to the test's folder below. The
        // length is divided by 2 for the damaged one and by 1 for the other.
        for (const std::string& path : {seats, dressing}) {
            const std::string whole = rt::ReadContentText(path);
            const std::filesystem::path copy = game.Folder() + "/" + path;
            std::filesystem::create_directories(copy.parent_path());
            std::ofstream(copy, std::ios::binary)
                << whole.substr(0, whole.size() / (path == damaged ? 2 : 1));
        }
        // The tables are linked instead of copied, so that they are still found below the new
        // root.
        std::filesystem::create_directory_symlink(BUILD_DIR "/content/" + data + "excels",
                                                  game.Folder() + "/" + data + "excels");
        rt::Folders::SetData(game.Folder());
        game.ExpectError("failed to load " + damaged);

        // The stage has opened with good data by now. It has to be dropped and loaded again from
        // the new root, and the crowd shown again, before the damage can have an effect. The
        // expected error is announced first because loading raises it.
        PZ::GameDataEffective::Now().ClearStadiumData();
        PZ::GameDataEffective::Now().SetupStadiumData();
        ShowAgain(PartOf(stage, "crowd"));
        // A celebration over empty stands shows that sections without a mesh get through a goal as
        // well.
        Crowd::Instance()->ActiveCelebration(true, false);
        game.Step(5);

        EXPECT_EQ(RendererOf(stage, "crowd/crowd_north_1").mesh, nullptr) << damaged;
    }
}

// Sets AllMine while the crowd is off and never resets it here, so the second showing proves that
// the crowd itself takes it back after one use.
TEST(Crowd, IsAllThePlayersForOneShowing) {
    GroundGame game;
    const Stage stage({.isHome = false});
    rt::Object& crowd = PartOf(stage, "crowd");
    const auto wearsTheSame = [&] {   // the hosts' end and the guests' corner
        // Compares the lists of materials, not the colours on them: two sections wear the same
        // when they hold the same materials.
        return RendererOf(stage, "crowd/crowd_north_1").materials ==
               RendererOf(stage, "crowd/crowd_north_7").materials;
    };
    crowd.SetActive(false);
    Crowd::AllMine() = true;
    crowd.SetActive(true);
    EXPECT_TRUE(wearsTheSame());
    ShowAgain(crowd);
    EXPECT_FALSE(wearsTheSame());
}

// Of the three cases only the first, with the test value on and the match at home, has the tifo.
// In the other two the spare banner has to fill the place, so that it is never left bare and never
// filled twice.
TEST(Cloth, TheHerosPictureHangsAtHomeAndABannerWhereItDoesNot) {
    GroundGame game;
    for (const auto& [flag, isHome] : {std::pair{"true", true}, {"true", false}, {"false", true}}) {
        PZ::ABTest::SetRemoteValue("tifo_in_match", flag);
        const Stage stage({.isHome = isHome});
        // The flag is a plain character pointer, so one side becomes a std::string to compare the
        // letters rather than two addresses.
        const bool hasTifo = flag == std::string("true") && isHome;
        const rt::MeshRenderer& spare = RendererOf(stage, "without_tifo/banners/banner_home_1");
        EXPECT_EQ(RendererOf(stage, "tifo_halloween").IsEnabled(), hasTifo);
        // The banner counts as hanging when it is shown and also carries a slogan texture. With
        // the tifo up it is enough that one of the two is missing.
        EXPECT_EQ(spare.IsActiveAndEnabled() && spare.materials.front()->values.Has("_SloganTex"), !hasTifo);
    }
}

TEST(Cloth, SmokeOfADarkClubIsNoHoleInTheStand) {
    GroundGame game;
    const Stage stage({.hosts = "Club_FrenchA_Varmont"});   // Night, with an orange sash
    // The colour may come out differently at each showing, so one bright result would prove
    // little; twenty have to stay above the limit.
    for (int showing = 0; showing < 20; ++showing) {
        ShowAgain(PartOf(stage, "smokes"));
        const auto* smoke = PartOf(stage, "smokes/smoke_home_1").GetBelow<rt::ParticleSystem>(true);
        EXPECT_GT(inks::Luminance(smoke->startColor), 0.2f);
    }
}

// Asks the crowd which side sits behind each piece of cloth and compares that with the side in its
// name. Both ends are asked, so cloth that hangs across the border between two sides fails.
TEST(Cloth, HangsAmongTheFansWhoseItIs) {
    GroundGame game;
    for (const std::string ground : GroundNames) {
        if (ground == "city_training") continue;   // there it hangs beside the stand
        const Stage stage({.ground = ground});
        for (const char* root : {"banners", "flags", "player_flags/flags"})
            for (const rt::Object* cloth : PartOf(stage, root).Children()) {
                // Cloth without "away" in its name counts as the hosts', and that includes what
                // hangs under player_flags.
                const bool isGuests = cloth->Name().find("away") != std::string::npos;
                for (const float end : {-0.45f, 0.45f}) {
                    // The question is asked from ten units in front of the cloth, looking along
                    // its forward axis at the stand behind it.
                    const rt::Vec3 back = cloth->Place().Forward(),
                                   before = cloth->Place().TransformPoint({end, 0, 0}) - back * 10;
                    EXPECT_EQ(Crowd::Instance()->SideBehind(before, back),
                              isGuests ? Crowd::Away : Crowd::Home)
                        << ground << " " << root << " " << cloth->Name();
                }
            }
    }
}

// Renders single flags and banners and looks for the exact ink of one side. Each piece has to show
// its own side's ink and none to speak of from the other, which catches swapped sides as well as
// missing colours.
TEST(Cloth, FlagsAndBannersShowWhoseTheyAre) {
    const struct {
        const char* what;
        Stage::Match match;
        Ink hosts, guests;   // an ink that only their cloth has
    } cases[] = {
        {"at home", {.hosts = "Club_EnglishA_WexholtRovers"}, inks::Orange, inks::Sky},
        {"away", {.hosts = "Club_EnglishA_WexholtRovers", .isHome = false}, inks::Orange, inks::Sky},
        {"nations", {.hosts = "National_England", .guests = "National_Brazil"}, inks::Flare, inks::Pitch},
    };
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    // Plan 1 with progress 23 hangs the hero's flags in a home match. Both values have to stand
    // before the Stage is built.
    PZ::ABTest::SetRemoteValue("stadium_hero_flag", "1");
    GameProgress::SetProgress(23);
    for (const auto& [what, match, hosts, guests] : cases) {
        Stage stage(match);
        // Switches off the renderers below all other roots, so that a matching pixel can come from
        // cloth alone. The ending "flags" keeps player_flags too.
        for (rt::Object* root : stage.Ground().Roots())
            if (root->Name() != "Main Camera" && !root->Name().ends_with("flags") &&
                root->Name() != "banners")
                for (rt::Renderer* other : root->AllBelow<rt::Renderer>()) other->SetEnabled(false);
        const auto shows = [&](const std::string& part, float up, const Ink& ink) {
            const rt::Vec3 at =
                PartOf(stage, part).Place().TransformPoint({part.starts_with("banners") ? 0 : 1.5f, up, 0});
            const rt::Image picture = *stage.Take(Towards(at - rt::Vec3{8, 0, 0}, at, 25, {128, 96}))->Read();
            int pixels = 0;
            for (int pixel = 0; pixel < 128 * 96; ++pixel)
                pixels += picture.Pixel(pixel % 128, pixel / 128) == rt::Color8(ink.color);
            return pixels > 20;
        };
        for (const auto& [part, up, isHosts] : {std::tuple{"flags/flag_home_1", 3.f, true},
                                                {"flags/flag_away_1", 3.f, false},
                                                {"banners/banner_away_2", 0.5f, false}}) {
            EXPECT_EQ(shows(part, up, hosts), isHosts) << what << ": " << part;
            EXPECT_EQ(shows(part, up, guests), !isHosts) << what << ": " << part;
        }
        // The first condition spares the away case, in which the hero's flags do not hang.
        EXPECT_TRUE(!match.isHome || shows("player_flags/flags/flag_1", 3, inks::Chalk))
            << what << ": the hero's dark name";
    }
}

// Plan 1 stands for the flags, 2 for the banners and 3 for both. The pair 23 and 22 marks the
// border of the progress that is needed, and the third case shows that an away match hangs neither
// even when plan and progress would allow it.
TEST(Cloth, TheHerosNameHangsAtHomeFromHisSecondSeasonOn) {
    const struct {
        const char* plan;
        int progress;
        bool isHome, flags, banners;
    } cases[] = {{"3", 23, true, true, true},
                 {"3", 22, true, false, false},
                 {"3", 23, false, false, false},
                 {"1", 23, true, true, false},
                 {"2", 23, true, false, true}};
    GroundGame game;
    for (const auto& [plan, progress, isHome, flags, banners] : cases) {
        SCOPED_TRACE(testing::Message() << plan << " " << progress << " " << isHome);
        PZ::ABTest::SetRemoteValue("stadium_hero_flag", plan);
        GameProgress::SetProgress(progress);
        const Stage stage({.isHome = isHome});
        EXPECT_EQ(PartOf(stage, "player_flags/flags").IsActive(), flags);
        // The banner exists in all cases, so the hero's version is told by the bump map in its
        // material.
        EXPECT_EQ(RendererOf(stage, "banners/banner_home_3").materials.front()->values.Has("_BumpMap"),
                  banners);
    }
}

TEST(Cloth, OfTheBeatenSideLeavesWhenTheCupIsLifted) {
    GroundGame game;
    const Stage stage({});
    const auto hangs = [&](const char* side) {
        // The two kinds leave in different ways: a flag's whole object is switched off, a banner
        // only loses its renderer.
        return std::pair(PartOf(stage, rt::Format("flags/flag_{0}_1", side)).IsActive(),
                         RendererOf(stage, rt::Format("banners/banner_{0}_2", side)).IsEnabled());
    };
    game.Step();
    EXPECT_EQ(hangs("away"), std::pair(true, true));
    MatchDay::HasLoserLeft() = true;
    game.Step(2);
    EXPECT_EQ(hangs("away"), std::pair(false, false));
    EXPECT_EQ(hangs("home"), std::pair(true, true));
    // HasLoserLeft is still set by the test at this point, so enabling the cloth has to clear it,
    // or the guests would miss their colours in the next match.
    for (const char* root : {"flags", "banners"}) ShowAgain(PartOf(stage, root));
    game.Step();
    EXPECT_EQ(hangs("away"), std::pair(true, true)) << "the next match";
}

TEST(Cloth, GivesWayToATifoAndIsGoneWithoutADressing) {
    GroundGame game;
    const Stage stage({});
    // A bare Tifo component is enough to claim the home end. Its owner is kept, because destroying
    // it is what has to bring the cloth back.
    rt::Object& tifo = game.Add<Tifo>().Owner();
    game.Step();
    EXPECT_FALSE(PartOf(stage, "flags/flag_home_1").IsActive());
    EXPECT_FALSE(PartOf(stage, "smokes/smoke_home_1").IsActive());
    EXPECT_FALSE(RendererOf(stage, "banners/banner_home_1").IsEnabled());
    EXPECT_TRUE(PartOf(stage, "flags/flag_home_7").IsActive()) << "at the other end";
    EXPECT_TRUE(RendererOf(stage, "banners/banner_home_8").IsEnabled());

    tifo.DestroyNow();
    game.Step();
    EXPECT_TRUE(RendererOf(stage, "banners/banner_home_1").IsEnabled());

    // Without stadium data nothing tells the cloth what to wear, and each child has to go inactive
    // when shown again rather than hang there undressed.
    PZ::GameDataEffective::Now().ClearStadiumData();
    for (const char* root : {"flags", "smokes", "banners"}) {
        ShowAgain(PartOf(stage, root));
        for (const rt::Object* child : PartOf(stage, root).Children())
            EXPECT_FALSE(child->IsActive()) << child->Name();
    }
}
