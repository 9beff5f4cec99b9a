/*
 * Turns the scripted orders of a level into an intent for a man without the ball, or into a kick
 * or dribble for the man who has it. A run is remembered by its index in the man's mind, so that
 * it can outlast what set it off; a script for the ball is looked up afresh at each call. Asking
 * whether a ball script exists and playing it go through the same lookup, so both agree as long as
 * the state has not changed in between.
 */
#include "football/play/Scripts.h"

#include "football/play/Sense.h"
#include "football/play/ball/OnBall.h"

namespace football {
namespace {

// A negative `from` or `to` in the script stands for anybody. A shot does not count as a pass.
bool WasPassed(const State& state, const Script& script) {
    const Flight& flight = state.play.flight;
    if (!flight.open || flight.shot) return false;
    return (script.from < 0 || flight.from == script.from) && (script.to < 0 || flight.to == script.to);
}

// A pass can set off just a run to a place that names a passer or a receiver. With neither named,
// any pass at all would match.
bool Applies(const State& state, const Script& script) {
    const bool byPass = script.kind == Script::RunTo && (script.from >= 0 || script.to >= 0);
    return script.area.Holds(state.ball.position) || (byPass && WasPassed(state, script));
}

bool IsRun(const Script& script) {
    return script.kind == Script::RunForward || script.kind == Script::RunTo;
}

/// Once what set it off has passed. A run to a place goes on until he is there or the ball has found him.
bool IsRunOver(const State& state, int man, const Script& script) {
    const Player& player = state.players[man];
    // `runsSince` is renewed in each frame that sets off a run, so it takes a touch after the last
    // such frame to end this one. A run forward has no place to reach and ends with its trigger.
    if (script.kind == Script::RunForward || player.touchFrame > player.mind.runsSince) return true;
    // Arriving does not end a run to a man or one with a facing to hold: he stays at his post.
    return script.target < 0 && script.facing < 0 && Distance(player.position, script.point) < 0.6f;
}

bool IsMarked(const State& state, int man) {
    const int team = state.TeamOf(man);
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other)
        if (Distance(state.players[other].position.Flat(), state.players[man].position.Flat()) < 2)
            return true;
    return false;
}

/// The script for the man on the ball, if there is one here.
const Script* BallScript(const State& state, const Setup& setup, int man) {
    for (const Script& script : setup.players[man].scripts) {
        if (IsRun(script) || !script.area.Holds(state.ball.position)) continue;
        const bool toMan = script.kind == Script::PassTo && script.target >= 0;
        // An entry that cannot be played is passed over, not the whole list, so a later one may
        // still apply.
        if (toMan && (script.target >= state.Count() || script.target == man)) continue;
        if (toMan && setup.keys.ai_invalidate_passto && IsMarked(state, script.target)) continue;
        return &script;
    }
    return nullptr;
}

/// A scripted runner waits on the offside line, but not for ever.
void WaitOnside(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const int team = state.TeamOf(man);
    // Times `side`, x grows towards the goal he attacks for both teams. With the offside line at
    // 30 the limit is 29.7; a man of team 1 bound for x = -40 is sent to -29.7 instead.
    const float side = Side(team), line = state.play.teams[team].offsideLine - 0.3f;
    if (!setup.keys.ai_offside || state.play.side != team || player.intent.point.x * side < line) return;
    // Once a pass is under way he may cross the line.
    if (state.play.flight.open) return;
    // The clock starts when he is within a metre of the limit, not when the run begins; 0 means
    // that he is not waiting yet.
    if (player.position.x * side > line - 1 && player.mind.waitsSince == 0)
        player.mind.waitsSince = state.frame;
    const int patience = static_cast<int>(setup.keys.new_runto_offside_time * FramesPerSecond);
    const bool waited = player.mind.waitsSince > 0 && state.frame > player.mind.waitsSince + patience;
    if (!waited) player.intent.point.x = line * side;
}

}   // namespace

