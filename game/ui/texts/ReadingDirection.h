#pragma once

#include <string>

#include "game/foundation/Event.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// In Arabic and Persian the children of its object, or only that itself, swap sides, and their labels begin
/// at the other end. Such a label needs a `TextFixer` that does not align it.
class ReadingDirection : public rt::Component {
public:
    static void Describe(rt::Fields<ReadingDirection>& saved) {
        saved("itself", &ReadingDirection::itself);
        saved("rise", &ReadingDirection::rise);
        saved("isOnSlope", &ReadingDirection::isOnSlope);
        saved("arrow", &ReadingDirection::arrow);
        saved("isMirrored", &ReadingDirection::isMirrored);   // a copy is not turned twice
        saved("lifted", &ReadingDirection::lifted);
    }

private:
    void Created() override;
    void OnSetLanguage(const LanguageSetting::eLanguage&) { Follow(); }
    void Resized() override { FollowSlope(); }
    void Follow();
    void FollowSlope();

    bool itself = false;
    float rise = 0;                // and how much higher they stand then
    bool isOnSlope = false;        // its lower edge rises to the right: the wider, the higher
    std::string arrow = "Arrow";   // the child of this name points the other way
    bool isMirrored = false;
    float lifted = 0;   // for that edge
    Common::Listening listening;
};
