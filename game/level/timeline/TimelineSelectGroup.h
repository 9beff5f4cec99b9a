#pragma once

#include <string>
#include <vector>

#include "runtime/motion/Director.h"

/// Plays one variant of a timeline whose tracks lie in groups: the chosen groups, and the tracks that are in
/// none. Stands beside the director. The timeline is shared, so its end unmutes everything.
class TimelineSelectGroup : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineSelectGroup>& saved);

    std::vector<std::string> GetAllGroup() const;
    void SetActiveGroup(std::string name) { SetActiveGroups({std::move(name)}); }
    virtual void SetActiveGroups(const std::vector<std::string>& names);
    void UnMuteAll();

protected:
    /// With its virtual camera, if it has one.
    void SetMuted(int track, bool isMuted);

    bool AutoMute = true;   // begins with a group of its own choice

private:
    void Created() override;
    void Destroyed() override { UnMuteAll(); }
};

/// The same, but it always begins with a group and also mutes the tracks that are in none. It only ever
/// switches cameras off.
class TimelineSelectOneGroup : public TimelineSelectGroup {
public:
    void SetActiveGroups(const std::vector<std::string>& names) override;

private:
    void Created() override;
};
