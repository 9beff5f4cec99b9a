/*
 * Runs one form in two modes, founding a guild or editing it, as `isEditGuild` says. `Created`
 * wires the controls and sets the start values, the setters keep each value and its display
 * together, and `Filled` gathers them into the message that either mode sends. Saving an edit
 * blocks the screen until an answer, an error, the timeout or the end of the form calls
 * `StopWaiting`. Founding sends without blocking and switches to the guild once the server reports
 * success.
 */
#include "game/online/guilds/finding/UI_CreateOrEditGuild.h"

#include <algorithm>
#include <utility>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/GameConnection.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/UI_GuildEntry.h"
#include "game/online/guilds/finding/Win_SelectGuildFlag.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace {
constexpr float longestSaving = 10;   // s that the screen is blocked for an answer
}

void UI_CreateOrEditGuild::Describe(rt::Fields<UI_CreateOrEditGuild>& saved) {
    saved("isEditGuild", &UI_CreateOrEditGuild::isEditGuild);
    saved("maxRecuritLevel", &UI_CreateOrEditGuild::maxRecuritLevel);
    saved("recuritLeft", &UI_CreateOrEditGuild::recuritLeft);
    saved("recuritRight", &UI_CreateOrEditGuild::recuritRight);
    saved("recuritText", &UI_CreateOrEditGuild::recuritText);
    saved("recuritLevelLeft", &UI_CreateOrEditGuild::recuritLevelLeft);
    saved("recuritLevelRight", &UI_CreateOrEditGuild::recuritLevelRight);
    saved("recuritLevelText", &UI_CreateOrEditGuild::recuritLevelText);
    saved("priceText", &UI_CreateOrEditGuild::priceText);
    saved("guildName", &UI_CreateOrEditGuild::guildName);
    saved("descriptionInput", &UI_CreateOrEditGuild::descriptionInput);
    saved("selectFlagBtn", &UI_CreateOrEditGuild::selectFlagBtn);
    saved("selectFlag", &UI_CreateOrEditGuild::selectFlag);
    saved("CreateGuild", &UI_CreateOrEditGuild::CreateGuild);
}

void UI_CreateOrEditGuild::Created() {
    guildName->limit = GuildLimits::LongestName;
    // An existing guild keeps its name; `Filled` still sends it along with the edit.
    guildName->isReadOnly = isEditGuild;
    descriptionInput->limit = GuildLimits::LongestDescription;
    priceText->SetText(std::to_string(GuildLimits::Price));
    ui::Show(ui::ParentOf(priceText), !isEditGuild);
    CreateGuild->Owner().GetBelow<StringID>(true)->SetString(isEditGuild ? "save" : "create");
    // The handler is chosen once, here. Changing `isEditGuild` afterwards would leave the button
    // with the handler of the other mode.
    CreateGuild->Clicked.Add(
        this, isEditGuild ? &UI_CreateOrEditGuild::OnEditGuildSave : &UI_CreateOrEditGuild::OnCreateGuild);

    selectFlagBtn->Clicked.Add(this, &UI_CreateOrEditGuild::OnSelectFlag);
    recuritLeft->Clicked.Add({this, [this] { SetRecruitment(true); }});
    recuritRight->Clicked.Add({this, [this] { SetRecruitment(false); }});
    // The level is read at the press, not when the button is wired. A step past either end is
    // harmless because `SetLevel` clamps it.
    recuritLevelLeft->Clicked.Add({this, [this] { SetLevel(leastLevel - 1); }});
    recuritLevelRight->Clicked.Add({this, [this] { SetLevel(leastLevel + 1); }});
    // A new form starts with a random badge, and `Refresh` replaces it with the guild's own. If
    // there is no badge to pick, the name stays empty until one is set.
    if (const auto badge = rt::Random::Shared().Pick(FlagHelper::GetAllBadges())) SetFlag(badge->Name());
    // Setting the values they already have brings texts and arrows in line with the fields.
    SetRecruitment(recruits);
    SetLevel(leastLevel);
}

void UI_CreateOrEditGuild::Destroyed() {
    // Without this, a form destroyed while saving would leave the blocking window open.
    StopWaiting();
}

void UI_CreateOrEditGuild::Refresh(const Srv::GuildBaseInfo& info) {
    guildName->SetText(info.name());
    descriptionInput->SetText(info.description());
    SetFlag(info.flag());
    SetRecruitment(info.recruitment());
    // The setter clamps: a level above `maxRecuritLevel` is shown as that maximum, and the next
    // save sends the maximum.
    SetLevel(info.levellimit());
}

