/*
 * Compares what the scenes show at a kick with what they show when the same decision is kicked
 * again after a rewind, and measures how far the view jumps between pictures while the rewind
 * runs. Watch only remembers that a rewind took place; the next NoteKick does the comparing and
 * takes that flag back. Both leave notes, which Tell reads from a file and turns into figures.
 */
#include "tools/robot/measures/Rewinds.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

/// One that is missing after the rewind, or that only it has brought. `what` is "all" once for each rewind.
struct Changed {
    static constexpr const char* kind = "rewound";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.decision, one.isMissing, one.what);
    }

    int scene = 0, level = 0, decision = 0;
    bool isMissing = false;
    std::string what;
};

/// The way of the view, from the picture of the miss to the decision.
struct Flown {
    static constexpr const char* kind = "flown";
    static auto Fields(auto& one) { return std::tie(one.scene, one.level, one.farthest); }

    int scene = 0, level = 0;
    float farthest = 0;   // from one picture to the next
};

/// How far what lay in its middle has gone in the next picture, as a share of the height.
float WayBetween(const rt::View& before, const rt::View& now) {
    constexpr float farAway = 100;   // to its side or behind
    const rt::Vec3 ahead = before.rotation * rt::Vec3{0, 0, 1};
    // The point is where the old middle ray meets the lawn: from 10 m up with ahead.y at -0.5 it
    // lies 20 m off. A ray that is level, rises or comes down farther out is cut at 60 m.
    const float toGround = ahead.y < 0 ? std::min(-before.position.y / ahead.y, 60.f) : 60;
    const rt::Vec3 seen = now.ToPixels(before.position + ahead * toGround);
    const rt::Vec2 middle{now.left + now.size.x / 2, now.size.y / 2};
    return seen.z <= 0 ? farAway : std::min(Length(rt::Vec2{seen.x, seen.y} - middle) / now.size.y, farAway);
}

// A label's text and a control's state are part of the name, so a counter that goes from 1 to 2 is
// told as one thing missing and one new.
std::string NameOf(const rt::Object& object) {
    std::string path = object.Path();
    if (const auto* text = object.Get<rt::UiText>()) path += "=" + text->Text();
    if (const auto* control = object.Get<rt::Control>(); control && !control->IsInteractable())
        path += "(off)";
    // As a signed char, a byte of a letter beyond ASCII would be negative and be replaced too.
    std::ranges::replace_if(
        path, [](unsigned char letter) { return letter <= ' '; }, '_');
    return path;
}

/// Men look different from afar, and particles are gone in a moment.
bool Stays(const rt::Renderer& part) {
    return !part.Owner().GetAbove<Common::PlayerBoneHolder>() &&
           !dynamic_cast<const rt::ParticleSystem*>(&part);
}

/// All that is drawn, wherever the camera looks.
std::multiset<std::string> ThingsShown() {
    std::multiset<std::string> things;
    for (int place = 0; place < rt::Scenes::Count(); ++place)
        for (const rt::Object* root : rt::Scenes::At(place)->Roots()) {
            for (const auto* part : root->AllBelow<rt::Renderer>())
                if (part->IsEnabled() && Stays(*part)) things.insert(NameOf(part->Owner()));
            for (const auto* part : root->AllBelow<rt::UiGraphic>())
                if (part->IsEnabled()) things.insert(NameOf(part->Owner()));
        }
    return things;
}

}   // namespace

void Rewinds::Watch() {
    const PZ::Match* now = PZ::Match::GetMatch();
    const bool rewinds = now && now->remoteMatch && now->remoteMatch->GamePhase == PZ::GamePhase::Retry;
    // Kept until a kick asks for it, since the phase may be over by then.
    hasRewound |= rewinds;
    if (now) WatchView(rewinds);
}

void Rewinds::WatchView(bool rewinds) {
    const rt::View view = Eye().Seen();
    const auto before = std::exchange(lastView, view);
    if (rewinds && before) farthest = std::max(farthest, WayBetween(*before, view));
    // The note is written in the first picture after the rewind; a view that hasn't moved at all
    // leaves none.
    if (rewinds || farthest == 0) return;
    notes.Add(Flown{GameProgress::Progress(), PZ::MatchLevels::CurrentLevelId(), std::exchange(farthest, 0)});
}

void Rewinds::NoteKick() {
    const PZ::Match& now = *PZ::Match::GetMatch();
    if (std::exchange(match, now.Owner().Id()) != match) before.clear();
    const int decision = now.ballDestInput->InputSequenceId();
    const Things things = ThingsShown();
    Things& had = before[{PZ::MatchLevels::LevelIndex(), decision}];
    // The flag is taken back first, so that it falls even when there is nothing to compare with.
    // After a comparison the old things stay, and a second rewind to this decision is held against
    // them too.
    if (!std::exchange(hasRewound, false) || had.empty()) {
        had = things;
        return;
    }
    const auto note = [&](bool isMissing, const std::string& what) {
        notes.Add(
            Changed{GameProgress::Progress(), PZ::MatchLevels::CurrentLevelId(), decision, isMissing, what});
    };
    note(false, "all");
    std::vector<std::string> missing, added;
    // Both sets are sorted, as set_difference needs, and equal names are counted: {a, a, b}
    // against {a, b, c} gives one a as missing and c as added.
    std::ranges::set_difference(had, things, std::back_inserter(missing));
    std::ranges::set_difference(things, had, std::back_inserter(added));
    for (const std::string& what : missing) note(true, what);
    for (const std::string& what : added) note(false, what);
}

void Rewinds::Tell(const std::string& file, Figures& figures) {
    std::vector<float> ways;
    for (const Flown& one : Notes::Read<Flown>(file)) ways.push_back(one.farthest);
    figures.Spread("a rewind: the view's longest step, heights of the picture", ways, Figures::Worst::Most);
    std::map<std::pair<bool, std::string>, int> counts;
    for (const Changed& one : Notes::Read<Changed>(file)) ++counts[{one.isMissing, one.what}];
    // Each comparison has left one "all", so this is the number of rewinds compared. Without any
    // it is 0, and then the loop finds nothing else to divide. A share can pass 100: two equal
    // coins gone after each of 4 rewinds make 200.
    const int all = counts[{false, "all"}];
    for (const auto& [change, count] : counts)
        if (change.second != "all")
            figures.Add(
                rt::Format("after a rewind: {0} {1}", change.first ? "without" : "with new", change.second),
                100. * count / all, static_cast<size_t>(all));
}

}   // namespace robot
