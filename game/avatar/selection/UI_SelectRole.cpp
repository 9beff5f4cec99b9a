/*
 * Fills the panel of nations and hands what is tapped there to its listeners. `Init` wires the
 * buttons, hides everything and builds the list; after that a flag's toggle stores its nation and
 * its place, and the confirm button passes the nation on. The places count through the recommended
 * nations and then the others, and `KindOfSelection` depends on that order.
 */
#include "game/avatar/selection/UI_SelectRole.h"

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/SyncDataBase.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

void UI_SelectRole::Describe(rt::Fields<UI_SelectRole>& saved) {
    saved("scrollRect", &UI_SelectRole::scrollRect);
    saved("flagOrigin", &UI_SelectRole::flagOrigin);
    saved("backBtn", &UI_SelectRole::backBtn);
    saved("confirmBtn", &UI_SelectRole::confirmBtn);
    saved("tipBg", &UI_SelectRole::tipBg);
    saved("title", &UI_SelectRole::title);
    saved("selectNextGroupAvatas", &UI_SelectRole::selectNextGroupAvatas);
}

void UI_SelectRole::Init() {
    SoundEffect::Instance().Play(SoundID::SelectRole, {.loop = true, .isBg = true});
    if (!PZ::ABTest::SwitchPlayerNew())
        selectNextGroupAvatas->Owner().GetBelow<rt::UiImage>(true)->SetSprite(
            FlagHelper::GetSprite("CommonSimple", "icon_player"));
    ui::OnClick(backBtn, this, &UI_SelectRole::Back);
    ui::OnClick(confirmBtn, this, &UI_SelectRole::OnConfirm);
    ui::OnClick(selectNextGroupAvatas, this, &UI_SelectRole::SelectNextGroupAvatar);
    DisableFlagPanel();
    HideTipText();
    ActiveSwitchPlayerBtn(false);
    Lookups::RequestCityInfo(false);
    StringLoader::Instance().CheckLocalLanguage();
    // Must be read before `InitFlagPanel`, which lists the nations by it. Hiding the button for
    // the next group above works with either value.
    planB = SyncIntData::GetInt(Srv::select_role) == 0;
    // A second `Init` must not add the flags again.
    if (allNations.empty()) InitFlagPanel();
}

void UI_SelectRole::InitFlagPanel() {
    nations = Candidates::ListNations(!planB);
    const rt::Object& content = scrollRect->content->Owner();
    for (const std::string& nation : nations.recommended) AddNation(nation, *content.Find("recommend"));
    for (const std::string& nation : nations.others) AddNation(nation, *content.Find("default"));
    content.Find("gap")->SetActive(!nations.others.empty() && !nations.recommended.empty());
    // One nation is switched on from the start, so that a confirm without a tap has something to
    // report. The two lists together must hold at least one nation.
    allNations.at(0)->SetOn(true);
}

void UI_SelectRole::AddNation(const std::string& nation, rt::Object& group) {
    rt::Object& cell = flagOrigin->Copy(group);
    cell.SetName(nation);
    cell.SetActive(true);
    cell.Find("flag/flag")->Get<rt::UiImage>()->SetSprite(FlagHelper::GetNationSprite(nation));
    ui::SetWritten(cell.Find("text")->Get<rt::UiText>(), PZ::GameData::GetNationName(nation));
    // Taken before the toggle is added, so the first flag has place 0 and the count runs on from
    // the recommended group into the other one.
    const int place = static_cast<int>(allNations.size());
    // The listener holds its own copy of the name. It ignores switching off, or the flag that is
    // left could overwrite the choice of the new one.
    allNations.emplace_back(cell.Get<rt::Toggle>())->Changed.Add({this, [this, nation, place](bool isOn) {
                                                                      if (!isOn) return;
                                                                      currentSelection = nation;
                                                                      selectIndex = place;
                                                                  }});
}

// The panel is made active and laid out before the list is moved, so the position refers to its
// real size. Stopping it first keeps an earlier swipe from carrying it away again.
void UI_SelectRole::ShowSelectFlagPanel() {
    Owner().SetActive(true);
    rt::Layout::RebuildNow(scrollRect->content->Owner());
    scrollRect->Stop();
    Resized();
    scrollRect->SetPosition({0, 1});
}

/// In a wide window the flags go on to its sides, and the title stands above their middle.
void UI_SelectRole::Resized() {
    if (!title) return;
    rt::TextStyle style = title->Style();
    style.align = rt::Canvas::IsWide()               ? rt::TextAlign::Center
                  : LanguageSetting::IsRightToLeft() ? rt::TextAlign::Right
                                                     : rt::TextAlign::Left;
    title->SetStyle(style);
}

void UI_SelectRole::ActiveSwitchPlayerBtn(bool active) {
    ui::Show(selectNextGroupAvatas, active && planB);
}

void UI_SelectRole::Update() {
    if (rt::Input::TakeBack()) Back();
}

void UI_SelectRole::Back() {
    DisableFlagPanel();
    OnBackEvent.Raise();
}

void UI_SelectRole::SelectNextGroupAvatar() {
    // Without a listener nobody would call back, and the button would stay disabled.
    if (OnSelectNextGroupAvatar.Empty()) return;
    selectNextGroupAvatas->SetInteractable(false);
    // Holds the button and not `this`, and checks it, because the answer can come after the button
    // is gone.
    OnSelectNextGroupAvatar.Raise([button = selectNextGroupAvatas] {
        if (button) button->SetInteractable(true);
    });
    EventLog::LogEvent("switch_player");
}

/// 0 his own country, 1 a near one, 2 a recommended one, 3 any other.
int UI_SelectRole::KindOfSelection() const {
    if (selectIndex == 0 && nations.hasLocal) return 0;
    return selectIndex < nations.nearbyCount                      ? 1
           : selectIndex < nations.nearbyCount + nations.hotCount ? 2
                                                                  : 3;
}

void UI_SelectRole::OnConfirm() {
    if (!OnConfirmEvent.Empty()) {
        rt::Log::Info("GetLastSelectFlag:{0}", currentSelection);
        OnConfirmEvent.Raise(currentSelection);
        if (planB)
            EventLog::LogEvent(PZ::ABTest::SelectCountryNew() ? "select_nation2" : "select_nation1", "type",
                               KindOfSelection());
    }
    // A second press finds no listener, so it neither reports the nation nor logs it again.
    OnConfirmEvent.Clear();
    SaveOnServer::SeekOlderCopy();
}
