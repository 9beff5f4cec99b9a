/*
 * Gathers the readable sentences of the active canvases every sixth frame and writes down those
 * that have newly appeared. Each record holds the line, its kind and the moment of the match, with
 * tabs between them. Lines of the log take a shorter way: Read cuts out an id, looks up its text
 * and notes it at once. Both ways end in Note, which asks Moment for the state of the match and
 * hands it the scorers that NoteScorer keeps up to date in each frame.
 */
#include "tools/robot/Lines.h"

#include <algorithm>
#include <array>
#include <set>
#include <string_view>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/core/Text.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

/// It ends like a sentence, or has more words than a name or a button.
bool IsLine(const std::string& text) {
    constexpr std::array<std::string_view, 7> ends{".", "!", "?", "。", "！", "？", "؟"};
    constexpr int spaces = 3;
    // Three spaces make four words, so "Kick off" is left out, while "Goal!" passes by its ending.
    return std::ranges::count(text, ' ') >= spaces ||
           std::ranges::any_of(ends, [&](std::string_view end) { return text.ends_with(end); });
}

// An inactive object ends its whole branch. Alpha is multiplied on the way down: a label of 0.8 in
// a group of 0.7 comes to 0.56 and is not readable. The set keeps a text that several labels show
// only once.
void Collect(const rt::Object& object, float alpha, std::set<std::string>& lines) {
    constexpr float readable = 0.6f;
    if (!object.IsActive()) return;
    if (const auto* group = object.Get<rt::UiGroup>(); group && group->IsEnabled()) alpha *= group->alpha;
    if (const auto* label = object.Get<rt::UiText>();
        label && label->IsEnabled() && label->Alpha() * alpha >= readable && IsLine(label->Text()))
        lines.insert(label->Text());
    for (const rt::Object* child : object.Children()) Collect(*child, alpha, lines);
}

std::string WithoutNames(std::string text) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const auto blank = [&text](const std::string& name, const char* placeholder) {
        if (!name.empty()) text = rt::Replace(text, name, placeholder);
    };
    blank(PlayerSetting::HeroName(), "{h}");
    for (const auto& [club, ofClub, ofNation] :
         {std::tuple(match.MyClub, "{mt}", "{mn}"), std::tuple(match.OppoClub, "{ot}", "{on}")}) {
        if (!club) continue;
        blank(PZ::GameData::GetString(club->NameStr), ofClub);
        blank(PZ::GameData::GetNationName(club->Nation), ofNation);
    }
    // Tabs part the fields of a record and line breaks the records, so neither may stay in the
    // text.
    return rt::Replace(rt::Replace(text, "\n", " "), "\t", " ");
}

std::string_view KindOf(PZ::GameData::MatchType type) {
    using PZ::GameData::MatchType;
    constexpr std::string_view names[] = {MATCH_TYPES(ENUM_TEXT)};
    // Holds only while prize_goldenglobe is the first value and the others follow without gaps, in
    // the order of MATCH_TYPES.
    return names[static_cast<int>(type) - static_cast<int>(MatchType::prize_goldenglobe)];
}

/// Who can be seen, and where the ball is.
std::string OnPitch(const PZ::Match& match) {
    constexpr float atFoot = 2.5f;   // m
    const rt::Vec3 ball = match.GetBallPos(), goal{Court::pitchHalfW, 0, 0};
    std::array<int, PZ::Match::teamCount> seen{};
    int defenders = 0;
    // Starting at the limit rather than at infinity leaves "nobody" as the holder when no man is
    // within 2.5 m.
    float nearest = atFoot;
    std::string holder = "nobody";
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
            const auto* man = match.GetPlayer(team, slot);
            const PZ::PlayerInfo* info = match.GetPlayerInfo(team, slot);
            if (!man || !info || !man->Owner().IsActive()) continue;
            const rt::Vec3 place = man->Place().Position();
            // The hero is not counted among the mates seen, though he can be the holder of the
            // ball.
            seen[static_cast<size_t>(team)] += !info->IsHero && IsInPicture(place, 0);
            // The goal lies at positive x, so an opponent with a larger x than the ball stands on
            // its far side.
            defenders += team == 1 && place.x > ball.x;
            const float away = Length(place - ball);
            if (away >= nearest) continue;
            nearest = away;
            holder = info->IsHero ? "the hero" : team == 0 ? "a mate" : "an opponent";
        }
    return rt::Format(
        "{0:F0} m to the goal, {1} has the ball, {2} mates and {3} opponents seen, {4} defend; hint: {5}",
        Length(goal - ball), holder, seen[0], seen[1], defenders,
        match.ballDestInput->HintsShot() ? "shot" : "pass");
}

