/*
 * Chooses the cutscene after a goal, and the mood in which the men run until it begins. Choose()
 * builds lists of candidates, the best fitting first, by occasion or by mood. It strikes out what
 * does not suit the scorer or the stands, then lets LongUnseen() pick from the first list that
 * still offers something. NoteShown() puts the pick into the save, where ShownBefore() finds it at
 * the next goal. A scene and a current level must be set before.
 */
#include "game/match/show/CelebrationChoice.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <map>

#include "game/foundation/data/TableRow.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/stadium/stands/Crowd.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

using GameData::Celebration;
using Candidates = std::vector<const Celebration*>;
using Occasion = GameData::CelebrationNewType;

/// Timelines of the last goals, the latest first. They lie in the save: who comes back sees another, too.
constexpr std::string_view shownKey = "celebrations_shown";

/// Where the camera of a shot stands on the pitch, and the way it looks.
struct Sight {
    rt::Vec3 eye, way;
};
using Sights = std::multimap<std::string, Sight>;   // by timeline
rt::Static<Sights> readSights;

const Sights& AllSights() {
    // Read at the first question and then kept. The columns are timeline, x, z and the angle about
    // the vertical; a timeline with several shots has several rows.
    if (readSights->empty())
        for (const Common::Util::TableRow row : Common::Util::TableFile("celebration_sights.csv"))
            readSights->emplace(row.Text(0),
                                Sight{{row.NeedFloat(1), 0, row.NeedFloat(2)},
                                      rt::Quat::Euler(0, row.NeedFloat(3), 0) * rt::Vec3{0, 0, 1}});
    return *readSights;
}

/// At home nobody cheers before the guests' fans.
bool HasGuestsBehind(const Celebration& one, rt::Vec3 scorer) {
    const Crowd* crowd = Crowd::Instance();
    if (!crowd || !MatchDay::IsHome()) return false;
    // A mirrored cutscene is flipped across the pitch, so both the eye and its way change the sign
    // of z. One shot towards the guests is enough to rule it out; a timeline without rows passes.
    const rt::Vec3 side{1, 1, CelebrationChoice::IsMirrored(one, scorer) ? -1.f : 1.f};
    const auto [first, end] = AllSights().equal_range(one.Timeline);
    return std::any_of(first, end, [&](const Sights::value_type& shot) {
        return crowd->SideBehind(shot.second.eye * side, shot.second.way * side) == Crowd::Away;
    });
}

std::vector<std::string> ShownBefore() {
    return rt::Split(EasySave::GetString(shownKey, ""), '|');
}

void NoteShown(const std::string& timeline, std::vector<std::string> before) {
    constexpr size_t remembered = 40;
    // Taken out first, so that a name stands in the list only once: b, a, c becomes a, b, c when a
    // is shown. Beyond forty names the oldest falls out.
    std::erase(before, timeline);
    before.insert(before.begin(), timeline);
    before.resize(std::min(before.size(), remembered));
    std::string all = before[0];
    for (size_t place = 1; place < before.size(); ++place) all += "|" + before[place];
    EasySave::SetString(shownKey, all);
}

/// Any of those that were not seen for longest. None while each was among the last `pause`.
const Celebration* LongUnseen(Candidates candidates, const std::vector<std::string>& shown, int pause) {
    const auto since = [&](const Celebration* one) {
        // The place is 0 for the latest goal's timeline. One that is not in the list counts as
        // older than all that are.
        const auto found = std::ranges::find(shown, one->Timeline);
        return found == shown.end() ? std::numeric_limits<ptrdiff_t>::max() : found - shown.begin();
    };
    // A pause of 5 strikes out places 0 to 4, and a pause of 0 none.
    std::erase_if(candidates, [&](const Celebration* one) { return since(one) < pause; });
    if (candidates.empty()) return nullptr;
    std::ranges::sort(candidates, std::greater(), since);
    // With the longest unseen first, the middle one sets the bar: places 30, 20, 9 and 6 give 20,
    // and the first two remain. Those equal to the bar stay too, so the pick is among at least
    // half of the list.
    const auto least = since(candidates[(candidates.size() - 1) / 2]);
    std::erase_if(candidates, [&](const Celebration* one) { return since(one) < least; });
    return rt::Random::Shared().Pick(candidates);
}

bool IsLastLevel() {
    return MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex();
}

/// A side that is still not ahead may hurry back; one that loses in the end has little to cheer.
EngineMessages::CelebrationType MoodOfGoal() {
    const GameData::Scene& scene = *GameDataEffective::Now().Scene;
    if (IsLastLevel())
        return scene.MyScore < scene.OppoScore ? EngineMessages::Unexcited : EngineMessages::Excited;
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    // The level tells the score before this goal, hence the + 1: from 0-1 it becomes 1-1, which is
    // still no lead.
    const bool hurries = level.MyScore + 1 <= level.OppoScore && rt::Random::Shared().Int(0, 2) == 1;
    return hurries ? EngineMessages::Hasty : EngineMessages::Excited;
}

