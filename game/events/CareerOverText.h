#pragma once

#include <string>

#include "runtime/scene/Component.h"

/// After the career's last match its label asks for matches that are won again: no new ones come, and those
/// count.
class CareerOverText : public rt::Component {
public:
    static void Describe(rt::Fields<CareerOverText>& saved);
    static bool IsCareerOver();

private:
    void Start() override;

    std::string text;   // an id
};
