/*
 * Runs the daily challenge on the career map: picks one of several looks, shows its state, tells
 * its start and end, and opens its match. SetUp chooses the look and asks for yesterday's scores,
 * and Refresh then works on that look while it is shown. A routine started in the constructor
 * keeps asking for today's camp scores; the answers land in Utils::Camps(), which Refresh reads
 * for the bar. Taps and Tell lead through the same two functions, one for the announcement and one
 * for the match window. Save keys hold what has been seen and announced between runs.
 */
#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchSetup.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {

namespace {

// Days follow the network clock, so the entry and the score requests change over at that clock's
// midnight, not at the device's.
std::chrono::sys_days Today() {
    return std::chrono::floor<std::chrono::days>(Utils::NetworkNow());
}

// Splits the packed number by its decimal places: the last two digits are the day, the two before
// them the month, the rest the year. Months and days are padded to two digits.
std::string CampDate(std::chrono::sys_days day) {
    const int number = Utils::ToDateNumber(day);
    return rt::Format("{0:D4}-{1:D2}-{2:D2}", number / 10000, number / 100 % 100, number % 100);
}

/// The daily challenge. Its entry has a look for each theme.
class DailyEntry : public MapEntry {
public:
    // The base takes the first look before `all` is moved into `looks`; bases are initialised
    // before members, so the order holds. An empty vector throws at `at(0)`.
    DailyEntry(UI_LevelTour& map, std::vector<rt::Ref<UI_MapEntry>> all)
        : MapEntry(map, all.at(0)), looks(std::move(all)) {
        // Starts at 1 because the base constructor has already hooked up the click of look 0; from
        // 0, one tap there would run OnClick twice.
        for (size_t look = 1; look < looks.size(); ++look)
            looks[look]->Clicked().Add(&map, [this] { OnClick(); });
        campScores = rt::StartRoutine(RequestCampScore());
    }
    // The routine uses `this` and does not end by itself, so it must be stopped before the entry
    // goes.
    ~DailyEntry() override { campScores.Stop(); }

    void SetUp() override {
        RequestPKRecord();
        const int theme = static_cast<int>(ABTest::DailyChallengeUIPlan());
        // Themes 3 to 6 take looks 1 to 4, so theme 5 gives look 3; every other theme falls back
        // to look 0. Fewer looks than the theme needs throws here.
        button = looks.at(static_cast<size_t>(theme >= 3 && theme <= 6 ? theme - 2 : 0));
        // Hides all looks first, as the theme may differ from that of the last return. When the
        // challenge is closed or played through, the return below leaves them hidden, and Refresh
        // then does nothing.
        ui::Show(looks, false);
        if (!features.daily.isOpen() ||
            ABTest::DailyChallengeProgress() >= std::ssize(GameData::GetDailyScenes()))
            return;
        button->Show(true);
        const int today = Utils::ToDateNumber(Today());
        // Date numbers grow with the days, so a plain comparison tells whether the last look was
        // on an earlier day. A save without the key reads 0 and shows the mark.
        ui::Show(button->notification, today > EasySave::GetInt(seenOn, 0));
        ui::Show(button->notPlayed, today > EasySave::GetInt(saveKey::lastDailyChallengeFinishDate, 0));
        if (ABTest::DailyChallengePK()) ShowSides();
    }

    void Refresh() override {
        if (!button->IsShown()) return;
        // In the usual look it has no end that is worth telling.
        const bool isUsual = ABTest::DailyChallengeUIPlan() == ThemeManager::Theme::DailyChallenge;
        ui::Show(ui::ParentOf(button->title), !isUsual);
        if (!isUsual) button->ShowRemain(features.daily.remain());
        const Utils::CampScores& camps = Utils::Camps();
        const auto first = static_cast<float>(camps.CampAScore),
                   second = static_cast<float>(camps.CampBScore);
        ui::Show(ui::ParentOf(button->trough), ABTest::DailyChallengePK());
        // Equal scores, two zeros among them, leave the bar as it is, which also avoids dividing
        // by zero. With 300 to 100 the share is 0.75 before BarFill; the clamp then keeps both
        // colours visible however one-sided the day is.
        if (first != second && first + second > 0)
            button->progress->fillAmount =
                std::clamp(UI_MapEntry::BarFill(first / (first + second)), 0.26f, 0.74f);
        button->ShowLoading({"activity", "activityscene"});
    }

