#include "game/level/timeline/TimelineSelectGroup.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "runtime/motion/VirtualCamera.h"

void TimelineSelectGroup::Describe(rt::Fields<TimelineSelectGroup>& saved) {
    saved("AutoMute", &TimelineSelectGroup::AutoMute);
}

void TimelineSelectGroup::Created() {
    if (AutoMute) SetActiveGroup(Common::Extentions::RandomGet(GetAllGroup()));
}

std::vector<std::string> TimelineSelectGroup::GetAllGroup() const {
    std::vector<std::string> groups;
    const rt::Ref<rt::Director> director = Get<rt::Director>();
    for (int track = 0; track < director->TrackCount(); ++track) {
        const std::string& group = director->TrackAt(track).group;
        if (!group.empty() && std::ranges::count(groups, group) == 0) groups.push_back(group);
    }
    return groups;
}

void TimelineSelectGroup::SetMuted(int track, bool isMuted) {
    rt::Director& director = *Get<rt::Director>();
    director.TrackAt(track).isMuted = isMuted;
    rt::Object* bound = director.Bound(track);
    if (bound && bound->Get<rt::VirtualCamera>()) bound->SetActive(!isMuted);
}

void TimelineSelectGroup::SetActiveGroups(const std::vector<std::string>& names) {
    const rt::Ref<rt::Director> director = Get<rt::Director>();
    for (int track = 0; track < director->TrackCount(); ++track) {
        const std::string& group = director->TrackAt(track).group;
        if (!group.empty()) SetMuted(track, std::ranges::count(names, group) == 0);
    }
    director->RebuildGraph();
}

void TimelineSelectGroup::UnMuteAll() {
    auto* director = Get<rt::Director>();
    if (!director) return;
    for (int track = 0; track < director->TrackCount(); ++track) director->TrackAt(track).isMuted = false;
    if (director->IsGraphValid()) director->RebuildGraph();
}

void TimelineSelectOneGroup::Created() {
    SetActiveGroup(Common::Extentions::RandomGet(GetAllGroup()));
}

void TimelineSelectOneGroup::SetActiveGroups(const std::vector<std::string>& names) {
    const rt::Ref<rt::Director> director = Get<rt::Director>();
    for (int place = 0; place < director->TrackCount(); ++place) {
        rt::Timeline::Track& track = director->TrackAt(place);
        track.isMuted = track.group.empty() || std::ranges::count(names, track.group) == 0;
        if (track.isMuted) SetMuted(place, true);
    }
    director->RebuildGraph();
}
