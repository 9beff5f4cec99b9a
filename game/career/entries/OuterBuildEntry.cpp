/*
 * Keeps the build's button current and banks the points that wait for it. On a return, Tell
 * announces a new event first; once that is noted, it banks waiting points and lets them fly into
 * the button. isFilling is raised for the flight, and next is held back until EndOuterBuildFlight
 * lowers it again.
 */
#include <algorithm>

#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"

namespace PZ {

namespace {

class OuterBuildEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void SetUp() override {
        // A flight whose coroutine was stopped midway would leave this set and block later
        // collecting.
        isFilling = false;
        button->Show(build.isOpen());
        RefreshOuterBuildNotification();
    }

    void Refresh() override { ShowState(build, {"activity"}); }

    void Tell(Next next, PopupFlowType flow) override {
        // A completed build is passed over on PlayedScene alone; on a normal return it may still
        // collect its points.
        if (!build.isOpen() || (flow == PopupFlowType::PlayedScene && build.isCompleted())) return next();
        if (!IsSet(announced))
            return Announce({"activity"}, announced, Common::WindowID::Win_NewOuterBuild, {.onTop = true},
                            next);
        build.uncollectedPoints() > 0 && !IsCovered() ? CollectOuterBuildPoints(next) : next();
    }

    bool IsFilling() const override { return isFilling; }

private:
    static constexpr const char* announced = saveKey::newOuterbuildStart;

    void OnClick() override {
        EasySave::SetInt(announced, 1);
        if (MapRules::HasPacks({"activity"}))
            map.AfterClose(map.Pop(Common::WindowID::Win_OuterBuild),
                           [this] { RefreshOuterBuildNotification(); });
    }

    void RefreshOuterBuildNotification() {
        // The mark depends on what the player can afford, so it is worked out anew after points
        // are banked and after the window closes.
        ui::Show(button->notification, build.isOpen() && !build.isCompleted() && build.canAffordUpgrade());
    }

    /// Banks what the last win has brought, and lets it fly in.
    void CollectOuterBuildPoints(Next onFinished) {
        if (!button->IsActiveAndEnabled() || isFilling) return onFinished();
        // Read before gainPoints(), while the points still count as uncollected. The multiplier is
        // held at 1 or more, because UI_CoinFlight flies count times multiple coins and 0 would
        // give none.
        const UI_CoinFlight::Gain gain{build.uncollectedPoints(), std::max(1, build.multiplier()), false,
                                       inks::Orange.color};
        build.gainPoints();
        RefreshOuterBuildNotification();
        map.FlyCoins(*button, gain);
        isFilling = true;
        map.StartCoroutine(EndOuterBuildFlight(std::move(onFinished)));
    }

    rt::Routine EndOuterBuildFlight(Next onFinished) {
        // The last coin is gone after at most 0.5 + 0.6 = 1.1 seconds and the number after 0.75 +
        // 0.5 = 1.25, so both are over when the next entry speaks.
        co_await rt::Seconds(2);
        isFilling = false;
        onFinished();
    }

    const MapFeatures::OuterBuild& build = features.outerBuild;
    bool isFilling = false;
};

}   // namespace

MadeEntry MakeOuterBuildEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<OuterBuildEntry>(map, button);
}

}   // namespace PZ