    // After the end, the closing news comes only if the start was announced and the end was not.
    // While the challenge is open, a player who has just finished it or has coins to collect gets
    // the match window first; with packs missing, `next` is dropped and the entries behind wait.
    void Tell(Next next, PopupFlowType flow) override {
        if (!features.daily.isOpen())
            return IsSet(saveKey::newActivityStart) && !IsSet(saveKey::newActivityEnd) ? TellNews(false, next)
                                                                                       : next();
        if (flow == PopupFlowType::Normal && !IsCovered() &&
            (GameDataEffective::Now().DailyChallengeJustFinished ||
             IsSet(saveKey::dailyChallengeUncollectCoins))) {
            if (MapRules::AreLoaded({"activity", "activityscene"})) ShowDailyChallengeMatchInfo(next);
            return;
        }
        DailyFlags::CanPopDCNewActivity() ? TellNews(true, next) : next();
    }

private:
    static constexpr const char* seenOn = "daily_challenge_notification";

    /// The camps' bar has the colours of today's two sides, the home side's on the left.
    void ShowSides() {
        try {
            const GameDataEffective match =
                MatchSetup::ForDailyChallenge(GameDataEffective::Now(), false, -1, false);
            auto [home, away] =
                TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false);
            // The pair stands in the order of the arguments, the player's team first. In an away
            // scene the opponent is the home side, so the two change places before the colours are
            // set.
            if (!match.Scene->IsHome) std::swap(home, away);
            button->progress->SetColor(TeamAvatarHelper::GetTeamCoatShortColor(home).first);
            button->trough->SetColor(TeamAvatarHelper::GetTeamCoatShortColor(away).first);
        } catch (const MatchSetup::Missing& missing) {
            // A match that cannot be set up costs the entry its colours, not its place on the map.
            rt::Log::Error("the daily challenge has no colours: {0}", missing.what());
        }
    }

    void OnClick() override {
        if (!MapRules::HasPacks({"activity"})) {
            // HasPacks has already opened its window. Offline, the mark is cleared for today;
            // online it stays, since the packs can still come.
            if (!MapRules::IsOnline()) NoteSeen();
            return;
        }
        // A true answer means that the notice is already open, so nothing else may open on top of
        // it.
        if (MapRules::TellsNoInternet(1)) return;
        ui::Show(button->notification, false);
        EventLog::LogEvent("daily_challenge_click1");
        EasySave::SetInt(saveKey::clickedDc, 1);
        if (ABTest::DailyChallengeWindowDelay() && DailyFlags::CanPopDCNewActivity())
            PopupNewActivity(true, {});
        else
            ShowDailyChallengeMatchInfo({});
    }

    // Stores the day and not a mere flag, so that SetUp shows the mark again on the next day.
    void NoteSeen() {
        ui::Show(button->notification, false);
        EasySave::SetInt(seenOn, Utils::ToDateNumber(Today()));
    }

    // When the map may not announce, the turn passes on at once and no key is written, so the news
    // can still come at a later return.
    void TellNews(bool start, Next afterClose) {
        map.MayAnnounce() ? PopupNewActivity(start, std::move(afterClose)) : afterClose();
    }

    /// It counts as announced also when nothing can be shown.
    void PopupNewActivity(bool start, Next afterClose) {
        // The two keys are written as opposites: a start gives 1 and 0, an end 0 and 1. After an
        // end, Tell's test for closing news fails, so it is told once.
        EasySave::SetInt(saveKey::newActivityStart, start);
        EasySave::SetInt(saveKey::newActivityEnd, !start);
        const Calendar calendar = Calendar::DailyChallenge();
        if (calendar.start == std::chrono::sys_days{} || !MapRules::AreLoaded({"activity", "activityscene"}))
            return;
        GameData::ReloadLevels();
        // An end more than three days old is no longer news. The keys are already written, so it
        // does not come up again at the next return.
        if (!start && Utils::NetworkNow() - calendar.end > std::chrono::hours(72)) return;
        Common::WindowBase* window =
            map.Announce(Common::WindowID::Win_NewActivity1, {.parameter = start, .onTop = true});
        const rt::Delegate<> showMatch(&map, [this, afterClose] { ShowDailyChallengeMatchInfo(afterClose); });
        // The feature gets copies of both steps for the window's buttons. If no window opened or
        // the feature does not know it, the map itself takes on the next step.
        if (!window || !features.daily.setUpAnnouncement(*window, afterClose, showMatch))
            map.AfterClose(window, std::move(afterClose));
    }

