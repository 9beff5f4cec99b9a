/*
 * Turns levels and the final score of the scene into the board at the top, and keeps the boards in
 * the stadium in step. Show sets up both sides, ShowGoal adds the goal just scored, and
 * ShowNewScore catches up with what the next level brings. RunToWhistle lets the clock run to
 * minute 90 and spreads the missing goals over it. Methods that take a level before the goal add
 * that goal themselves. Sides are passed as left or right, and IsHomeMatch tells which is the
 * player's.
 */
#include "game/match/hud/MatchScoreBoard.h"

#include <algorithm>
#include <memory>
#include <ranges>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/stadium/boards/ScoreBoard3D.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiText.h"

namespace PZ {
namespace {

using StadiumBoard::HomeAndGuest, StadiumBoard::IsHomeMatch;

/// The first so many letters of a UTF-8 text.
std::string_view FirstLetters(std::string_view text, int count) {
    // Bytes of the form 10xxxxxx continue a letter and are not counted, so no letter is cut in
    // two. The loop stops at the start of the first letter too many: two letters of "Äbc" are 3
    // bytes. A shorter text comes back whole.
    size_t end = 0;
    for (; end < text.size(); ++end)
        if ((text[end] & 0xC0) != 0x80 && count-- == 0) break;
    return text.substr(0, end);
}

void Punch(rt::Object& label) {
    // A punch still running is brought to its end first, or the new one would start from a swollen
    // scale and leave it behind.
    rt::Tweens::CompleteOf(label);
    rt::PunchScale(label, {0.5f, 0.5f, 0.5f}, 0.2f);
}

/// A nation's own, else three letters of the first word that is more than "FC" and does not give what is
/// `taken`. Where every word does, the last letter is another: Grauhafen against Grandmarais is GRA - GRN.
std::string ShortNameOf(const GameData::Club* club, std::string_view taken = {}) {
    if (!club) return {};
    if (!club->ShortName.empty()) return club->ShortName;
    const std::string name = GameData::GetString(club->NameStr);
    const std::string_view three = FirstLetters(name, 3);
    // In "FC Grauhafen" the word "FC" equals its own first letters and is passed over, so "Gra" is
    // returned. An empty word between two spaces falls out the same way.
    for (const auto part : std::views::split(name, ' ')) {
        const std::string_view word(part.begin(), part.end()), letters = FirstLetters(word, 3);
        if (letters != word && letters != taken) return std::string(letters);
    }
    if (three != taken) return std::string(three);
    // Without a space rfind gives npos, and adding 1 wraps to 0. The extra letter then comes from
    // behind the first three: "Grandmarais" gives "Gr" and "n". With several words it is the first
    // letter of the last one.
    const size_t lastWord = name.rfind(' ') + 1;   // 0: there is one
    const std::string_view other = std::string_view(name).substr(lastWord > 0 ? lastWord : three.size());
    return std::string(FirstLetters(name, 2)) + std::string(FirstLetters(other, 1));
}

}   // namespace

bool MatchScoreBoard::IsAllowed() {
    const auto& context = GameDataEffective::Now();
    const int scene = context.MatchSceneId;
    // A trial or a legendary match does not count as training here, even on a training scene, but
    // the conditions below can still rule it out.
    const bool isTraining = (GameData::IsTraining(scene) || GameData::IsTrainingStar(scene)) &&
                            !GameData::IsTrial(scene) && !context.IsLegendaryMatch;
    return !isTraining && !context.InPvP && !context.PKMode() && !context.Minigame && context.PvPMode == 0;
}

void MatchScoreBoard::Show(const GameData::Level& level, const Colors& own, const Colors& opponent) {
    const auto& context = GameDataEffective::Now();
    const bool isHome = IsHomeMatch();
    const auto [home, guest] = HomeAndGuest(level);
    ShowClock(level);
    const std::string ownName = ShortNameOf(context.MyClub);
    // The own name is made first and passed as taken, so that a derived name differs from it. If
    // both sides are the same club, the names could not tell them apart, and the other becomes the
    // reserves.
    const std::string otherName = context.OppoClub == context.MyClub   // a trial
                                      ? StringLoader::Instance().GetString("hud_reserves")
                                      : ShortNameOf(context.OppoClub, ownName);
    // The own side takes the home score on the left or the guest score on the right; the opponent
    // takes the other.
    ShowSide(isHome, ownName, isHome ? home : guest, own);
    ShowSide(!isHome, otherName, isHome ? guest : home, opponent);
    StadiumBoard::Show(level);
}

void MatchScoreBoard::ShowSide(bool isLeft, std::string_view club, int score, const Colors& colors) {
    const rt::Object& side = *Owner().Find(isLeft ? "left" : "right");
    side.Find("name")->Get<rt::UiText>()->SetText(club);
    // Marks the player's side, whichever side of the board that is.
    side.Find("own")->SetActive(isLeft == IsHomeMatch());
    side.Find(isLeft ? "team00" : "team10")->Get<rt::UiGraphic>()->SetColor(colors[0]);
    side.Find(isLeft ? "team01" : "team11")->Get<rt::UiGraphic>()->SetColor(colors[1]);
    ScoreLabel(isLeft).Get<rt::UiText>()->SetText(std::to_string(score));
}

void MatchScoreBoard::ShowClock(const GameData::Level& level) {
    rt::Object& penalties = *Owner().Find("penalties");
    // Penalties and clock take turns, but both are filled below whichever shows.
    penalties.SetActive(level.IsShootOut());
    Owner().Find("bg_timeboard")->SetActive(!level.IsShootOut());
    const auto [home, guest] = StadiumBoard::PenaltiesOfHomeAndGuest(level);
    penalties.GetBelow<StringID>(true)->SetParam({home, guest});
    TimeLabel().SetText(rt::Format("{0}'", level.Time));
}

rt::UiText& MatchScoreBoard::TimeLabel() const {
    return *Owner().Find("bg_timeboard/time")->Get<rt::UiText>();
}

rt::Object& MatchScoreBoard::ScoreLabel(bool isLeft) const {
    return *Owner().Find(isLeft ? "left/score0" : "right/score1");
}

void MatchScoreBoard::ShowGoal(const GameData::Level& level, bool isOwnSide) {
    const GameData::Level after = level.AfterGoal(isOwnSide);
    ShowClock(after);
    // In a shoot-out the goal counts among the penalties, which ShowClock has just renewed, so the
    // score stays as it is.
    if (level.IsShootOut()) return Punch(*Owner().Find("penalties"));
    // Away, the own goal goes to the right, since true == false picks not left; the opponent's
    // goes to the left.
    ShowScore(isOwnSide == IsHomeMatch(), isOwnSide ? after.MyScore : after.OppoScore);
}

void MatchScoreBoard::ShowNewScore(const GameData::Level& level) {
    const auto [home, guest] = HomeAndGuest(level);
    // Compares with the text on the board, so a side that has not scored keeps still.
    for (const auto& [isLeft, score] : {std::pair(true, home), {false, guest}})
        if (ScoreLabel(isLeft).Get<rt::UiText>()->Text() != std::to_string(score)) ShowScore(isLeft, score);
    StadiumBoard::Show(level);
}

void MatchScoreBoard::ShowScore(bool isLeft, int score) {
    rt::Object& label = ScoreLabel(isLeft);
    // In PK mode the text is left alone and just the punch plays.
    if (!GameDataEffective::Now().PKMode()) label.Get<rt::UiText>()->SetText(std::to_string(score));
    Punch(label);
}

static constexpr int fullTime = 90;

/// Else the match has no clock, or that stands at its end already.
static bool HasTimeAfterGoal(const GameData::Level& level) {
    // The goal itself takes one minute: from 88 the clock would stand at 89 and can run on, from
    // 89 there is nothing left. The scene is tested here, so callers may use it once this is true.
    return MatchScoreBoard::IsAllowed() && GameDataEffective::Now().Scene && level.Time >= 0 &&
           level.Time + 1 < fullTime;
}

bool MatchScoreBoard::OthersScoreAfter(const GameData::Level& level) {
    const auto& scene = GameDataEffective::Now().Scene;
    // The scene holds the final score, the level the one before the goal, hence the + 1 on the own
    // side. From 1:0 a final 2:0 means no more goals, 3:0 means one.
    return HasTimeAfterGoal(level) &&
           (scene->MyScore > level.MyScore + 1 || scene->OppoScore > level.OppoScore);
}

void MatchScoreBoard::RunToWhistle(const GameData::Level& level, rt::Delegate<> othersScored) {
    constexpr float seconds = 1.8f, pause = 0.3f, isRead = 2;
    const auto& scene = GameDataEffective::Now().Scene;
    const auto goal = static_cast<float>(level.Time + 1);
    // Has to come before the scene is read below, as there may be none.
    if (!HasTimeAfterGoal(level)) return;
    struct Side {
        bool isLeft;
        int shown, last;
        bool IsComplete() const { return shown >= last; }
    };
    // Shared, since the callback outlives this call and its counts must last from frame to frame.
    // The own side starts with the goal that was just shown.
    const auto sides = std::make_shared<std::array<Side, 2>>(
        std::array{Side{IsHomeMatch(), level.MyScore + 1, scene->MyScore},
                   Side{!IsHomeMatch(), level.OppoScore, scene->OppoScore}});
    const auto show = [this, goal, sides, othersScored](float minute) {
        TimeLabel().SetText(rt::Format("{0}'", static_cast<int>(minute)));
        StadiumBoard::ShowMinute(static_cast<int>(minute));
        for (Side& side : *sides) {
            // Splits the time left by the goals still missing plus one, anew after each goal. With
            // the goal at minute 60 and two missing, the first comes at 60 + 30/3 = 70, the second
            // at 60 + 30/2 = 75, so a side is done by half of the rest.
            const float step = (fullTime - goal) / static_cast<float>(side.last - side.shown + 1);
            if (side.IsComplete() || minute < goal + step) continue;
            ShowScore(side.isLeft, ++side.shown);
            side.isLeft ? ScoreBoard3D::SetHomeScore(side.shown) : ScoreBoard3D::SetGuestScore(side.shown);
            CrowdVoice::OnUnseenGoal(side.isLeft == IsHomeMatch());
            // Reached just after a goal was added, so it fires once, with the last one, and not at
            // all when no goal is missing.
            if (std::ranges::all_of(*sides, &Side::IsComplete)) othersScored();
        }
    };
    // IsRunning follows this tween, so the pause at the end counts as running too; it is 2 s if
    // goals came in, else 0.3 s.
    clock = rt::Sequence()
                .AppendPause(pause)
                .Append(rt::AnimateNumber(this, goal, fullTime, seconds, show).SetEase(rt::Ease::Linear))
                .AppendPause(OthersScoreAfter(level) ? isRead : pause)
                .SetTarget(*this);
}

void MatchScoreBoard::TweenScoreBoard(bool moveIn, rt::Delegate<> moveInCallback) {
    constexpr float aside = 500;
    const auto place = [this](float x) {
        rt::UiBox& box = rt::UiBox::Of(Owner());
        box.SetAnchoredPosition({x, box.AnchoredPosition().y});
    };
    // An older slide is finished first, as both would move the same box.
    s.Complete();
    rt::Sequence slide;
    if (moveIn) {
        slide.Append(rt::AnimateNumber(this, 0, aside, 0.4f, place).SetEase(rt::Ease::OutExpo));
        slide.AppendCallback(moveInCallback);
    } else {
        // Without moveIn the board jumps aside at once and moveInCallback is not called. It comes
        // back after 0.5 + 1.7 s.
        place(aside);
        slide.AppendPause(0.5f);
    }
    slide.AppendPause(1.7f).Append(rt::AnimateNumber(this, aside, 0, 0.4f, place).SetEase(rt::Ease::InExpo));
    s = slide.SetTarget(*this);
}

}   // namespace PZ
