#include "game/ui/dialogs/Win_Loading.h"

#include <algorithm>
#include <utility>

#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/StarRule.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Scene.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

/// Of the tips. It lies in the save: who plays one match an evening reads them all, too.
static constexpr std::string_view turnKey = "loading_tip";

void Win_Loading::Describe(rt::Fields<Win_Loading>& saved) {
    saved("player", &Win_Loading::player);
    saved("tip", &Win_Loading::tip);
}

void Win_Loading::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // After a match the next scene is mostly there sooner, and the picture would only flash.
    shownFrom = rt::Clock::UnscaledTime() + (rt::Scenes::Find(ScenePath::InGame) ? 0.4 : 0);
    ShowNextTip(parameter.type() == typeid(ToDuels));
    Update();
    const bool isSimple = PZ::ABTest::SimpleStyle();
    rt::Object* bar = Owner().FindBelow(isSimple ? "LoadingSliderSimple" : "LoadingSlider");
    if (isSimple && player) player->SetActive(false);
    if (player) Splash::Raise(player->Parent());
    slider = bar ? bar->Get<rt::Slider>() : nullptr;
    if (!slider) return;
    bar->SetActive(true);
    slider->SetValue(0);
}

/// For newcomers, and each only before a match that has what it speaks of.
void Win_Loading::ShowNextTip(bool isBeforeDuel) {
    constexpr int lessonOfBending = 3, lastOfNewcomer = 40;   // matches of the career
    const int progress = GameProgress::Progress();
    ui::Show(tip, progress <= lastOfNewcomer);
    struct Tip {
        const char* id;
        bool isTrue;
    };
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const bool hasStars = !match.DailyLevels() && PZ::GameData::HasStarsOnPitch(match.MatchSceneId) &&
                          PZ::GameData::KnowsStars(),
               startsOver = !match.Scene || match.Scene->Levels.size() <= 1;   // after a miss
    const Tip tips[] = {{"Aim_Short", true},   {"tip_curve", progress >= lessonOfBending},
                        {"Lesson_Turn", true}, {"tip_stars", hasStars && !isBeforeDuel},
                        {"Aim_Sector", true},  {"tip_rewind", !startsOver && !isBeforeDuel}};
    if (!ui::IsShown(tip)) return;
    size_t turn = static_cast<size_t>(std::max(EasySave::GetInt(turnKey, 0), 0));
    while (!tips[turn % std::size(tips)].isTrue) ++turn;
    tip->SetString(tips[turn % std::size(tips)].id);
    turnAfterThis = static_cast<int>((turn + 1) % std::size(tips));
}

void Win_Loading::Update() {
    const bool isSeen = rt::Clock::UnscaledTime() >= shownFrom;
    Owner().GetOrAdd<rt::UiGroup>().alpha = isSeen ? 1 : 0;
    if (isSeen && turnAfterThis) EasySave::SetInt(turnKey, *std::exchange(turnAfterThis, {}));
    if (!loadingProgress || !slider || slider->Value() == loadingProgress->GetProgress()) return;
    rt::Tweens::KillOf(*slider);   // begun anew while the value moves: the bar follows softly
    rt::Animate(*slider, &rt::Slider::Value, &rt::Slider::SetValue, loadingProgress->GetProgress(), 0.1f);
}
