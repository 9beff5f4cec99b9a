/*
 * Checks four parts of choosing an avatar: the effect that dissolves a dressed figure, the marks
 * its mesh vertices get, the list of nations and the names proposed to a player. The first test
 * judges finished pictures by their opaque pixels; the others ask the helpers directly. City,
 * nationality and remote switches outlive a single call, so the tests that depend on them set them
 * before they ask.
 */
#include "game/avatar/name/RegisterNameHelper.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/portrait/PortraitStudio.h"
#include "game/avatar/selection/Candidates.h"
#include "game/avatar/selection/VertexFadeEffect.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/Mesh.h"
#include "tests/game/avatar/DressingRoom.h"

using Selection = DressingRoom;
using Crumbling = DrawnDressingRoom;

TEST_F(Crumbling, CoversSteadilyLessUntilNothingAndEndRestores) {
    look.HairMeshName = "hair_BucketHat";   // hats have a shader of their own
    // Every call dresses the figure anew, so no fade carries over between pictures. Without a
    // share the effect never starts, which gives the count to compare with.
    const auto covered = [&](std::optional<float> share, bool ends = false) {
        const rt::Image picture =
            PixelsOf(*PortraitStudio::Take({.width = 96, .height = 192}, [&](rt::Object& man) {
                MenuFigure::Dress(man, kit, look);
                VertexFadeEffect fade;
                if (share) fade.Start(man, false), fade.UpdateTransition(*share);
                if (ends) fade.End();
            }));
        int count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) count += picture.Pixel(x, y).a > 127;
        return count;
    };
    const int whole = covered({});
    EXPECT_EQ(covered(0), whole);
    int before = whole;
    for (const float share : {0.3f, 0.6f, 1.f}) {
        const int now = covered(share);
        // exchange returns the previous count and stores this one, so each share is held against
        // the one before it and the loop leaves the count at 1.
        EXPECT_LT(now, std::exchange(before, now)) << share;
    }
    EXPECT_EQ(before, 0);
    EXPECT_EQ(covered(0.6f, true), whole);
}

TEST_F(Selection, TheCornersOfASeamCrumbleTogether) {
    rt::MeshData square;   // two triangles that share no corner, only two places
    square.positions = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}};
    square.indexes = {0, 1, 2, 3, 5, 4};
    const std::vector<bool> marks = VertexFadeEffect::GetVertexCentralities(square);
    // Corners 1 and 3 lie at (1,0,0), 2 and 4 at (0,1,0). Marks must follow the place, not the
    // index, or the triangles would part along their common edge.
    EXPECT_EQ(marks[1], marks[3]);
    EXPECT_EQ(marks[2], marks[4]);
    EXPECT_NE(marks[1], marks[2]);   // neighbours, with the most links
}

TEST_F(Selection, EveryNationIsListedOnceAndThePlayersOwnLeads) {
    const struct {
        const char *country, *pushes;
        bool leads;
    } cases[] = {{"United Kingdom", "true", true}, {"Japan", "false", true}, {"Atlantis", "true", false}};
    std::set<size_t> counts;
    for (const auto& [country, pushes, leads] : cases) {
        SCOPED_TRACE(country);
        PZ::GameData::SetCityInfo({country, "", "36", "138"});
        PZ::ABTest::SetRemoteValue("select_country_new", pushes);
        const Candidates::Nations list = Candidates::ListNations(false);
        std::set<std::string> all(list.others.begin(), list.others.end());
        all.insert(list.recommended.begin(), list.recommended.end());
        // The sizes agree only if no nation occurs twice, be it within one list or across both.
        EXPECT_EQ(all.size(), list.others.size() + list.recommended.size());
        EXPECT_EQ(list.recommended.at(0) == Candidates::PlayersCountry(), leads);
        EXPECT_EQ(list.hasLocal, leads);
        counts.insert(all.size());
    }
    EXPECT_EQ(counts.size(), 1u);
}

TEST_F(Selection, ProposedNamesBeginWithThoseOfHisNationAndComeRound) {
    PZ::ABTest::SetRemoteValue("localized_headliner_name", "true");
    PlayerSetting::SetNationality("Japan");
    RegisterNameHelper::Refresh();
    const std::string first = RegisterNameHelper::GetRandomName(false);
    EXPECT_EQ(RegisterNameHelper::GetNameIndex(first, false), 201);
    EXPECT_EQ(RegisterNameHelper::GetNameIndex("Somebody Else", false), 0);
    // Counts draws until the first name returns; the limit turns a sequence that never comes round
    // into a failure instead of an endless loop.
    int others = 0;
    while (RegisterNameHelper::GetRandomName(false) != first) ASSERT_LT(++others, 1000);
    EXPECT_GT(others, 5);
}
