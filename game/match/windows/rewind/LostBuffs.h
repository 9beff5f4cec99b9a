#pragma once

#include "runtime/scene/Component.h"

/// Shows which buffs of the running match are at stake. `buffLostText` is the sentence; the first child of
/// its parent holds three signs: power shot, wide aim, hero burst. Does nothing for none.
void ShowLostBuffs(const rt::Ref<rt::Object>& buffLostText);
