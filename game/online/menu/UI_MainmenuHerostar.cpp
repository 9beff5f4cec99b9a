/*
 * Shows progress toward the next star bag and lets newly won stars fly into it. RefreshHeroStar
 * sets the counter back by the number of new stars, and each star that FlyIn lands adds one, so
 * the display ends at the value the manager gave. The progress field is thus what is drawn and
 * lags during the flight, which is why OnBag asks the manager again before it opens the bag or,
 * short of the objective, a tip.
 */
#include "game/online/menu/UI_MainmenuHerostar.h"

#include <algorithm>

#include "game/foundation/windows/ViewManager.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/online/WindowID.h"
#include "game/online/menu/MenuBags.h"
#include "game/online/menu/UI_MenuBag.h"
#include "game/online/menu/UI_Start.h"
#include "game/rewards/chests/Win_ChestTip.h"
#include "game/ui/controls/Optional.h"
#include "runtime/tween/Tween.h"

void UI_MainmenuHerostar::Describe(rt::Fields<UI_MainmenuHerostar>& saved) {
    saved("heroStarPanel", &UI_MainmenuHerostar::heroStarPanel);
    saved("heroStarProgress", &UI_MainmenuHerostar::heroStarProgress);
    saved("heroStarText", &UI_MainmenuHerostar::heroStarText);
    saved("heroStarIcon", &UI_MainmenuHerostar::heroStarIcon);
    saved("flyStar", &UI_MainmenuHerostar::flyStar);
    saved("startButton", &UI_MainmenuHerostar::startButton);
}

void UI_MainmenuHerostar::Start() {
    heroStarPanel->Get<rt::Button>()->Clicked.Add(this, &UI_MainmenuHerostar::OnBag);
    RefreshHeroStar();
}

void UI_MainmenuHerostar::RefreshHeroStar() {
    HeroStarManager& stars = HeroStarManager::Instance();
    RatingStarManager& rated = RatingStarManager::Instance();
    objective = stars.GetCollectionObjective();
    // An objective above 0 is required because ShowProgress divides by it.
    ui::Show(heroStarPanel, (stars.Available() || rated.Available()) && objective > 0);
    if (!ui::IsShown(heroStarPanel)) return;

    progress = stars.GetCollectionProgress();
    // Capped by the progress itself, so that taking the new stars off cannot push the counter
    // below 0: a count of 5 with a progress of 3 lets 3 fly.
    const int fresh =
        std::min(rated.Available() ? rated.CollectionCount : stars.CollectionCount, std::max(progress, 0));
    // With a progress of 7 and 3 new stars the display starts at 4 and counts 5, 6, 7.
    progress -= fresh;
    ShowProgress();
    FlyIn(fresh);
    // Both counts are cleared so that the next refresh does not fly the same stars again. While
    // the panel is hidden they are kept, as the method has returned above.
    stars.ClearCollection();
    rated.ClearCollection();
}

void UI_MainmenuHerostar::ShowProgress() {
    heroStarProgress->SetValue(static_cast<float>(progress) / static_cast<float>(objective));
    heroStarText->SetText(rt::Format("{0} / {1}", progress, objective));
    heroStarPanel->SwitchState(progress >= objective);
}

void UI_MainmenuHerostar::FlyIn(int count) {
    rt::Object& home = *flyStar->Parent();   // the stars slide with their tab
    const auto placeOf = [&home](const rt::Object& object) {
        const rt::Vec2 place = rt::UiBox::Of(home).WorldToLocal(object.Place().Position());
        return rt::Vec3{place.x, place.y, 0};
    };
    rt::Sequence flight;
    flight.SetTarget(*this);
    for (int index = 0; index < count; ++index) {
        rt::Object& star = flyStar->Copy(&home);
        star.SetActive(true);
        star.Place().SetLocalPosition(placeOf(*startButton));
        // Three stars leave at 0, 0.2 and 0.4 seconds and land at 1, 1.2 and 1.4. The icon swells
        // for 0.15 and shrinks for 0.05, which ends just as the next star lands.
        const float start = 0.2f * static_cast<float>(index), landing = start + 1;
        flight.Insert(start, rt::MoveTo(star, placeOf(*heroStarIcon), 1).SetEase(rt::Ease::InCirc))
            .InsertCallback(landing,
                            [this, &star] {
                                ++progress;
                                ShowProgress();
                                star.Destroy();
                            })
            .Insert(landing, rt::ScaleTo(*heroStarIcon, 1.2f, 0.15f).SetEase(rt::Ease::InExpo))
            .Insert(landing + 0.15f, rt::ScaleTo(*heroStarIcon, 1, 0.05f));
    }
}

void UI_MainmenuHerostar::OnBag() {
    if (HeroStarManager::Instance().GetCollectionProgress() < objective) {
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_ChestTip,
                                                   std::any(Win_ChestTip::ContentType::StarChest));
        return;
    }
    Get<UI_Start>()->LeaveBy(MenuBags::OpenStarBag);
}
