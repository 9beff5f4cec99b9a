#pragma once

#include "football/Match.h"
#include "football/link/Samples.h"
#include "football/play/PenaltySave.h"
#include "tools/common/bots/Bots.h"

/// The plain player's answer to whatever is asked; at a penalty he dives the right way.
inline football::Reply BotReply(const football::Match& match) {
    const auto& shot = match.Settings().shot;
    if (IsPenaltySave(match.Settings())) return football::Reply::Dive({shot[0], shot[1]});
    return bots::Plain(bots::SightOf(match));
}
