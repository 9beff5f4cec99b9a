/*
 * Goes through one career per nation and looks for sentences that its tables contradict. CareerOf
 * signs clubs and collects the fixtures; then the texts of each match are searched with the
 * patterns in `claims`, and each pattern found asks its denial function whether the career speaks
 * against it. A denial is a reason in words, and an empty one lets the claim stand. The settings
 * and the progress are shared with the game, so every career starts by putting the settings back
 * to a newcomer's. Check gathers the reasons by match and text, so a sentence denied for many
 * nations is printed once.
 */
#include "tools/check/checks/StoryClaims.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <map>
#include <numbers>
#include <regex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace storyclaims {
namespace {

using namespace PZ::GameData;

struct Fixture {
    // Points into the loaded tables, as the clubs do; a fixture owns nothing.
    const Scene* scene;
    const Club *own, *other;

    int Lead() const { return scene->MyScore - scene->OppoScore; }
};

/// The career in which a text is read, and where.
struct Reading {
    const std::vector<Fixture>& career;
    const Fixture& now;
    bool isNews;   // read after the match

    // Relies on ids that rise through the career. A text read before match 8 has matches up to 7
    // behind it; the news of match 8, where isNews adds 1, has match 8 as well.
    bool IsOver(const Fixture& one) const { return one.scene->Id < now.scene->Id + isNews; }
    bool IsOfSeason(const Fixture& one) const { return one.scene->SeasonId == now.scene->SeasonId; }
    bool IsOverInLeague(const Fixture& one) const {
        return IsOfSeason(one) && IsOver(one) && one.scene->MatchType == MatchType::league;
    }
    // Compares addresses, so `now` must be an element of `career` itself and not a copy, or the
    // match would count as another meeting with the same opponent.
    bool IsOtherMeeting(const Fixture& one) const {
        return &one != &now && one.other == now.other && IsFormalMatch(*one.scene);
    }
};

/// Why a claim can't be true; "" when it may be. `number` is the one that it names, else 0.
using Denial = std::string (*)(const Reading& reading, int number);

rt::Vec2 PlaceOf(const std::string& nation) {
    // Read once, at the first call, and kept for all careers.
    static const auto places = ReadCountryPositions();
    const auto found = std::ranges::find(places, nation, [](const auto& place) { return place.first; });
    if (found == places.end()) throw rt::Error("nobody knows where " + nation + " lies");
    return found->second;
}

/// Between the two countries.
float Kilometres(const Fixture& fixture) {
    constexpr float radius = 6371, degree = std::numbers::pi_v<float> / 180;
    // Leaves early for matches within one country. For two equal points rounding could also push
    // the cosine below past 1, where acos has no result.
    if (fixture.own->Nation == fixture.other->Nation) return 0;
    // The angle between two points on a globe, with x as latitude and y as longitude, both turned
    // from degrees into radians; times the radius it is the distance along the ground.
    const rt::Vec2 a = PlaceOf(fixture.own->Nation) * degree, b = PlaceOf(fixture.other->Nation) * degree;
    return radius *
           std::acos(std::sin(a.x) * std::sin(b.x) + std::cos(a.x) * std::cos(b.x) * std::cos(a.y - b.y));
}

std::string IsNear(const Reading& reading, int hours) {
    constexpr float slowest = 500;   // km in an hour, with start and landing
    constexpr int leastHours = 3;
    const float away = Kilometres(reading.now);
    // A text without a number, such as one of jet lag, comes with 0 and is held to the least of 3
    // hours, which is 1500 km. "Nine hours" needs 4500 km.
    return away < slowest * static_cast<float>(std::max(hours, leastHours))
               ? rt::Format("{0} is {1:F0} km away", reading.now.other->Nation, away)
               : "";
}

std::string IsFar(const Reading& reading, int) {
    constexpr float far = 2500;   // km
    const float away = Kilometres(reading.now);
    return away > far ? rt::Format("{0} is {1:F0} km away", reading.now.other->Nation, away) : "";
}

std::string IsOtherCity(const Reading& reading, int) {
    const std::string &own = reading.now.own->city, &other = reading.now.other->city;
    return own != other ? rt::Format("one club is from {0}, the other from {1}", own, other) : "";
}

/// His own league matches stand for all: who wins most of them is no fifth.
std::string StandsElsewhere(const Reading& reading, int place) {
    // A win brings 3 points, a draw 1. After 10 matches 23 points deny a fourth place or worse, as
    // 23 > 22.5, while 22 let it stand. Before the first match 0 > 0 is false, so nothing is
    // denied.
    int played = 0, points = 0;
    for (const Fixture& one : reading.career)
        if (reading.IsOverInLeague(one)) {
            ++played;
            points += one.Lead() > 0 ? 3 : one.Lead() == 0;
        }
    constexpr float strong = 2.25f;   // points a match
    return place > 3 && float(points) > strong * float(played)
               ? rt::Format("{0} points after {1} matches", points, played)
               : "";
}

std::string HasOtherRoundsLeft(const Reading& reading, int number) {
    // One is added for the match that the text belongs to. A text without a number, such as "last
    // league match", comes with 0 and is taken as 1, so it holds only when nothing follows.
    const int left = GetSeasonRemainRound(*reading.now.scene) + 1;
    return left != std::max(number, 1) ? rt::Format("{0} league matches are left", left) : "";
}

std::string IsHalfLeft(const Reading& reading, int) {
    const auto played = std::ranges::count_if(
        reading.career, [&](const Fixture& one) { return reading.IsOverInLeague(one); });
    // Giving up the league is believed only when more matches are played than left: 20 played and
    // 18 left pass, 19 and 19 are denied.
    const int left = GetSeasonRemainRound(*reading.now.scene);
    return left >= played ? rt::Format("{0} league matches are still to come", left) : "";
}

std::string PlaysForOtherCups(const Reading& reading, int number) {
    // A set, since one cup has many matches. Only cups with a match still to come this season
    // count; before a match that includes the match itself, in its news no longer.
    std::set<std::string> cups;
    for (const Fixture& one : reading.career)
        if (reading.IsOfSeason(one) && !reading.IsOver(one) && IsFormalMatch(*one.scene) &&
            !IsFriendlyMatch(*one.scene) && !IsNationalMatch(*one.scene))
            cups.insert(GetCompetitionByScene(*one.scene)->Id);
    return std::ssize(cups) != number ? rt::Format("the club is in {0}", cups.size()) : "";
}

// With 0 years any earlier meeting will do. Otherwise it must have been in exactly that season:
// "two years ago" in season 5 asks for season 3.
std::string HaveNotMet(const Reading& reading, int yearsAgo) {
    const bool haveMet = std::ranges::any_of(reading.career, [&](const Fixture& one) {
        return reading.IsOtherMeeting(one) && reading.IsOver(one) &&
               (yearsAgo == 0 || one.scene->SeasonId + yearsAgo == reading.now.scene->SeasonId);
    });
    return haveMet ? "" : reading.now.other->Id + " was no opponent then";
}

std::string MeetAgain(const Reading& reading, int) {
    for (const Fixture& one : reading.career)
        if (reading.IsOtherMeeting(one) && !reading.IsOver(one))
            return rt::Format("they meet again in match {0}", one.scene->Id);
    return "";
}

std::string NobodyHadLost(const Reading& reading, int) {
    // The career is in the order of its matches, so the last one that fits is the latest meeting.
    // Whoever lost it may want revenge; only a draw or no meeting at all denies the word.
    const Fixture* last = nullptr;
    for (const Fixture& one : reading.career)
        if (reading.IsOtherMeeting(one) && reading.IsOver(one)) last = &one;
    return !last               ? "they have never met"
           : last->Lead() == 0 ? rt::Format("match {0} was drawn", last->scene->Id)
                               : "";
}

std::string HasOtherGoals(const Reading& reading, int number) {
    const int own = reading.now.scene->MyScore, other = reading.now.scene->OppoScore;
    // The number may mean either side's goals, all goals of the match or his side's lead: after
    // 3-1 the numbers 3, 1, 4 and 2 pass and 5 is denied. Before the match there is no result to
    // hold a text against, so only news can be denied.
    const std::array counts{own, other, own + other, own - other};
    return reading.isNews && std::ranges::count(counts, number) == 0
               ? rt::Format("it ended {0}-{1}", own, other)
               : "";
}

/// It may be the best club that he was offered, or the least.
std::string ChoosesHisClub(const Reading& reading, int) {
    return IsNationalMatch(*reading.now.scene) ? "" : "he chose " + reading.now.own->Id + " himself";
}

struct Claim {
    std::regex words;   // a group in them is a number
    Denial denies;
};
// The patterns look for the placeholders {ot} and {on} themselves, so they must be run on a text
// before names are put into it. Each row is tried on its own, and one text can make several
// claims. A new pattern may have at most two groups, as DenialsOf reads no more.
const Claim claims[] = {
    {std::regex(R"((\w+) hours in the air|[Jj]et lag|^Far away)"), IsNear},
    {std::regex(R"([Nn]eighbours)"), IsFar},
    {std::regex(R"([Cc]ity is ours)"), IsOtherCity},
    {std::regex(R"((\w+) place (?:is|for)|finish (\w+))"), StandsElsewhere},
    {std::regex(R"(league (?:has slipped|is gone))"), IsHalfLeft},
    {std::regex(
         R"([Ll]ast (?:match|day|ninety minutes) of the league|[Ll]ast league match|(\w+) matches left)"),
     HasOtherRoundsLeft},
    {std::regex(R"((\w+) (?:competitions|cups are))"), PlaysForOtherCups},
    {std::regex(R"([Tt]he same \{o[tn]\}|\{o[tn]\} again|[Rr]eturn match|not forgotten)"), HaveNotMet},
    {std::regex(R"(\{o[tn]\}, as (\w+) years ago|(\w+) years later[^.]*\{o[tn]\})"), HaveNotMet},
    {std::regex(R"(\{o[tn]\}.*[Oo]ne last)"), MeetAgain},
    {std::regex(R"([Rr]evenge)"), NobodyHadLost},
    {std::regex(R"((\w+) goals)"), HasOtherGoals},
    {std::regex(
         R"([Oo]utsiders|[Uu]nderdogs|[Nn]ewcomers|[Ss]hock of|\{mt\} a chance|had predicted|in a generation)"),
     ChoosesHisClub},
};

/// "Nine" and "ninth" are 9; 0 for any other word.
int NumberOf(const std::string& word) {
    // Each number has two neighbouring places, so half the index plus one is its value: "ninth"
    // stands at 17, and 17 / 2 + 1 is 9. New words must keep these pairs.
    constexpr std::array<std::string_view, 20> numbers{
        "one", "first", "two",   "second",  "three", "third",  "four", "fourth", "five", "fifth",
        "six", "sixth", "seven", "seventh", "eight", "eighth", "nine", "ninth",  "ten",  "tenth"};
    const auto found = std::ranges::find(numbers, rt::ToLower(word));
    return found == numbers.end() ? 0 : static_cast<int>(found - numbers.begin()) / 2 + 1;
}

/// Why a text can't be true where it is read.
std::vector<std::string> DenialsOf(const std::string& text, const Reading& reading) {
    std::vector<std::string> denials;
    for (const Claim& claim : claims) {
        std::smatch words;
        if (!std::regex_search(text, words, claim.words)) continue;
        // The two groups belong to alternatives of which one matches; the other is empty, so
        // joining them gives the word that was found. Patterns without groups give an empty word
        // and go on with 0.
        const std::string named = words.str(1) + words.str(2);
        const int number = NumberOf(named);
        if (!named.empty() && number == 0) continue;   // "many goals"
        if (const std::string why = claim.denies(reading, number); !why.empty()) denials.push_back(why);
    }
    return denials;
}

/// He signs for the first club that offers.
std::vector<Fixture> CareerOf(const std::string& nation) {
    // The order matters: nationality first, then for each match the progress, the signing and the
    // setup, because each builds on the state that the former ones leave in the shared settings.
    PlayerSetting::SetNationality(nation);
    std::vector<Fixture> career;
    for (const Scene& scene : Loaded().Scenes) {
        GameProgress::SetProgress(scene.Id);
        SceneHelper::SignFirstOffer();
        if (!PZ::GameDataEffective::SetupForSeason(scene.Id)) throw rt::Error("a match lacks its teams");
        const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
        // The clubs are taken out at once, as the next turn sets up Now() for another match.
        career.push_back({&scene, match.MyClub, match.OppoClub});
    }
    return career;
}

}   // namespace

