#pragma once

#include "game/foundation/Event.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/tween/Tween.h"

class ProfilePic;
class StringID;
namespace rt {
class UiGraphic;
class UiImage;
class UiRawImage;
class UiText;
}   // namespace rt

/// The search for an opponent, and then the two face to face. The lobby opens it; after a found duel it
/// stays, as the match's loading screen, until the match closes it.
class Win_PvPMatching : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PvPMatching>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    /// The opponent is the one that the match is set up for.
    void ShowFound();

    rt::Callbacks<> OnCancel;      // by the player, while searching
    rt::Callbacks<> OnMatchOver;   // the two have met: time to load the match

private:
    struct TierDisplay {
        rt::Ref<rt::UiGraphic> background;
        rt::Ref<rt::UiImage> icon;
        rt::Ref<StringID> name;
        rt::Ref<rt::Object> elite;
    };

    rt::Routine ShowHeroWaiting();
    rt::Routine SayWhyItTakesLong();
    void OnCancelClick();
    static void SetTierDisplay(const TierDisplay& display, int tier, int subTier, int stars);
    rt::Routine CoFoundMoveUpThenFound();
    void HandleTimelineUnloaded();

    rt::Ref<ProfilePic> myProfile, oppoProfile;
    rt::Ref<rt::UiImage> myNation, oppoNation;
    rt::Ref<rt::UiText> myName, oppoName;   // each on a plate, with its flag
    rt::Ref<rt::UiGraphic> myTier, oppoTier;
    rt::Ref<rt::UiImage> myTierIcon, oppoTierIcon;
    rt::Ref<StringID> myTierText, oppoTierText;
    rt::Ref<rt::Object> mySubTierElite, oppoSubTierElite;
    rt::Ref<rt::Object> nobody;   // the outline of a man, opposite
    rt::Ref<rt::Object> searching, turns, loading;
    rt::Ref<rt::Button> cancelBtn;
    rt::Ref<rt::UiRawImage> timelineScreen;
    float foundMoveUp = 500;   // on a screen of 9 : 16

    bool found = false;
    rt::Tween foundMoveSeq;
    Common::Listening unloads;
};
