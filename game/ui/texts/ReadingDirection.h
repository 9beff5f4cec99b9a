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
        saved("turnsSlope", &ReadingDirection::turnsSlope);
        saved("isMirrored", &ReadingDirection::isMirrored);   // a copy is not turned twice
    }

private:
    void Created() override;
    void OnSetLanguage(const LanguageSetting::eLanguage&) { Follow(); }
    void Follow();
    void TurnBelow(rt::Object& object, float up);
    void TurnSlope();

    bool itself = false;       // what lies below keeps its sides
    bool deep = false;         // down to those that have a `ReadingDirection` of their own
    bool stays = false;        // while what lies above swaps sides
    float rise = 0;            // and how much higher they stand then, but not in their wide form
    bool keepsFoot = false;    // while its own lower edge stays
    bool turnsSlope = false;   // of its head too, where its words hang on the sides of a wide window
    bool isMirrored = false;
    Common::Listening listening;
};
