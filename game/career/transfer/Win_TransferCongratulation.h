/*
 * Puts the name of the player's season club, looked up in the game's texts, into the welcome line
 * each time the window opens.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"

/// A line of welcome over the transfer's cutscene, in the classic style.
class Win_TransferCongratulation : public Common::WindowBase {
public:
    // Ties the saved name to the reference that OnOpen writes through; nothing else in the class
    // sets it.
    static void Describe(rt::Fields<Win_TransferCongratulation>& saved) {
        saved("congrat", &Win_TransferCongratulation::congrat);
    }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        congrat->SetString("transfer_congrat",
                           {PZ::GameData::GetString(PZ::GameData::MySeasonClub()->NameStr)});
    }

private:
    rt::Ref<StringID> congrat;
};