bool Check() {
    // Comes before anything is changed, since the careers below overwrite the player's settings
    // again and again.
    PlayerSetting::StopSaving();
    // A copy, not a reference: it must stay as it is while the careers change the settings.
    const Srv::AllSettings newcomer = PlayerSetting::setting();
    std::map<std::pair<int, std::string>, std::vector<std::string>> denied;   // by match and text
    for (const Nation& nation : Loaded().Nations) {
        // Without this a career would begin with the club and progress of the nation before it.
        PlayerSetting::setting() = newcomer;
        const std::vector<Fixture> career = CareerOf(nation.Id);
        for (const Fixture& now : career)
            for (const std::string& id : {now.scene->CommentStr, now.scene->StartStr, now.scene->NewsStr}) {
                const std::string text = GetString(id);
                // The news is told apart by its id, which makes its own match count as over. The
                // reading refers to `career` and `now` and lives only for this call.
                for (const std::string& why : DenialsOf(text, {career, now, id == now.scene->NewsStr}))
                    denied[{now.scene->Id, text}].push_back(nation.Id + ": " + why);
            }
    }
    for (const auto& [where, reasons] : denied)
        std::printf("match %d: %s\n    in %zu careers of %zu; %s\n", where.first, where.second.c_str(),
                    reasons.size(), Loaded().Nations.size(), reasons.front().c_str());
    if (denied.empty()) std::puts("the story holds against its figures");
    return denied.empty();
}

}   // namespace storyclaims
