/*
 * Shows the goal card and has its portrait made ahead of time. Prepare settles the pose and
 * requests the picture; SetShown later colours the card, writes name and number, and requests the
 * picture again through the same PortraitOnCard. The pose bag is shared by all cards and links the
 * two steps: showing a card marks its pose as used, and the next Prepare then draws another.
 */
#include "game/match/windows/GoalFlashcardView.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/motion/ClipPlayer.h"

namespace {

struct PoseBag {
    std::vector<int> left;   // drawn from the back
    // 0 until the first pose is drawn.
    int lastPose = 0;
    // Starts as true, so that the first Prepare draws a pose.
    bool isShown = true;   // that one
};
rt::Static<PoseBag> poseBag;

float BrightestOf(rt::Vec3 color) {
    return std::max({color.x, color.y, color.z});
}

/// Channels of 0 to 255, pulled towards grey until they lie between 64 and 235.
rt::Vec3 AdjustBrightness(rt::Color coat) {
    const rt::Vec3 color = rt::Vec3{coat.r, coat.g, coat.b} * 255;
    const float most = BrightestOf(color), least = std::min({color.x, color.y, color.z});
    // Black has least 0, so its share is 64 / 128 = 0.5 and it becomes 64. White has 20 / 127,
    // which brings 255 down to 235. The brightest channel alone decides whether anything changes:
    // (200, 0, 0) stays as it is.
    const float share = most <= 64    ? (64 - least) / (128 - least)
                        : most >= 235 ? (most - 235) / (most - 128)
                                      : 0;
    return rt::Lerp(color, rt::Vec3{128, 128, 128}, share);
}

rt::Color ToCardColor(rt::Vec3 color) {
    // Rounds to whole steps of 255 before scaling back to 0 to 1.
    const auto share = [](float channel) { return std::clamp(std::floor(channel + 0.5f), 0.f, 255.f) / 255; };
    return {share(color.x), share(color.y), share(color.z)};
}

int GetMyClothAvatarId() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const int kit =
        TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false).first;
    // A negative kit means that there is no replacement, and the team's own is worn.
    return kit < 0 ? match.MyTeamAvatarId : kit;
}

std::pair<rt::Color, rt::Color> GetCardColors(int kit) {
    rt::Color first, second;
    if (TeamAvatarHelper::TryGetTeamCoatColorRaw(kit, first, second))
        return GoalFlashcardView::ComputeCardColors(first, second);
    return GoalFlashcardView::ComputeCardColors(rt::Color::Hex(0xE6D969), rt::Color::Hex(0x202020));
}

ProfilePicInfo PortraitOnCard(int kit) {
    ProfilePicInfo info = ProfilePicGenerater::DescribeHero(HeroAvatarConfig::PlaysHeroine());
    info.ClubChoice = kit;
    info.PoseId = GoalFlashcardView::CurrentPose();
    info.NationNumber = PZ::GameDataEffective::Now().GetMyCoatNumber();
    return info;
}

}   // namespace

void GoalFlashcardView::Prepare() {
    // Draws only if the last pose has been on a card. Called twice before a goal, it keeps the
    // pose, and the portrait already requested still fits.
    if (std::exchange(poseBag->isShown, false)) NextPose();
    PrepareAgain();
}

void GoalFlashcardView::PrepareAgain() {
    if (CurrentPose() == 0) NextPose();
    ProfilePicGenerater::Instance().GetProfilePic(
        PortraitOnCard(GetMyClothAvatarId()), [](const auto&) {}, true);
}

int GoalFlashcardView::NextPose() {
    std::vector<int>& left = poseBag->left;
    if (left.empty()) {
        left = {8, 9, 10, 11};
        rt::Random::Shared().Shuffle(std::span(left));
        // Within a round the poses differ anyway; only the first of a new round can equal the last
        // of the old one. That one lies at the back, where the next draw takes it, so it trades
        // places.
        if (left.back() == poseBag->lastPose) std::swap(left.back(), left[rt::Random::Shared().Int(0, 3)]);
    }
    poseBag->lastPose = left.back();
    left.pop_back();
    return poseBag->lastPose;
}

int GoalFlashcardView::CurrentPose() {
    return poseBag->lastPose;
}

std::pair<rt::Color, rt::Color> GoalFlashcardView::ComputeCardColors(rt::Color coat1, rt::Color coat2) {
    const rt::Vec3 top = AdjustBrightness(coat1);
    rt::Vec3 bottom = AdjustBrightness(coat2);
    // The larger of the two is the greatest difference in any channel, whichever colour is the
    // brighter there.
    const bool areAlike = std::max(BrightestOf(top - bottom), BrightestOf(bottom - top)) <= 32;
    // Scales the lower colour, which keeps its hue, until its brightest channel is 41 away from
    // that of the upper: two greys of 200 become 200 and 159, two of 100 become 100 and 141. The
    // test for more than 0 guards the division.
    if (areAlike && BrightestOf(bottom) > 0)
        bottom =
            bottom * ((BrightestOf(top) + (BrightestOf(top) >= 115 ? -41.f : 41.f)) / BrightestOf(bottom));
    return {ToCardColor(top), ToCardColor(bottom)};
}

bool GoalFlashcardView::SetShown(bool show) {
    auto *cardTop = FindComponent<rt::UiGraphic>("card/cardTop"),
         *cardBottom = FindComponent<rt::UiGraphic>("card/cardBottom");
    auto* portrait = FindComponent<rt::UiRawImage>("portrait");
    auto* cardName = FindComponent<rt::UiText>("heroName");
    Owner().SetActive(show && cardTop && cardBottom && portrait && cardName);
    if (!Owner().IsActive()) return false;
    // Set only once the card really shows. A card that lacks a part leaves the pose unused for the
    // next one.
    poseBag->isShown = true;

    const int kit = GetMyClothAvatarId(), number = PZ::GameDataEffective::Now().GetMyCoatNumber();
    const auto [top, bottom] = GetCardColors(kit);
    cardTop->SetColor(top);
    cardBottom->SetColor(bottom);
    ui::SetWritten(cardName, HeroAvatarConfig::PlayingHeroName());
    // A negative number means none: the text is emptied and its block hidden.
    ui::SetText(FindComponent<rt::UiText>("numberBlock/number"), number < 0 ? "" : rt::ToText(number));
    if (rt::Object* numberBlock = Owner().Find("numberBlock")) numberBlock->SetActive(number >= 0);
    RefreshPortrait(*portrait, kit);
    if (auto* motion = Get<rt::ClipPlayer>()) motion->Play();
    return true;
}

void GoalFlashcardView::RefreshPortrait(rt::UiRawImage& portrait, int kit) {
    portrait.SetEnabled(false);
    // The picture may come later. By then the card may be gone, which empties the Ref, or another
    // pose may have been drawn, whose picture must not be overwritten by this one. Until it comes,
    // the image stays disabled.
    const auto show = [image = rt::Ref<rt::UiRawImage>(portrait), pose = CurrentPose()](const auto& picture) {
        if (!image || pose != CurrentPose()) return;
        image->SetTexture(picture);
        image->SetEnabled(true);
    };
    ProfilePicGenerater::Instance().GetProfilePic(PortraitOnCard(kit), show, true);
}
