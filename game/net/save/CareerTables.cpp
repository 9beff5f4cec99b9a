/*
 * Holds one shared set of tables, default-built until Supply overwrites it as a whole.
 */
#include "game/net/save/CareerTables.h"

#include "runtime/core/Statics.h"

namespace {
rt::Static<CareerTables> current;
}

const CareerTables& CareerTables::Current() {
    return *current;
}
void CareerTables::Supply(CareerTables tables) {
    *current = std::move(tables);
}
