/*
 * Declares a form that keeps the chosen flag, recruitment and level in plain fields, while name
 * and description live in their text fields. The setters change value and display together, and
 * sending reads the values back through `Filled`.
 */
#pragma once

#include <string>

#include "game/net/link/GameMsgListener.h"
#include "game/protocol/GuildLimits.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;
namespace Srv {
class GuildBaseInfo;
}

/// The form that founds a guild, and inside `Win_EditGuildInfo` changes it. It pays nothing: `GuildManger`
/// does, when the server has agreed.
class UI_CreateOrEditGuild : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<UI_CreateOrEditGuild>& saved);

    // Overwrites whatever has been entered. It belongs after `Created`, which would otherwise
    // replace the guild's flag with a random one.
    void Refresh(const Srv::GuildBaseInfo& info);
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void Destroyed() override;
    void OnSelectFlag();
    void SetFlag(const std::string& name);
    void SetRecruitment(bool isOpen);
    void SetLevel(int level);
    Srv::GuildBaseInfo Filled() const;
    void OnCreateGuild();
    void OnEditGuildSave();
    void GiveUpSaving();
    void StopWaiting();

    // Has to be settled before `Created`, which sets up the form by it.
    bool isEditGuild = false;
    int maxRecuritLevel = GuildLimits::HighestLevelLimit;   // sic, like the next
    rt::Ref<rt::Button> recuritLeft, recuritRight, recuritLevelLeft, recuritLevelRight;
    rt::Ref<StringID> recuritText;
    rt::Ref<rt::UiText> recuritLevelText, priceText;
    rt::Ref<rt::TextField> guildName, descriptionInput;
    rt::Ref<rt::Button> selectFlagBtn, CreateGuild;
    rt::Ref<rt::UiImage> selectFlag;

    // The name that is sent; `selectFlag` only shows its picture.
    std::string selectFlagName;
    bool recruits = true;
    // Change it through `SetLevel`, which keeps it in range and the arrows right.
    int leastLevel = GuildLimits::LeastLevel;
    // True from the press on save until `StopWaiting`.
    bool isSaving = false;
};
