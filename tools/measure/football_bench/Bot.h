#pragma once

#include "football/Match.h"
#include "football/link/Samples.h"

/// A simple player: shoots when the engine suggests it or the goal is near, else passes where it suggests.
inline football::Reply BotReply(const football::Match& match) {
    using namespace football;
    const State& state = match.Now();
    const Question& question = state.play.question;
    const Vec2 goal{match.Settings().keys.pitchHalfW, 0};
    Reply reply;
    if (question.player == 0 && state.play.taker >= 0) {   // a penalty to save
        const auto& shot = match.Settings().shot;
        return Reply::Dive({shot[0], shot[1]});
    }
    if (question.shoot || Distance(question.ball.Flat(), goal) < 22) {
        reply.kind = Reply::Shot;
        const float corner = match.Settings().keys.goalHalfWidth - 0.8f;
        reply.aim = {goal.x, question.ball.y > 0 ? -corner : corner, 1};   // inside the far post
    } else {
        reply.target = question.target;
        reply.aim = question.ball + question.suggestion;
    }
    return reply;
}
