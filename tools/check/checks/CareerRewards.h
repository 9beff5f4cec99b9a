#pragma once

/// Careers without their matches: the game's own rules of chests, cards and events pay what each win brings,
/// and a table tells what a player gets in each season. Only luck differs between careers.
///
/// A reward that needs a video or a visit is taken as often as such a player takes it.
namespace careerrewards {

/// So many careers for each kind of player. False when a season of somebody's lacks rewards, or when his
/// cards come to an end.
bool Check(int careers);

/// What the bags of the daily match and the jigsaw hold in each of the first three months. False when tickets
/// lie in more than one of five.
bool CheckMonths(int careers);

}   // namespace careerrewards