    // Reloads the levels and notes the day before the match is set up, so the mark goes even if
    // the set-up fails. Each way out hands on `afterDC`: to the window as its parameter, or to the
    // map.
    void ShowDailyChallengeMatchInfo(Next afterDC) {
        GameData::ReloadLevels();
        NoteSeen();
        if (!GameDataEffective::SetupForDailyChallenge(false, -1, false))
            return map.AfterClose(nullptr, afterDC);
        SoundEffect::Instance().Play(SoundID::LevelStartPopup);
        Common::WindowBase* window =
            map.Pop(UI_LevelTour::Win_MatchInfo,
                    {.parameter = afterDC ? rt::Delegate<>(&map, afterDC) : rt::Delegate<>()});
        // The cast gives null for a missing window as well as for one of another type, so one
        // branch covers both.
        if (auto* poster = dynamic_cast<::Win_MatchInfo*>(window))
            poster->OnStartMatch.Add(&map, &UI_LevelTour::StartMatch);
        else
            map.AfterClose(nullptr, afterDC);
    }

    // The camps: two sides between which the players' goals of a day decide

    bool IsCampMatchOn() const {
        return features.daily.isOpen() && ABTest::DailyChallengePK() &&
               Utils::NetworkTime() != std::chrono::sys_seconds{};
    }

    /// It goes on during the challenge itself, whose result shows the score.
    rt::Routine RequestCampScore() {
        // Has no end of its own; the destructor stops it. The wait follows each check whether or
        // not a request went out, so scores are asked for at most once in ten minutes.
        for (;;) {
            co_await rt::NextFrame();
            if ((map.IsActiveAndEnabled() || GameDataEffective::Now().DailyChallenge) && IsCampMatchOn())
                Utils::QueryFactionScore(CampDate(Today()), [](int first, int second) {
                    Utils::Camps().CampAScore = first;
                    Utils::Camps().CampBScore = second;
                });
            co_await rt::Seconds(600);
        }
    }

    void RequestPKRecord() const {
        const std::vector<GameData::Scene>& scenes = GameData::GetDailyScenes();
        // The test for empty scenes also guards the clamp below, whose upper bound would otherwise
        // be -1.
        if (!IsCampMatchOn() || scenes.empty()) return;
        const int day = ABTest::DailyChallengeProgress();
        // On the first day there is no yesterday to ask for. With equal scores, `PreviousWinner`
        // becomes true.
        if (day > 0)
            Utils::QueryFactionScore(CampDate(Today() - std::chrono::days(1)), [](int first, int second) {
                Utils::Camps().PreviousWinner = second >= first;
                Utils::Camps().PreviousScore = std::max(first, second);
            });
        if (ABTest::DailyChallengePKRecord() != 1 || !Utils::Camps().PreviousPKResult.empty()) return;
        // SetUp calls this before it checks whether the challenge is played through, so the
        // progress can equal the number of scenes; the clamp then takes the last one.
        const int season =
            scenes[static_cast<size_t>(std::clamp<int64_t>(day, 0, std::ssize(scenes) - 1))].SeasonId;
        // The search finds at least the scene whose season was just read, so its result can be
        // used unchecked. Ids count from 1: a season that begins with Id 8 starts 7 days after the
        // calendar's start.
        const int first = std::ranges::find(scenes, season, &GameData::Scene::SeasonId)->Id;
        Utils::QueryFactionRangeScore(
            CampDate(Calendar::DailyChallenge().start + std::chrono::days(first - 1)));
    }

    std::vector<rt::Ref<UI_MapEntry>> looks;   // the usual one, then the themes 3 to 6
    rt::RoutineHandle campScores;
};

}   // namespace

MadeEntry MakeDailyEntry(UI_LevelTour& map, std::vector<rt::Ref<UI_MapEntry>> looks) {
    return std::make_unique<DailyEntry>(map, std::move(looks));
}

}   // namespace PZ
