#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"

/// Stands beside a tapped member. Everybody may mute him; the leader may remove him or hand him the lead.
class Win_GuildMemberMenu : public Common::WindowBase {
public:
    struct Parameter {
        bool IsGuildCdr = false;
        int SelectPlayerId = -1;
        rt::Vec2 ClickScreenPos;   // pixels
    };
    static void Describe(rt::Fields<Win_GuildMemberMenu>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void StandAt(rt::Vec2 pixel);
    void OnMute();
    void Promot();   // sic
    void KickOut();

    rt::Ref<rt::Button> kickOutBtn, promotBtn, muteBtn, bgBtn;
    rt::Ref<rt::UiBox> bg;
    rt::Ref<rt::Object> arrorRect, arror2Rect;   // sic; the tips of the tall and of the short menu

    int targetPlayerId = -1;
    bool canMute = true;
};
