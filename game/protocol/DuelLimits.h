#pragma once

/// What game and server both hold a duel to, in seconds.
namespace DuelLimits {

constexpr float LostSilence = 5;   // without a word from the other end: the link counts as lost
constexpr float Patience = 10;     // of somebody who is ready; then leaving before the kick-off is no fault

}   // namespace DuelLimits
