/*
 * Works out the story of a clip, then two lists of shots for it; without frames or a story both
 * lists stay empty.
 */
#include "game/match/replay/GoalPlan.h"

GoalPlan GoalPlan::Make(std::span<const EngineFrame> frames, const Task& task) {
    GoalPlan plan{.task = task};
    if (frames.empty()) return plan;
    ReplaySurroundings around = task.around;
    // Turned round like the footage: a box from x = -50 to -40 becomes one from 40 to 50, so least
    // and most change places.
    for (rt::Bounds& thing : around.things)
        if (task.isSave)
            thing = {{-thing.most.x, thing.least.y, -thing.most.z},
                     {-thing.least.x, thing.most.y, -thing.least.z}};
    const Footage footage = Footage::Read(frames, task.isSave);
    // From the engine's count to a place in the clip.
    plan.story =
        GoalStory::Read(footage, task.goalFrame - frames.front().Number(), task.scorer, task.isOwnGoal);
    if (!plan.story) return plan;
    plan.views[0] = PlanShots(footage, *plan.story, task.aspect, around);
    plan.views[1] = PlanShots(footage, *plan.story, task.aspect, around, plan.views[0]);
    return plan;
}
