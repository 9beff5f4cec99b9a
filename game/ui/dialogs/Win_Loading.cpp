#include "game/ui/dialogs/Win_Loading.h"

#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/StarRule.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Scene.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

void Win_Loading::Describe(rt::Fields<Win_Loading>& saved) {
    saved("player", &Win_Loading::player);
    saved("tip", &Win_Loading::tip);
}

void Win_Loading::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // After a match the next scene is mostly there sooner, and the picture would only flash.
    shownFrom = rt::Clock::UnscaledTime() + (rt::Scenes::Find(ScenePath::InGame) ? 0.4 : 0);
    Update();
    ShowNextTip(parameter.type() == typeid(ToDuels));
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
    static size_t next = 0;
    while (!tips[next % std::size(tips)].isTrue) ++next;
    if (tip) tip->SetString(tips[next++ % std::size(tips)].id);
}

void Win_Loading::Update() {
    Owner().GetOrAdd<rt::UiGroup>().alpha = rt::Clock::UnscaledTime() < shownFrom ? 0 : 1;
    if (!loadingProgress || !slider || slider->Value() == loadingProgress->GetProgress()) return;
    rt::Tweens::KillOf(*slider);   // begun anew while the value moves: the bar follows softly
    rt::Animate(*slider, &rt::Slider::Value, &rt::Slider::SetValue, loadingProgress->GetProgress(), 0.1f);
}