std::string Moment(const std::map<int, std::string>& scorers) {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    if (!context.Scene) return "no match";
    const PZ::GameData::Scene& scene = *context.Scene;
    // The first flag that is set gives the kind; the type of the scene counts only when none is.
    const std::string_view kind = context.InPvP              ? "duel"
                                  : context.DailyChallenge   ? "daily challenge"
                                  : context.InInstance       ? "champion road"
                                  : context.Minigame         ? "minigame"
                                  : context.IsLegendaryMatch ? "legendary"
                                                             : KindOf(scene.MatchType);
    const PZ::Match* match = PZ::Match::GetMatch();
    std::string told = rt::Format("match {0}, {1} {2}, ends {3}-{4}", scene.Id, kind,
                                  scene.IsNeutral ? "on neutral ground"
                                  : scene.IsHome  ? "at home"
                                                  : "away",
                                  scene.MyScore, scene.OppoScore);
    const PZ::GameData::Level* level = match ? PZ::MatchLevels::CurrentLevel() : nullptr;
    if (!level) return told;
    told += rt::Format("; level {0}, {1}', {2}-{3}, scored:{4}", level->Id, level->Time, level->MyScore,
                       level->OppoScore, scorers.empty() ? " nobody" : "");
    for (const auto& [index, who] : scorers) told += who;
    if (PZ::PitchcraftCamera::Instance()) told += "; " + OnPitch(*match);
    return told;
}

}   // namespace

void Lines::Watch() {
    // Must stand before the early return, so that it runs in every frame and not in one of six.
    NoteScorer();
    constexpr int spacing = 6, forgotten = 120;   // frames
    if (++frame % spacing != 0) return;
    std::set<std::string> lines;
    for (const rt::Canvas* canvas : rt::Canvas::All())
        if (canvas->Owner().IsActiveInScene()) Collect(canvas->Owner(), 1, lines);
    for (const std::string& line : lines) {
        const auto [known, isNew] = seen.try_emplace(line, frame);
        // The frame is renewed at each sight, so a line that stays is noted once. Last seen in
        // frame 600, it is not noted again in frame 720, but it is in frame 726. A new line has
        // just been entered with this frame, which makes the difference 0; that is why isNew is
        // asked too.
        const int before = std::exchange(known->second, frame);
        if (isNew || frame - before > forgotten) Note(WithoutNames(line), "said");
    }
}

/// By levels: one that is played again has none, nor have those after it.
void Lines::NoteScorer() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match) return;
    const int level = PZ::MatchLevels::LevelIndex();
    // The entry of the current level is dropped and set again in each frame. If levels 1, 2 and 3
    // have scorers and level 2 is played again, only that of level 1 stays.
    scorers.erase(scorers.lower_bound(level), scorers.end());
    if (match->LastScorePlayerId >= 0)
        scorers[level] = match->LastScoreTeamId != 0                         ? " other"
                         : match->LastScorePlayerId == match->HeroDatabaseId ? " hero"
                                                                             : " mate";
}

void Lines::Read(std::string_view log) {
    // The id runs from behind the space to the last colon: "[1] Plot_7:0.5" gives "Plot_7". A log
    // line without these marks is passed over.
    const size_t id = log.find(" Plot_"), end = log.rfind(':');
    if (log.starts_with('[') && id != log.npos && end != log.npos && end > id)
        Note(PZ::GameData::GetString(std::string(log.substr(id + 1, end - id - 1))), "or");
}

void Lines::Note(const std::string& line, const char* kind) {
    notes << line << '\t' << kind << '\t' << Moment(scorers)
          << std::endl;   // long runs are read while they go on
}

}   // namespace robot
