/*
 * Checks on the saved look, the items and the portraits made from them. The catalogue tests change
 * the saved avatar through the singletons and read back what the rules made of it. The portrait
 * tests need a driver and work through callbacks: a request is queued, the game steps, and the
 * picture arrives, or comes at once if it is remembered.
 */
#include <set>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "tests/game/avatar/DressingRoom.h"

using Catalogue = DressingRoom;
using Portraits = DrawnDressingRoom;

// Values that no item has are replaced: 3999 in part 3 becomes 3001, and 200 in part 13 becomes
// 180. Parts 14, 15 and 26 were cleared and not set again, so they show what an empty part
// receives.
TEST_F(Catalogue, TheStartRepairsABrokenLookOnce) {
    AvatarManager::Instance().ClearAllAvatar(false);
    for (const auto& [part, value] : AvatarMap{{0, 99}, {3, 3999}, {5, 3}, {12, 0}, {13, 200}, {34, 34001}})
        AvatarSave::SetAvatar(static_cast<Srv::AvatarParts>(part), value, false);

    AvatarManager::Instance().Init();
    for (const auto& [part, value] :
         AvatarMap{{0, 0}, {3, 3001}, {5, 2}, {12, 99}, {13, 180}, {14, 14001}, {15, 99}, {26, 0}})
        EXPECT_EQ(AvatarSave::GetAvatarID(static_cast<Srv::AvatarParts>(part), false), value) << part;

    // Saving clears the dirty mark, so that a mark after the second Init could come only from a
    // repair done again.
    PlayerSetting::Save();
    AvatarManager::Instance().Init();
    EXPECT_FALSE(PlayerSetting::IsDirty());
}

TEST_F(Catalogue, AnotherHeroSkinIsAnotherPortrait) {
    AvatarManager& items = AvatarManager::Instance();
    for (const bool isWoman : {false, true}) {
        // One set for each sex: a man and a woman may share a hash, two skins of the same sex may
        // not.
        std::set<int> portraits;
        for (const HeroSkinInfo* person : items.All<HeroSkinInfo>()) {
            if (person->FaceInfo->IsFemale() != isWoman) continue;
            items.SetMyHeroSkin(person->Id, isWoman);
            EXPECT_TRUE(portraits.insert(ProfilePicGenerater::DescribeHero(isWoman).GetHashCode()).second)
                << person->Id;
        }
    }
}

TEST_F(Catalogue, AnOwnedItemTurnsIntoAnotherOfItsPartAndThenIntoHair) {
    AvatarManager& items = AvatarManager::Instance();
    // The same id is asked for each time, so after the first round it is a duplicate and must turn
    // into glasses not yet owned. The assertion also ends the loop if another part comes out.
    while (!items.IsAllUnlock(Srv::glasses, false))
        ASSERT_EQ(BaseInfo::GetTypeById(items.AddUnlockedItem(22001, false, false)), Srv::glasses);
    EXPECT_EQ(BaseInfo::GetTypeById(items.AddUnlockedItem(22001, false, false)), Srv::hair);
    EXPECT_EQ(items.AddUnlockedItem(99999, false, false), AvatarManager::NothingLeft);
    // The items above were added with false, and the count under true has not grown with them.
    EXPECT_EQ(items.UnlockedCount(Srv::glasses, true), 1);
}

TEST_F(Portraits, AreRememberedAndABadSummaryHoldsUpNobody) {
    ProfilePicGenerater& generator = ProfilePicGenerater::Instance();
    std::vector<ProfilePicGenerater::Picture> got;
    const auto keep = [&](const ProfilePicGenerater::Picture& picture) { got.push_back(picture); };
    ProfilePicInfo posed;
    posed.PoseId = 3;
    generator.GetProfilePic(posed, keep, true);
    EXPECT_TRUE(got.empty());
    game.Step(2);
    posed.PoseId = 1;
    // Pose 1 after pose 3 is answered without a step and with the same picture, so the pose does
    // not tell remembered pictures apart.
    generator.GetProfilePic(posed, keep, true);
    ASSERT_EQ(got.size(), 2u);
    EXPECT_EQ(got[0], got[1]);
    EXPECT_EQ(got[0]->Width(), 1024);

    for (const int head : {2004, 999999, 2007}) {
        Srv::ProfilePicInfo summary;
        summary.set_headid(head);
        generator.GetProfilePic(summary, keep, false);
    }
    // All three summaries must call back, the one with the unknown head 999999 too: 2 pictures
    // from before and 3 now make 5.
    game.Step(7);
    EXPECT_EQ(got.size(), 5u);
}

// Sixteen pictures are remembered. Levels 2 to 17 are sixteen new ones, which push out level 1.
TEST_F(Portraits, TheSeventeenthBodyPushesOutTheFirstWhichStaysWhole) {
    ProfilePicGenerater::Picture latest;
    const auto ask = [&](int level) {
        ProfilePicInfo info;
        info.Level = level;
        ProfilePicGenerater::Instance().GetProfilePic(
            info, [&](const auto& picture) { latest = picture; }, true);
        game.Step(2);
        // If no picture came within the two steps, this would be the one from the call before.
        return latest;
    };
    const auto first = ask(1);
    const rt::Image before = PixelsOf(*first);
    for (int level = 2; level <= 17; ++level) ask(level);

    // Holding first keeps its address in use, so a different pointer really means a new picture.
    // Its pixels must not have been painted over for a later body.
    EXPECT_NE(ask(1), first);
    EXPECT_EQ(PixelsOf(*first).pixels, before.pixels);
    EXPECT_EQ(before.Pixel(160, 400).a, 255);   // his chest
    EXPECT_EQ(before.Pixel(2, 2).a, 0);
}