/// An equaliser, or the lead after having been behind.
bool TurnsMatch(const GameData::Level& level) {
    // One behind before the goal means that it equalises. From a draw the goal brings the lead,
    // which counts only if an earlier level of the match had the side behind.
    if (level.OppoScore == level.MyScore + 1) return true;
    const auto wasBehind = [](const MatchLevels::Entry& entry) {
        const GameData::Level* earlier =
            entry.LevelId() > 0 ? GameData::GetLevelById(entry.LevelId()) : nullptr;
        return earlier && earlier->MyScore < earlier->OppoScore;
    };
    const auto& entries = MatchLevels::Entries();
    return level.MyScore == level.OppoScore &&
           std::any_of(entries.begin(), entries.begin() + MatchLevels::LevelIndex(), wasBehind);
}

bool VisitsFormerClub() {
    const auto& context = GameDataEffective::Now();
    return !context.Scene->IsHome && context.OppoClub &&
           std::ranges::any_of(GameData::HistoryClubs(), [&](const GameData::HistoryClub& former) {
               return former.club && former.club->EnumIndex == context.OppoClub->EnumIndex;
           });
}

Candidates OfMood(EngineMessages::CelebrationType mood) {
    return GameData::GetCelebrationsByType(rt::ToLower(EngineMessages::CelebrationType_Name(mood)));
}

/// How the men run until the cutscene begins.
EngineMessages::CelebrationType MoodOf(const Celebration& celebration) {
    for (const auto mood : {EngineMessages::Unexcited, EngineMessages::Hasty})
        if (celebration.Type == rt::ToLower(EngineMessages::CelebrationType_Name(mood))) return mood;
    return EngineMessages::Excited;
}

}   // namespace

std::vector<Occasion> CelebrationChoice::GetSuitableTypes(const Match& match) {
    const GameData::Scene& scene = *GameDataEffective::Now().Scene;
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    const MatchLevels::Entry& entry = MatchLevels::CurrentEntry();
    const bool byHero = match.LastScorePlayerId == match.HeroDatabaseId;
    // More than 23 from {55, 0, 0} is far: a last input at {30, 0, 0} is 25 away and counts, one
    // at {35, 0, 0} is 20 away and does not.
    const bool isFromFar = rt::Length(entry.LastInputPos - rt::Vec3{55, 0, 0}) > 23;

    // A goal that saves nothing comes before all that is danced to
    const std::pair<Occasion, bool> rules[] = {
        {Occasion::sorry, byHero && VisitsFormerClub()},
        {Occasion::behind, level.MyScore + 1 < level.OppoScore},
        {Occasion::lastwinning, level.Time > 85 && TurnsMatch(level)},
        {Occasion::super, byHero && (entry.ReplayGoalType == 1 || isFromFar || TurnsMatch(level))},
        {Occasion::lastgoal, MatchLevels::Entries().size() >= 3 && IsLastLevel() &&
                                 scene.MyScore >= scene.OppoScore && scene.MyScore != 0},
        {byHero                                             ? Occasion::goal
         : match.LastAssistPlayerId == match.HeroDatabaseId ? Occasion::assist
                                                            : Occasion::normal,
         true}};
    // Keeps the order of the rules, which is their rank. The last rule holds in any case, so the
    // list is not empty.
    std::vector<Occasion> suitable;
    for (const auto& [occasion, holds] : rules)
        if (holds) suitable.push_back(occasion);
    return suitable;
}

bool CelebrationChoice::IsMirrored(const Celebration& celebration, rt::Vec3 scorer) {
    // A scorer at z -10 and a cutscene at z 8 lie on different sides, so it is mirrored; with the
    // scorer at 10 it is not. z 0 belongs to the positive side.
    return !celebration.NoFlip && (scorer.z < 0) != (celebration.CelebratePos.z < 0);
}

CelebrationChoice::Choice CelebrationChoice::Choose(const Match& match, rt::Vec3 scorer, bool isFemale,
                                                    bool isLegend) {
    std::vector<Candidates> wished;   // the best first
    // A single celebration without an occasion makes the whole choice go by mood, with Excited as
    // the second wish.
    if (GameData::GetCelebrationsByNewType(Occasion::none).empty())
        for (const Occasion occasion : GetSuitableTypes(match))
            wished.push_back(GameData::GetCelebrationsByNewType(occasion));
    else   // a table in which some name no occasion
        wished = {OfMood(MoodOfGoal()), OfMood(EngineMessages::Excited)};

    // Drawn once, so that all lists are treated alike.
    const bool mayKneel = !isLegend && rt::Random::Shared().Int(0, 2) == 1;
    constexpr int onlyMen = 1, onlyWomen = 2;
    for (Candidates& candidates : wished)
        std::erase_if(candidates, [&](const Celebration* one) {
            // A Gender other than 1 and 2 suits everybody.
            return one->Gender == (isFemale ? onlyMen : onlyWomen) || HasGuestsBehind(*one, scorer) ||
                   (one->Timeline == "coachkneeling" && !mayKneel);
        });

    constexpr int longest = 5;   // goals until one may come again
    const std::vector<std::string> shown = ShownBefore();
    // The pause is the outer loop, so a fresh celebration from a later list comes before a better
    // fitting one seen within the last five goals. The second round allows repeats and finds
    // nothing only if all lists are empty.
    for (const int pause : {longest, 0})
        for (const Candidates& candidates : wished)
            if (const Celebration* chosen = LongUnseen(candidates, shown, pause)) {
                // This writes to the save, so each call of Choose() counts as one goal shown.
                NoteShown(chosen->Timeline, shown);
                return {MoodOf(*chosen), chosen};
            }
    // With no cutscene left the caller gets null, but still a mood to run in.
    return {MoodOfGoal(), nullptr};
}

}   // namespace PZ
