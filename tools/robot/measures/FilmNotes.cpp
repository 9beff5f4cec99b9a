/*
 * Looks at each frame of a running replay and keeps only counts and sums, from which the printed
 * shares and averages are made. Cuts are not reported by the film: they are told from two
 * successive views, so the last view is kept from frame to frame.
 */
#include "tools/robot/measures/FilmNotes.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "runtime/draw/Camera.h"
#include "tools/common/ShownPicture.h"
#include "tools/robot/measures/Picture.h"

namespace robot {

namespace {

std::vector<Figure> MenOf(const PZ::Match& match) {
    std::vector<Figure> men;
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
            if (const auto* man = match.GetPlayer(team, slot); man && man->Owner().IsActive())
                men.push_back(Figure::Of(*man));
    return men;
}

}   // namespace

void FilmNotes::Watch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->remoteMatch || match->remoteMatch->GamePhase != PZ::GamePhase::Replay) return;
    if (!match->Running()) return;

    const rt::View view = ShownEye().Seen();
    const ShownPicture shown = ShownPicture::Of(view, MenOf(*match), match->GetBallPos());
    ++pictures;
    withLargeMan += shown.largestMan >= 0.25f;
    withMuchLawn += shown.lawn > 0.5f;
    withBall += shown.hasBall;
    men += shown.largestMan;
    lawn += shown.lawn;

    // A cut is a step of more than 1.5 m from one picture to the next, or a turn of more than
    // about 14 degrees, whose cosine is 0.97.
    const bool isCut = rt::Length(view.position - last.position) > 1.5f ||
                       Dot(view.rotation * rt::Vec3{0, 0, 1}, last.rotation * rt::Vec3{0, 0, 1}) < 0.97f;
    // The first picture has none before it to compare with, so it is no cut. The count goes back
    // to 0 before the next line raises it, so the picture after a cut is the first of its stretch.
    if (isCut && pictures > 1) ++cuts, sinceCut = 0;
    longest = std::max(longest, ++sinceCut);
    last = view;
}

void FilmNotes::Print() const {
    // With no picture at all the sums are divided by 1, which gives 0 instead of a division by
    // zero.
    const auto share = [this](auto count) { return double(count) / std::max(pictures, 1); };
    std::printf(
        "robot: a man of a quarter of the height in %.0f %%, %.2f on average; lawn above half in %.0f %%, "
        "%.2f on average; the ball in %.0f %%; %d cuts, %.1f s without one at the most\n",
        100 * share(withLargeMan), share(men), 100 * share(withMuchLawn), share(lawn), 100 * share(withBall),
        cuts, longest / 60.0);
}

}   // namespace robot
