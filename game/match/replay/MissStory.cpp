#include "game/match/replay/MissStory.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/protocol/frame_generated.h"

namespace {

rt::Vec3 BallIn(const EngineFrame& frame) {
    const auto& ball = *frame->BallPosRotation();
    return Common::Extentions::ToSceneVector({ball[0], ball[1], ball[2]});
}

}   // namespace

MissStory MissStory::Read(std::span<const EngineFrame> frames, std::span<const ReplayManager::Touch> touches,
                          int asked, int end) {
    MissStory story;
    if (frames.empty() || !frames.front()->Playercount()) return story;
    const int first = frames.front().Number(), last = frames.back().Number();
    const int firstOpponent = frames.front()->Playercount()->Get(0);
    while (!touches.empty() && touches.front().frame < first) touches = touches.subspan(1);
    if (touches.empty()) return story;
    int kick = touches.front().frame;
    story.kicker = touches.front().man < 0 ? asked : touches.front().man;

    const auto isOpponents = [&](const ReplayManager::Touch& touch) {
        return touch.frame > kick && touch.man >= firstOpponent && touch.man != story.kicker;
    };
    if (end <= kick || end > last) {
        const auto taken = std::ranges::find_if(touches, isOpponents);
        end = taken == touches.end() ? last : taken->frame;
    }
    for (const ReplayManager::Touch& touch : touches) {
        if (asked >= 0 || touch.frame >= end || touch.man >= firstOpponent) continue;
        kick = touch.frame;   // lost before anybody was asked: by the last who had it
        if (touch.man >= 0) story.kicker = touch.man;
    }
    for (const ReplayManager::Touch& touch : touches) {
        const bool isAtEnd = touch.frame == end && touch.man >= 0 && touch.man != story.kicker;
        if (!isAtEnd && !(isOpponents(touch) && touch.frame < end)) continue;
        std::erase(story.takers, touch.man);
        story.takers.push_back(touch.man);
        story.isHeld = isAtEnd;
    }

    story.kick = frames[kick - first];
    for (int frame = kick; frame <= end; ++frame) {
        story.end = frames[frame - first];
        story.way.push_back(BallIn(story.end));
        if (std::abs(story.way.back().x) > Court::pitchHalfW + 2 * Court::ballRadius) break;   // in a net
    }
    return story;
}
