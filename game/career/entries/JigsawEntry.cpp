/*
 * Shows progress towards the next jigsaw prize and flies in the coins of the last win. Two save
 * values carry the state: coins already counted and coins still uncollected. Tell announces a new
 * jigsaw first, then starts the flight; FillJigsaw moves the bar and either counts the coins
 * itself or, when they reach a prize, leaves them to the jigsaw window. `isFilling` is up from the
 * start of the flight until the coins are counted or that window is done.
 */
#include <algorithm>

#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "runtime/tween/Tween.h"

namespace PZ {

namespace {

class JigsawEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void SetUp() override {
        // A fill that was cut short would leave the flag up, and IncreaseJigsawProgress would then
        // refuse every later flight.
        isFilling = false;
        button->Show(jigsaw.isOpen());
        // Must follow Show, as a hidden button is not refreshed. Uncollected coins are left out,
        // so that the bar can still rise when they fly in.
        RefreshJigsawItem(false);
    }

    void Refresh() override { ShowState(jigsaw, {"activity"}); }

    /// Coins fly in at every return, also when something else is announced: those of several wins would be
    /// cut to those of one.
    void Tell(Next next, PopupFlowType flow) override {
        // Once the counted coins reach the last prize, there is nothing more to tell.
        if (!jigsaw.isOpen() || EasySave::GetInt(saveKey::jigsawActivityCoins, 0) >= jigsaw.complete())
            return next();
        if (!IsSet(announced) && map.MayAnnounce()) {
            const rt::Delegate<> show(&map, [this] { ShowJigsawActivity(OpenedBy::Announcement, {}); });
            return Announce(
                {"activity"}, announced, Common::WindowID::Win_JigsawNewActivity, {.parameter = show},
                [this, next, flow] {
                    // If the player went on from the announcement to the jigsaw window, that
                    // window takes over. Otherwise Tell runs again for the coins; Announce has set
                    // the key by then, so it does not announce twice.
                    if (!Common::ViewManager::Instance().IsWindowOpen(Common::WindowID::Win_JigsawActivity))
                        Tell(next, flow);
                });
        }
        IsSet(saveKey::jigsawActivityUncollectCoins) && !IsCovered() ? IncreaseJigsawProgress() : next();
    }

    bool IsFilling() const override { return isFilling; }

private:
    // Passed on as 0, 1 and 2, so the order must stay.
    enum class OpenedBy { Prize, Tap, Announcement };   // as the window counts them
    static constexpr const char* announced = saveKey::newJigsawActivityStart;

    void OnClick() override {
        if (MapRules::HasPacks({"activity"})) ShowJigsawActivity(OpenedBy::Tap, {});
        ui::Show(button->notification, false);
    }

    void ShowJigsawActivity(OpenedBy openType, Next afterJigsaw) {
        Common::WindowBase* window = map.Pop(Common::WindowID::Win_JigsawActivity);
        if (window)
            jigsaw.setUpWindow(*window, static_cast<int>(openType),
                               rt::Delegate<>(&map, &UI_LevelTour::OpenNextMatch));
        // Also runs the caller's step, if there is one; a tap and the announcement give none.
        map.AfterClose(window, [this, afterJigsaw] {
            RefreshJigsawItem(false);   // it has counted coins in
            if (afterJigsaw) afterJigsaw();
        });
    }

    // Measures from the last prize to the next: with prizes at 10 and 30, 15 coins give 5 / 20 =
    // 0.25 before BarFill. Without a further prize the span is 0 and the bar is full.
    float CalcJigsawProgress(int coins) const {
        const int from = jigsaw.lastCollected(), span = jigsaw.collecting() - from;
        return UI_MapEntry::BarFill(span > 0 ? static_cast<float>(coins - from) / static_cast<float>(span)
                                             : 1);
    }

