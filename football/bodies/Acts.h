#pragma once

#include "football/bodies/Motions.h"
#include "football/link/Setup.h"
#include "football/world/State.h"

/// How men carry out actions: when a motion begins, how it moves the root, and how foot, head or hands get to
/// the ball exactly in the frame of the contact.
namespace football {

/// Takes up a new intent, ends what is over. Once a frame for each player, before he moves.
void FollowIntent(State& state, const Setup& setup, int man);

/// Moves the root if the act does so; false: he runs on as usual.
bool MoveByAct(State& state, int man);

/// Works out where he will be at the contact, after everybody has moved.
void ForeseeMeeting(Player& player, float height, int frame);

/// Moves feet that hang from the hips; false: the stride moves them.
bool MoveFeetByAct(Player& player, float height, int frame);

Motion MotionOf(const Player& player, float height);

/// The whole posture: stride, act, and what is left of the motion before.
Posture ShownPosture(const Player& player, float height, int frame);

/// The legs' targets: a kicking foot leaves its stride for the ball.
void ShownFeet(const Player& player, const Posture& posture, float height, int frame, FootTarget (&feet)[2]);

/// Brings the hands to the ball: to `held` if he has it, else to the one he is about to touch.
void PlaceHands(Pose& pose, const Player& player, float height, int frame, const Vec3* held);

/// Men on the ground rest on their knees and arms, not in the grass.
void KeepAboveGround(Pose& pose, float height);

/// Where his posture would hold a ball between the hands.
Vec3 BallInHands(const Player& player, float height, int frame);

/// How far foot, head or hands are from where they should be at the ball.
float MissOf(const Pose& pose, const Player& player, float height, Vec3 ball);

/// He meets the ball with this action.
bool TouchesBall(Action action);

}   // namespace football
