#pragma once

#include "runtime/scene/Component.h"

/// Prints the bands behind the headline on its object, and its letters, in the inks of the hero's club.
class UI_ClubBands : public rt::Component {
    void Start() override;
};