    // With `upgrade` the uncollected coins count too, as when a prize has been reached and the
    // window has yet to take them.
    void RefreshJigsawItem(bool upgrade) {
        if (!button->IsShown()) return;
        button->progress->fillAmount =
            CalcJigsawProgress(EasySave::GetInt(saveKey::jigsawActivityCoins, 0) +
                               (upgrade ? EasySave::GetInt(saveKey::jigsawActivityUncollectCoins, 0) : 0));
    }

    /// Banks what the last win has brought, and lets it fly in.
    void IncreaseJigsawProgress() {
        if (!button->IsActiveAndEnabled() || isFilling) return;
        const bool isMultiplied = EasySave::GetInt(saveKey::jigsawMultipled, 0) == 1;   // sic
        const int stored = EasySave::GetInt(saveKey::jigsawActivityUncollectCoins, 0),
                  won = isMultiplied ? stored : std::clamp(stored, 0, 4);
        int multiple = 1;
        // The streak's factor is applied once and the product is saved with a flag. With 3 coins
        // and a factor of 2, 6 is stored; if the flight is cut short, the next one takes the 6 as
        // it stands, with factor 1. Raw coins are held to 0 to 4 first.
        if (!isMultiplied) {
            const GameDataEffective& context = GameDataEffective::Now();
            multiple =
                context.WinningStreakMulitples.at(static_cast<size_t>(context.WinningStreakMulitpleIndex()));
            EasySave::SetInt(saveKey::jigsawActivityUncollectCoins, won * multiple);
            EasySave::SetInt(saveKey::jigsawMultipled, 1);
        }
        map.FlyCoins(*button, {won, multiple, ABTest::JigsawSkipAnimation(), inks::Sun.color});
        isFilling = true;
        // Passes the new total and the gain: 12 counted coins and 3 won at factor 2 give 18 and 6.
        map.StartCoroutine(
            FillJigsaw(EasySave::GetInt(saveKey::jigsawActivityCoins, 0) + won * multiple, won * multiple));
    }

    /// Coins that reach a prize stay uncollected: the window takes them.
    rt::Routine FillJigsaw(int coins, int gained) {
        const bool isQuick = ABTest::JigsawSkipAnimation(), isPrize = coins >= jigsaw.collecting();
        // A fifth of a second for each coin, at most one second: 3 coins take 0.6, 5 or more take
        // 1.
        const float fillTime = std::clamp(static_cast<float>(gained) * 0.2f, 0.f, 1.f);
        const rt::Ref<rt::UiImage> bar = button->progress;
        if (!isQuick) co_await rt::Seconds(0.1f);
        // The callback holds its own reference to the bar, as the animation runs beside this
        // routine; the wait below lasts just as long.
        rt::AnimateNumber(bar.Get(), bar->fillAmount, CalcJigsawProgress(coins), fillTime,
                          [bar](float fill) { bar->fillAmount = fill; });
        co_await rt::Seconds(fillTime);
        if (auto* burst = button->Owner().GetBelow<UI_Confetti>(true); burst && isPrize) burst->Play();
        const float rest = isPrize && !isQuick ? 0.6f : 0.3f;
        co_await rt::Seconds(rest);

        if (isPrize) {
            // The save stays untouched here, and the flag comes down when the window is done.
            // Until then the bar shows the uncollected coins as well.
            ShowJigsawActivity(OpenedBy::Prize, [this] { isFilling = false; });
            RefreshJigsawItem(true);
            co_return;
        }
        // Written only after the flight: if it breaks off earlier, the coins are still uncollected
        // and fly again at a later return.
        EasySave::SetInt(saveKey::jigsawActivityCoins, coins);
        EasySave::SetInt(saveKey::jigsawActivityUncollectCoins, 0);
        isFilling = false;
    }

    const MapFeatures::Jigsaw& jigsaw = features.jigsaw;
    bool isFilling = false;
};

}   // namespace

MadeEntry MakeJigsawEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<JigsawEntry>(map, button);
}

}   // namespace PZ
