/*
 * Decides what a group of boards shows in play and at a goal. Enabled chooses the plan, Update
 * scrolls sheets and calls Check twice a second, and CelebrationEffect holds both back until
 * ResetCelebrationEffect. Plan and level index are shared by all groups, while pictures, timer and
 * flags belong to each one.
 */
#include "game/stadium/boards/AdBoardEffect.h"

#include <algorithm>
#include <cmath>

#include "game/level/CurrentStadium.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdPlacement.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Renderer.h"
#include "runtime/tween/Tween.h"

namespace {

// Every group writes the plan when it is enabled; the index is changed from outside through
// Index().
struct AllBoards {
    int index = -1;
    int boardPlan = 0;
};
rt::Static<AllBoards> allBoards;

// Two different kinds of number: the first is a plan, the second a sheet within a level's turn.
constexpr int PlacementPlan = 3, SlideShow = 2;

// Asks the ground itself, not the shared plan: a remote plan 4 still changes sheets with the
// levels.
bool HasOneSheet() {
    constexpr int plan = 4;
    return CurrentStadium().boardPlan == plan;
}

// A plan above 0 set by the ground wins over everything remote. The promotion needs all three
// conditions: enough progress, no "promote_click" saved, and a "promote_show" above 0.
int ChooseBoardPlan() {
    using PZ::ABTest;
    if (const int plan = CurrentStadium().boardPlan; plan > 0) return plan;
    const bool promotes = GameProgress::Progress() >= ABTest::LevelRedirect() &&
                          !rt::Settings::Has("promote_click") &&
                          rt::Settings::GetInt("promote_show", ABTest::LevelRedirectConfig1()) > 0;
    return promotes ? ABTest::LevelRedirectADPlan() : ABTest::CelebrationChangeBillboards();
}

// The signed size keeps the comparison right for negative places; any place outside the list gives
// no picture.
std::shared_ptr<rt::Texture> PictureAt(const std::vector<std::shared_ptr<rt::Texture>>& pictures, int place) {
    return place >= 0 && place < std::ssize(pictures) ? pictures[place] : nullptr;
}

void ShowOnBoard(rt::MeshRenderer& board, std::shared_ptr<rt::Texture> picture, rt::Vec2 scale,
                 rt::Vec2 offset) {
    rt::ShaderValues& values = board.OwnMaterial().values;
    values.SetTexture("_MainTex", std::move(picture));
    values.SetTiling("_MainTex", scale, offset);
}

// Half the height of a picture: offset 0.5 shows its upper half, 0 the lower.
constexpr rt::Vec2 HalfPicture{1, 0.5f};

}   // namespace

void AdBoardEffect::Describe(rt::Fields<AdBoardEffect>& saved) {
    saved("boardAd", &AdBoardEffect::boardAd);
    saved("boardNormal", &AdBoardEffect::boardNormal);
    saved("texture2", &AdBoardEffect::texture2);
    saved("texture4_1", &AdBoardEffect::texture4_1);
    saved("texture4_2", &AdBoardEffect::texture4_2);
    saved("texture4_3", &AdBoardEffect::texture4_3);
    saved("texture4_4", &AdBoardEffect::texture4_4);
    saved("textureGoal4", &AdBoardEffect::textureGoal4);
    saved("texture2StartIndex", &AdBoardEffect::texture2StartIndex);
    saved("posIndex", &AdBoardEffect::posIndex);
    saved("speed", &AdBoardEffect::speed);
}

int& AdBoardEffect::Index() {
    return allBoards->index;
}

// The index starts at -1, and a negative remainder would match no sheet.
int AdBoardEffect::ActualIndex() {
    return HasOneSheet() ? 0 : std::max(Index(), 0);
}

int AdBoardEffect::BoardPlanCount() {
    return allBoards->boardPlan == 6 || allBoards->boardPlan == 7 ? 4 : 3;
}

bool AdBoardEffect::Effect4() {
    return allBoards->boardPlan > PlacementPlan;
}

bool AdBoardEffect::ShowAdPlacements() const {
    return allBoards->boardPlan == PlacementPlan || checkAdPlacements;
}

