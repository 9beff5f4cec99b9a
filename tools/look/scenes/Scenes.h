#pragma once

#include "game/stadium/MatchPicture.h"

/// One man in several postures, from both sides and at three sizes.
void DrawMen();
/// After a goal, from near.
void DrawCloseUp();
/// The pitch with goal and ball; the aiming moment; open play with both teams.
void DrawPitchScene();
void DrawAim();
void DrawPlay();
/// Cloud, night, rain and snow.
void DrawWeather();
/// A moment that the match engine has played.
void DrawEngine();

// The same for benchmarks: they fill a picture and return where it is seen from.
StadiumLook Harwick();
rt::View FillPitch(MatchPicture& picture);
rt::View FillAim(MatchPicture& picture);
rt::View FillCloseUp(MatchPicture& picture);
rt::View FillPlay(MatchPicture& picture);
rt::View FillEngine(MatchPicture& picture);
/// The third time that the match engine asks for a kick.
std::vector<std::byte> PlayedFrame();
/// 22 men and three officials in the match engine's order.
void AddTeams(MatchPicture& picture);
