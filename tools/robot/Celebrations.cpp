/*
 * Records the name of each celebration scene as it begins to play, and sums up the list as text.
 * `Watch` compares the present scene with that of the frame before, so one that lasts many frames
 * counts once, and the same one counts again only after a frame without it.
 */
#include "tools/robot/Celebrations.h"

#include <algorithm>
#include <map>
#include <utility>

#include "game/level/timeline/LevelTimelineLoader.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Scene.h"

namespace robot {

void Celebrations::Watch() {
    std::string now;
    if (const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector())
        if (const std::string& path = director->Owner().InScene().Path();
            path.find("/celebration/") != std::string::npos)
            now = path.substr(path.rfind('/') + 1);
    if (std::exchange(playing, now) != now && !now.empty()) shown.push_back(now);
}

std::string Celebrations::Told() const {
    if (shown.empty()) return {};
    std::map<std::string, size_t> last;
    std::map<std::string, int> counts;
    // No distance between two showings reaches the size of the list, so this value stands for
    // "none came again". For a, b, a, c it falls to 2.
    size_t soonest = shown.size();
    for (size_t goal = 0; goal < shown.size(); ++goal) {
        if (const auto before = last.find(shown[goal]); before != last.end())
            soonest = std::min(soonest, goal - before->second);
        last[shown[goal]] = goal;
        ++counts[shown[goal]];
    }
    std::vector<std::pair<int, std::string>> order;
    // Negative counts let an ascending sort put the most frequent first, and equal ones by name.
    for (const auto& [name, count] : counts) order.emplace_back(-count, name);
    std::ranges::sort(order);
    std::string told =
        rt::Format("{0} celebrations, of {1} kinds; the most frequent after {2:F1} % of them; ", shown.size(),
                   counts.size(), -100. * order[0].first / static_cast<double>(shown.size()));
    told +=
        soonest == shown.size() ? "none came again" : rt::Format("one came again {0} goals later", soonest);
    for (const auto& [count, name] : order) told += rt::Format(", {0} {1}", name, -count);
    return told;
}

}   // namespace robot
