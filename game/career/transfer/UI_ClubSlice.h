#pragma once

#include <string>
#include <vector>

#include "game/gamedata/career/Club.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

class UI_Crest;

/// One club in a list of offers: a slice in its ink with crest, name and shirt. One that is locked has no
/// ink.
class UI_ClubSlice : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ClubSlice>& saved);

    /// Unlocked, with its nation below the name. False when its league has no colours.
    bool Show(const PZ::GameData::Club& club, bool withFlag);
    /// A text of the interface in the nation's place; it may name a number.
    void ShowNote(std::string_view id, int number = 0);
    /// Above the name; empty for none.
    void ShowBadge(std::string_view id);
    /// `nameId`: a text of the interface that hides who it is.
    void Lock(std::string_view nameId = {});

    rt::Toggle& Choice() const { return *Get<rt::Toggle>(); }
    /// Its shirt has neither come nor failed.
    bool AwaitsShirt() const { return awaitsShirt; }

private:
    rt::Ref<rt::Object> printed, locked, unknown;
    rt::Ref<rt::UiGraphic> field, panel, deco0, deco1;
    rt::Ref<UI_Crest> crest;
    rt::Ref<rt::UiRawImage> uniform;
    rt::Ref<rt::UiImage> flag;
    rt::Ref<rt::Object> flagGroup;
    rt::Ref<rt::UiText> clubName, nation;
    rt::Ref<StringID> badge;
    int shownKit = 0;
    bool awaitsShirt = false;
};
