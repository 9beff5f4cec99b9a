#pragma once

#include <array>
#include <optional>

#include "game/gamedata/career/Club.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

class UI_Crest;

struct CampSide {
    const PZ::GameData::Club* club = nullptr;   // never none once it is handed out
    int kit = 0;                                // one that the other side's does not clash with
};
using CampSides = std::array<CampSide, 2>;   // A, B

/// Of the daily scene with this index; none when there is no such scene, or it lacks a club.
std::optional<CampSides> CampSidesOf(int day);
/// Camp A's share of a bar: both keep some room.
float CampShare(int scoreA, int scoreB);

/// A camp in small: the shirt of a club, the flag of a nation.
class UI_CampSign : public rt::Component {
public:
    static void Describe(rt::Fields<UI_CampSign>& saved);
    void Show(const CampSide& side);

private:
    rt::Ref<rt::UiRawImage> uniform;
    rt::Ref<UI_Crest> nation;   // none: nations show their shirt too
};
