#pragma once

#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

namespace PZ::GameData {
struct Club;
}

/// A team in a row of the champion road: its shirt, which comes some frames later, and its name.
class UI_RoadClub : public rt::Component {
public:
    static void Describe(rt::Fields<UI_RoadClub>& saved);
    void Show(const PZ::GameData::Club& club, int kit);

    rt::Ref<rt::UiText> name;

private:
    rt::Ref<rt::UiRawImage> uniform;
};
