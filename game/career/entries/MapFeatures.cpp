/*
 * Keeps the shared feature table in a function-local static.
 */
#include "game/career/entries/MapFeatures.h"

#include "runtime/core/Statics.h"

MapFeatures& MapFeatures::Now() {
    static rt::Static<MapFeatures> features;
    return *features;
}