// Plans above 3 need no Refresh here, as Update shows their sheet every frame.
void AdBoardEffect::Enabled() {
    const int plan = allBoards->boardPlan = ChooseBoardPlan();
    if (HasOneSheet()) adsCount = 3;
    checkAdPlacements = plan == 5 || plan == 7;
    // The loops over these boards use each one without a test, so empty references have to go
    // first.
    std::erase_if(boardNormal, [](const auto& board) { return !board; });
    if (!Effect4()) Refresh();
}

void AdBoardEffect::ShowBoards(bool placements, bool own) {
    for (const auto& placement : boardAd)
        if (placement) placement->SetActive(placements);
    for (const auto& board : boardNormal) board->Owner().SetActive(own);
    useAlternativeAdBoard = own;   // so the next check brings them back when they are needed
}

// Boards continue the sheet from group to group. With two boards to a sheet, posIndex 1 begins at
// place 2, so its boards get offsets 1.0 and 1.5, the left and right half of a repeated sheet.
// Index 5 gives sheet 1 of four, but sheet 2 of three, the slide show.
void AdBoardEffect::ShowSheet(float scrolled) {
    const int sheet = ActualIndex() % BoardPlanCount();
    const float share = 1 / static_cast<float>(adsCount);
    int place = 2 * posIndex;
    for (const auto& board : boardNormal) {
        if (sheet == SlideShow) {
            // At 12 s of game time this is picture 2; after 15 s it begins again at 0.
            const int slide = static_cast<int>(rt::Clock::GameTime()) / 5 % 3;
            ShowOnBoard(*board, PictureAt(texture4_3, slide), {1, 1}, {-scrolled, 0});
        } else {
            ShowOnBoard(*board,
                        sheet == 0   ? texture4_1
                        : sheet == 1 ? texture4_2
                                     : texture4_4,
                        {share, 1}, {static_cast<float>(place++) * share - scrolled, 0});
        }
    }
}

void AdBoardEffect::Refresh() {
    ShowBoards(ShowAdPlacements(), !ShowAdPlacements());
    if (Effect4()) return ShowSheet(0);
    // A slide still running from a goal would go on moving the offsets set below.
    rt::Tweens::KillOf(*this);
    int place = texture2StartIndex;
    for (const auto& board : boardNormal)
        ShowOnBoard(*board, PictureAt(texture2, place++), HalfPicture, {0, 0.5f});
}

void AdBoardEffect::Update() {
    // Sheets repeat: whole turns are dropped before a float would round the rest.
    if (Effect4() && !isCelebrating)
        ShowSheet(static_cast<float>(std::fmod(0.25 * speed * rt::Clock::GameTime(), 1)));
    if (timer > 0.5f) {
        timer = 0;
        Check();
    } else {
        timer += rt::Clock::DeltaTime();
    }
}

void AdBoardEffect::Check() {
    if (!checkAdPlacements || isCelebrating) return;
    const auto* first = !boardAd.empty() && boardAd.front() ? boardAd.front()->Get<AdPlacement>() : nullptr;
    const bool isEmpty = !first || !first->ShowsAdvertisement();
    // Switches only on a change. The placements stay active even while our own boards stand in for
    // them.
    if (useAlternativeAdBoard != isEmpty) ShowBoards(true, isEmpty);
}

void AdBoardEffect::CelebrationEffect() {
    // Set first, so that neither the scrolling nor the check overwrites the goal pictures.
    isCelebrating = true;
    ShowBoards(false, true);
    if (Effect4()) {
        // Index 5 gives remainder 1, so the first board takes picture 2 and the next picture 3.
        int place = 2 * (ActualIndex() % 4);
        for (const auto& board : boardNormal)
            ShowOnBoard(*board, PictureAt(textureGoal4, place++), {1, 1}, {});
        return;
    }
    const auto slide = [this](float offset) {
        for (const auto& board : boardNormal)
            board->OwnMaterial().values.SetTiling("_MainTex", HalfPicture, {0, offset});
    };
    // Under plan 3 our own boards have only just appeared, so they show the lower half at once; in
    // plans 0 to 2 they are already in view and slide there.
    if (allBoards->boardPlan == PlacementPlan)
        slide(0);
    else
        rt::AnimateNumber(this, 0.5f, 0, 0.5f, slide);
}

// Refresh brings back placements, pictures and offsets; with the flag cleared, Update scrolls and
// checks again.
void AdBoardEffect::ResetCelebrationEffect() {
    isCelebrating = false;
    Refresh();
}
