/*
 * Draws hair colours from the lists of a hair and turns beard colour indexes into colours, through
 * one table that all beards share and AvatarCatalogue::Load fills.
 */
#include "game/avatar/catalogue/AvatarItems.h"

#include <algorithm>

#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"

static rt::Static<std::vector<rt::Color>> beardColorTable;

int HairInfo::RandomHairColorIndex(bool female) const {
    return rt::Random::Shared().Pick(GetHairColors(female));
}

int HairInfo::RandomHairSpecColorIndex(bool female) const {
    return rt::Random::Shared().Pick(GetHairSpecColors(female));
}

std::vector<rt::Color>& BeardInfo::BeardColors() {
    return *beardColorTable;
}

rt::Color BeardInfo::ColorAt(int index) {
    const std::vector<rt::Color>& colors = BeardColors();
    // With 6 colours, index 9 takes the last one, 5, and index -1 takes 0; an empty table gives
    // black.
    return colors.empty() ? rt::Color{0, 0, 0} : colors[std::clamp<int>(index, 0, colors.size() - 1)];
}

int BeardInfo::FirstOf(const std::vector<int>& indexes) const {
    return !indexes.empty() ? indexes[0] : BeardColorIndexes.empty() ? 0 : BeardColorIndexes[0];
}
