/*
 * Finds out from a clip's frames and the list of touches who kicked, which way the ball took and
 * who ended it. First the kick and the end are settled, then the men who touched the ball between
 * them, then its way frame by frame. Frames and touches both have to be in order of time, and
 * frames without gaps, since a frame's place is its number less the first one's.
 */
#include "game/match/replay/MissStory.h"

#include <algorithm>

#include "game/engine/FrameBall.h"
#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/match/replay/Footage.h"
#include "game/protocol/frame_generated.h"

namespace {

/// As much of its way back from post or bar as shows that it was turned there.
int EndOfRebound(std::span<const EngineFrame> frames, std::span<const ReplayManager::Touch> touches,
                 int woodwork) {
    constexpr float shown = 3;   // m
    const int first = frames.front().Number();
    int last = frames.back().Number();
    // The next touch ends the rebound, even before the ball has gone 3 m.
    for (const ReplayManager::Touch& touch : touches)
        if (touch.frame > woodwork) last = std::min(last, touch.frame);
    const rt::Vec3 from = BallIn(frames[woodwork - first]);
    int frame = woodwork;
    while (frame < last && rt::Length(BallIn(frames[frame - first]) - from) < shown) ++frame;
    return frame;
}

}   // namespace

MissStory MissStory::Read(std::span<const EngineFrame> frames, std::span<const ReplayManager::Touch> touches,
                          int asked, int end, End how) {
    MissStory story;
    // Without frames, counts or touches the story stays empty, with kicker -1 and no way.
    if (frames.empty() || !frames.front()->Playercount()) return story;
    const int first = frames.front().Number(), last = frames.back().Number();
    const int firstOpponent = frames.front()->Playercount()->Get(0);
    while (!touches.empty() && touches.front().frame < first) touches = touches.subspan(1);
    if (touches.empty()) return story;
    int kick = touches.front().frame;
    // A touch by nobody known is put down to the man who was asked.
    story.kicker = touches.front().man < 0 ? asked : touches.front().man;

    // Sees `kick` and `kicker` as they are when it is called, so the search for the turn further
    // down uses the values that the next loop may have changed.
    const auto isOpponents = [&](const ReplayManager::Touch& touch) {
        return touch.frame > kick && touch.man >= firstOpponent && touch.man != story.kicker;
    };
    // An end that isn't within the clip and behind the kick is replaced by the first opponent's
    // touch, or else by the last frame.
    if (end <= kick || end > last) {
        const auto taken = std::ranges::find_if(touches, isOpponents);
        end = taken == touches.end() ? last : taken->frame;
    }
    for (const ReplayManager::Touch& touch : touches) {
        // With own touches at 100 and 140 and the end at 200, the kick is at 140. If somebody was
        // asked, the first touch stays the kick.
        if (asked >= 0 || touch.frame >= end || touch.man >= firstOpponent) continue;
        kick = touch.frame;   // lost before anybody was asked: by the last who had it
        if (touch.man >= 0) story.kicker = touch.man;
    }
    for (const ReplayManager::Touch& touch : touches) {
        const bool isAtEnd = touch.frame == end && touch.man >= 0 && touch.man != story.kicker;
        if (!isAtEnd && !(isOpponents(touch) && touch.frame < end)) continue;
        // Whoever has it at the end must stand last, even if he touched it before; `takers.back()`
        // below relies on that. At the end a man of the kicker's own side counts too, as one who
        // is offside.
        if (isAtEnd) std::erase_if(story.takers, [&](const Taker& one) { return one.man == touch.man; });
        if (std::ranges::count(story.takers, touch.man, &Taker::man) == 0)
            story.takers.push_back({touch.man, frames[(how == End::Offside ? kick : touch.frame) - first]});
        story.isHeld = isAtEnd;
    }

    const auto turn = std::ranges::find_if(touches, isOpponents);
    // Before the end is moved on for the rebound: the turn belongs where the woodwork was hit.
    const int turned = turn == touches.end() ? end : std::min(turn->frame, end);
    if (how == End::Woodwork) end = EndOfRebound(frames, touches, end);

    story.how = how;
    story.kick = frames[kick - first];
    for (int frame = kick; frame <= end; ++frame) {
        // The place the ball gets by the push below.
        if (frame == turned) story.turned = story.way.size();
        story.still = frames[frame - first];
        story.way.push_back(BallIn(story.still));
        if (std::abs(story.way.back().x) > Court::pitchHalfW + 2 * Court::ballRadius) break;   // in a net
    }
    if (how == End::Offside && story.isHeld) {   // the whistle judges the moment of the pass
        // One frame is enough, as just the place where he stood at the kick is wanted. `isHeld`
        // vouches for a last taker.
        const Figure man = Footage::Read({&story.kick, 1}, false).At(0, story.takers.back().man);
        story.run = {Common::Extentions::ToXZVector(man.hips),
                     Common::Extentions::ToXZVector(story.way.back())};
        story.still = story.kick;
    }
    story.turned = std::min(story.turned, story.way.size() - 1);
    return story;
}
