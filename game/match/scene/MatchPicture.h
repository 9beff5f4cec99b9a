#pragma once

#include <set>
#include <vector>

#include "runtime/draw/View.h"
#include "runtime/scene/Routine.h"

namespace rt {
class Object;
class Renderer;
}   // namespace rt

namespace PZ {

class Match;

/// Who films the match. It alone switches the cameras of the match scene: whoever wants the picture says so
/// here, and what had it before ends. The match has one.
class MatchPicture {
public:
    explicit MatchPicture(Match& match) : match(match) {}

    /// To play, by a cut. What was promised is dropped.
    void SwitchToPzCamera();
    void SwitchToFaileCamera(const rt::View& view);   // sic
    void SwitchToScorer(rt::Object& man);
    /// Who jump up: their side has scored while play was elsewhere.
    void SwitchToFans(bool areHosts);
    void LeaveToOthers();   // a cutscene, a replay, a cinematic level
    void StandStill();      // until the next level

    /// Who would stand in its way isn't shown, at most until somebody else has the picture. `man`: as in
    /// `RunningMatch::GetMan`.
    void SetHidden(int man, bool isHidden);

    bool ShowsScorer() const { return shown == Of::Scorer; }

    /// A goal is told, and its camera and its card are still to come: `show` brings them.
    void Promise(rt::Routine show);

private:
    enum class Of { Play, Miss, Scorer, Others };
    void Give(Of whose);
    void ShowStars(bool areShown);
    rt::Routine GlideAlongFans();

    Match& match;
    Of shown = Of::Play;
    std::set<int> hidden;   // men
    std::vector<rt::Ref<rt::Renderer>> hiddenStars;
    rt::RoutineHandle promised, glide;
};

}   // namespace PZ