bool RunByScript(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const std::vector<Script>& scripts = setup.players[man].scripts;
    if (scripts.empty()) return false;
    int8_t& running = player.mind.script;
    if (player.mind.job == Job::Run &&
        player.mind.dueFrame > state.frame) {   // the hint has promised him a pass
        running = -1;
        return false;
    }
    for (std::size_t i = 0; i < scripts.size(); ++i)
        if (IsRun(scripts[i]) && Applies(state, scripts[i])) {
            // A new script gets a fresh wait at the offside line. The same one, set off again in
            // the next frame, must keep its clock or the wait would never end.
            if (running != static_cast<int8_t>(i)) player.mind.waitsSince = 0;
            player.mind.runsSince = state.frame;
            running = static_cast<int8_t>(i);
            break;
        }
    if (running < 0 || running >= static_cast<int>(scripts.size())) return false;
    const Script& script = scripts[running];
    // Both are needed: while the trigger holds, the run goes on even if he has arrived or touched
    // the ball.
    if (!Applies(state, script) && IsRunOver(state, man, script)) {
        running = -1;
        // Another job may have been given to him meanwhile; that one is left alone.
        if (player.mind.job == Job::Script) player.mind.job = Job::Place;
        return false;
    }
    player.mind.job = Job::Script;
    Intent& intent = player.intent;
    const float top = TopSpeed(state, setup, man);
    intent.speed = script.speed > 0 ? std::min(script.speed, top) : top;
    intent.arrives = true;
    intent.faces = false;
    if (script.kind == Script::RunForward) {
        const float side = Side(state.TeamOf(man));
        const float end = setup.keys.pitchHalfW - 4;
        // Always 10 m ahead of him, but no nearer to the goal line than 4 m. With a half length of
        // 55, a man of team 1 at x = -45 gets min(55, 51), so -51.
        intent.point = {std::min(player.position.x * side + 10, end) * side, player.position.y, 0};
    } else {
        const bool toMan = script.target >= 0 && script.target < state.Count();
        // A target that is not on the pitch falls back to the point of the script.
        intent.point = toMan ? state.players[script.target].position : script.point;
        const float near = toMan ? 1.5f : 0.4f;
        if (Distance(intent.point.Flat(), player.position.Flat()) < near) {
            intent.speed = 0;
            intent.faces = true;
            intent.facing = script.facing >= 0
                                ? script.facing
                                : FacingAngle(state.ball.position.Flat() - player.position.Flat());
        }
    }
    // Must come last, since it pulls back the point that was chosen above.
    WaitOnside(state, setup, man);
    return true;
}

bool HasBallScript(const State& state, const Setup& setup, int man) {
    return BallScript(state, setup, man) != nullptr;
}

bool PlayByScript(State& state, const Setup& setup, int man) {
    const Script* script = BallScript(state, setup, man);
    if (!script) return false;
    Player& player = state.players[man];
    // A kick is prepared already; a second one would replace it. True keeps his own mind out of
    // it.
    if (player.mind.touch.kind == Touch::Kick) return true;
    if (script->kind == Script::DribbleTo) {
        const Vec2 way = script->point.Flat() - player.position.Flat();
        // Renewed for 20 frames at each call, and stopped within a metre of the point.
        player.mind.goesUntil = Length(way) > 1 ? state.frame + 20 : 0;
        player.mind.heading = Unit(way, player.mind.heading);
        return true;
    }
    if (state.frame < state.play.ownedSince + 15) return true;   // the ball must be under control first
    Reply reply;
    if (script->kind == Script::Shoot) {
        const float corner = setup.keys.goalHalfWidth - 0.8f;
        reply.kind = Reply::Shot;
        // Aims 0.8 m inside the post on the other side from the ball, at a height of 1 m.
        reply.aim = {GoalOf(setup, state.TeamOf(man)).x, state.ball.position.y > 0 ? -corner : corner, 1};
    } else {
        reply.target = script->target;
        reply.aim = script->point;
    }
    PrepareKick(state, setup, man, reply);
    return true;
}

}   // namespace football
