#pragma once

#include "tools/contentc/frame/Check.h"

namespace content {

// Who meets whom, and when. Both hold for whatever club and nation the player chooses.

void KindsOfMatchCanBePlayed(Check& check);
void OpponentsExist(Check& check);

}   // namespace content
