/*
 * Keeps the cloth enabled last as the instance, until that one is disabled.
 */
#include "game/stadium/stands/Tifo.h"

#include "runtime/core/Statics.h"

static rt::Static<rt::Ref<Tifo>> tifoInstance;

Tifo* Tifo::Instance() {
    return tifoInstance->Get();
}

void Tifo::Enabled() {
    *tifoInstance = this;
}

void Tifo::Disabled() {
    // A cloth enabled in the meantime must stay the instance.
    if (Instance() == this) *tifoInstance = nullptr;
}
