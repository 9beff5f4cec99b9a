#pragma once

#include "game/foundation/Event.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// In Arabic and Persian the children of its object, or all below it, or only that itself, swap sides. Their
/// labels begin at the other end, layout groups fill up from the right, bars too, and arrows point the other
/// way. What stands on a slanted plate keeps to its slant.
class ReadingDirection : public rt::Component {
public:
    static void Describe(rt::Fields<ReadingDirection>& saved) {
        saved("itself", &ReadingDirection::itself);
        saved("deep", &ReadingDirection::deep);
        saved("stays", &ReadingDirection::stays);
        saved("rise", &ReadingDirection::rise);
        saved("keepsFoot", &ReadingDirection::keepsFoot);
        saved("inColumn", &ReadingDirection::inColumn);
        saved("isMirrored", &ReadingDirection::isMirrored);   // a copy is not turned twice
    }

private:
    void Created() override;
    void OnSetLanguage(const LanguageSetting::eLanguage&) { Follow(); }
    void Follow();
    void TurnBelow(rt::Object& object, float up);

    bool itself = false;      // what lies below keeps its sides
    bool deep = false;        // down to those that have a `ReadingDirection` of their own
    bool stays = false;       // while what lies above swaps sides
    float rise = 0;           // and how much higher they stand then
    bool keepsFoot = false;   // while its own lower edge stays
    bool inColumn = false;    // keeps off the sides of a wide window then: a head's right end is thin
    bool isMirrored = false;
    Common::Listening listening;
};
