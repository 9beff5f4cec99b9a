/*
 * Keeps a list, in order of time, of the cutscenes that were shown, and sums it up in lines of
 * text. Watch must run once after each frame: it adds an entry when the scene of the current
 * director changes, and counts frames for a celebration. Told picks the entries by folder, counts
 * equal names, and works out from the order of the celebrations how soon one was repeated.
 */
#include "tools/robot/SeenCutscenes.h"

#include <algorithm>
#include <map>
#include <utility>

#include "game/avatar/PlayerInfo.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/scene/Match.h"
#include "game/stadium/stands/Crowd.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Scene.h"

namespace robot {
namespace {

const std::string celebration = "celebration";

/// The guests' fans are what one sees past the scorer of a team that is at home.
bool CheersBeforeGuests() {
    const PZ::Match* match = PZ::Match::GetMatch();
    const PZ::PlayerInfo* scorer = match ? match->LastScorePlayerInfo() : nullptr;
    const rt::Camera* camera = rt::Camera::Main();
    const Crowd* crowd = Crowd::Instance();
    if (!scorer || !camera || !crowd || !MatchDay::IsHome()) return false;
    const rt::Vec3 eye = camera->Place().Position(), way = scorer->Place().Position() - eye;
    // The way to the scorer is laid flat first, so that the camera's height does not affect which
    // side lies behind him.
    return crowd->SideBehind(eye, rt::Normalized(rt::Vec3{way.x, 0, way.z})) == Crowd::Away;
}

/// The most frequent first.
std::string CountsOf(const std::vector<std::string>& names) {
    std::map<std::string, int> counts;
    for (const std::string& name : names) ++counts[name];
    std::vector<std::pair<int, std::string>> order;
    // The negated count lets a plain ascending sort put the highest first, and equal counts by
    // name: a, b, b, c becomes "b 2, a 1, c 1".
    for (const auto& [name, count] : counts) order.emplace_back(-count, name);
    std::ranges::sort(order);
    std::string told;
    for (const auto& [count, name] : order)
        told += rt::Format("{0}{1} {2}", told.empty() ? "" : ", ", name, -count);
    return told;
}

}   // namespace

void SeenCutscenes::Watch() {
    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    const std::string path = director ? director->Owner().InScene().Path() : "";
    // An entry is added only when the path changes. Frames without a director empty `playing`, so
    // the same cutscene counts anew after a pause, but not when it starts over without one.
    if (std::exchange(playing, path) != path && !path.empty()) {
        const std::vector<std::string> parts =
            rt::Split(path, '/');   // TimeLineResources/Timeline/FOLDER/...
        // The third part of the path is the folder and the last one the name; at() throws when
        // there are fewer than three.
        seen.push_back({parts.at(2), parts.back()});
    }
    // back() is there to be used, because a path that is not empty has added an entry by now.
    if (path.empty() || seen.back().folder != celebration) return;
    ++seen.back().frames;
    seen.back().beforeGuests += CheersBeforeGuests();
}

std::vector<std::string> SeenCutscenes::NamesIn(const std::string& folder) const {
    std::vector<std::string> names;
    for (const Seen& one : seen)
        if (one.folder == folder) names.push_back(one.name);
    return names;
}

std::vector<std::string> SeenCutscenes::Told() const {
    std::vector<std::string> told;
    for (const auto& [folder, what] : {std::pair("before", "openings"), {"after", "endings"}})
        if (const std::string counts = CountsOf(NamesIn(folder)); !counts.empty())
            told.push_back(rt::Format("{0}: {1}", what, counts));
    const std::vector<std::string> cheers = NamesIn(celebration);
    if (cheers.empty()) return told;

    std::map<std::string, size_t> last;
    // No distance can reach the number of goals, so `soonest` keeps that value when nothing came
    // twice. For A B A C A the soonest is 2 goals, and the most frequent makes 3 of 5, or 60.0 %.
    size_t soonest = cheers.size(), most = 0;
    for (size_t goal = 0; goal < cheers.size(); ++goal) {
        if (const auto before = last.find(cheers[goal]); before != last.end())
            soonest = std::min(soonest, goal - before->second);
        last[cheers[goal]] = goal;
        most = std::max<size_t>(most, std::ranges::count(cheers, cheers[goal]));
    }
    told.push_back(rt::Format(
        "{0} celebrations, of {1} kinds; the most frequent after {2:F1} % of them; {3}, {4}", cheers.size(),
        last.size(), 100. * static_cast<double>(most) / static_cast<double>(cheers.size()),
        soonest == cheers.size() ? "none came again" : rt::Format("one came again {0} goals later", soonest),
        CountsOf(cheers)));

    std::vector<std::string> wrong;
    // More than a quarter of the frames must show it: 30 of 100 count, 25 of 100 do not. Entries
    // from other folders have no frames counted and so never pass.
    for (const Seen& one : seen)
        if (one.beforeGuests * 4 > one.frames) wrong.push_back(one.name);
    told.push_back(rt::Format("at home before the guests' fans: {0}{1}{2}", wrong.size(),
                              wrong.empty() ? "" : "; ", CountsOf(wrong)));
    return told;
}

}   // namespace robot
