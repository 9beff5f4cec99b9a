#pragma once

/// What game and server both hold a duel to, in seconds.
namespace DuelLimits {

constexpr float LostSilence = 5;   // without a word from the other end: the link counts as lost

}   // namespace DuelLimits
