#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

class ProfilePic;

/// The end of a run through a chapter of the champion road; its parameter tells whether the run was won. A
/// lost one is reset only when the player confirms. It stays open: `AfterConfirm` leaves the match.
class Win_InstanceSettlement : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_InstanceSettlement>& saved);
    static void Open(bool champion, const rt::Delegate<>& afterConfirm);
    void OnOpen(const std::any& parameter) override;

    rt::Delegate<> AfterConfirm;

private:
    void Confirm();

    rt::Ref<StringID> title;
    rt::Ref<rt::UiText> round, goal, assist;
    rt::Ref<rt::Button> confirmBtn;
    rt::Ref<rt::UiImage> confirmIcon;
    rt::Ref<ProfilePic> myProfile;
    std::vector<rt::Ref<rt::Object>> won, lost;   // what shows in either case

    int season = 0;
    bool champion = false, isConfirmed = false;
};
