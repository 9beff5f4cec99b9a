#include "game/match/replay/AnalogGlitch.h"

void AnalogGlitch::Describe(rt::Fields<AnalogGlitch>&) {}
void AnalogGlitch::Enabled() {}
void AnalogGlitch::Disabled() {}