void UI_CreateOrEditGuild::OnSelectFlag() {
    // The window may fail to open, and then there is nothing to listen to. The chosen name arrives
    // in `SetFlag`.
    if (auto* picker = Common::ViewManager::Instance().OpenWindow<Win_SelectGuildFlag>(
            Common::WindowID::Win_SelectGuildFlag))
        picker->OnSelectFlag.Add(this, &UI_CreateOrEditGuild::SetFlag);
}

void UI_CreateOrEditGuild::SetFlag(const std::string& name) {
    selectFlagName = name;
    guilds::ShowFlag(selectFlag, name);
}

void UI_CreateOrEditGuild::SetRecruitment(bool isOpen) {
    recruits = isOpen;
    recuritText->SetString(isOpen ? "open" : "close");
    // The left arrow opens recruitment and the right one closes it, so the arrow that would change
    // nothing is disabled.
    recuritLeft->SetInteractable(!isOpen);
    recuritRight->SetInteractable(isOpen);
}

void UI_CreateOrEditGuild::SetLevel(int level) {
    // `maxRecuritLevel` must not be below `MinLevel`, or `std::clamp` has no defined result. In a
    // range of 1 to 50, a request for 51 gives 50 and disables the right arrow.
    leastLevel = std::clamp(level, GuildManger::MinLevel, maxRecuritLevel);
    recuritLevelText->SetText(std::to_string(leastLevel));
    recuritLevelLeft->SetInteractable(leastLevel > GuildManger::MinLevel);
    recuritLevelRight->SetInteractable(leastLevel < maxRecuritLevel);
}

Srv::GuildBaseInfo UI_CreateOrEditGuild::Filled() const {
    Srv::GuildBaseInfo info;
    info.set_name(guildName->Text());
    info.set_flag(selectFlagName);
    info.set_description(descriptionInput->Text());
    info.set_recruitment(recruits);
    info.set_levellimit(leastLevel);
    return info;
}

void UI_CreateOrEditGuild::OnCreateGuild() {
    // Measured without the blanks at both ends, so a name made only of blanks counts as empty.
    if (rt::TextLength(rt::Trim(guildName->Text())) < GuildLimits::ShortestName)
        return guilds::Alert("warning_guild_name_length", {.closeOther = true});
    // A balance equal to the price is enough.
    if (ShopData::Instance().Medal < GuildLimits::Price)
        return guilds::Alert("warning_insufficient_gold", {.closeOther = true});
    Srv::CreateGuild request;
    *request.mutable_baseinfo() = Filled();
    GameConnection::Default().Send(Srv::CREATE_GUILD, request);
}

void UI_CreateOrEditGuild::OnEditGuildSave() {
    Srv::EditGuildInfo request;
    *request.mutable_info() = Filled();
    // The blocking window, the flag and the timer are in place before the message goes out, so
    // even an error reported at once finds a wait that `StopWaiting` can end.
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_BlockLoading);
    isSaving = true;
    Schedule(&UI_CreateOrEditGuild::GiveUpSaving, longestSaving);
    GameConnection::SendWithErrorHandler(Srv::EDIT_GUILD_INFO, request,
                                         {this, &UI_CreateOrEditGuild::GiveUpSaving});
}

void UI_CreateOrEditGuild::GiveUpSaving() {
    // Both the timer and the error handler come here. Ending the wait cancels the timer, so an
    // error after 3 seconds is not followed by the timeout at 10.
    StopWaiting();
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection);
}

void UI_CreateOrEditGuild::StopWaiting() {
    // Does nothing unless a save is pending, so it may be called from every exit. The blocking
    // window is closed only if this form has opened it.
    if (!std::exchange(isSaving, false)) return;
    CancelSchedule(&UI_CreateOrEditGuild::GiveUpSaving);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_BlockLoading);
}

void UI_CreateOrEditGuild::ReceiveGameMessage(const Common::GameMessage& message) {
    // The mode is tested along with the code, so a form for founding does not react to a saved
    // edit, nor the other way round.
    if (isEditGuild && message.OpCode == Srv::EDIT_GUILD_INFO) {
        StopWaiting();
        Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_EditGuild);
    }
    // After a refusal this handler changes nothing, and the form keeps its entries for another
    // try.
    if (!isEditGuild && message.OpCode == Srv::CREATE_GUILD &&
        message.Parse<Srv::CreateGuildResponse>().sucess()) {
        guilds::Alert("info_guild_created", {.isGoodNews = true});
        UI_GuildEntry::SwitchOn();
    }
}
