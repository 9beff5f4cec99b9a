/*
 * Makes the buff windows and the slot view known by name, and provides the start step that loads
 * the running event.
 */
#include "game/match/buffs/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/buffs/BuffView.h"
#include "game/match/buffs/Win_BuffDescription.h"
#include "game/match/buffs/Win_BuffPrompt.h"
#include "runtime/scene/Registry.h"

void RegisterBuffs() {
    rt::Register<Win_BuffDescription>("Win_BuffDescription");
    rt::Register<Win_BuffPrompt>("Win_BuffPrompt");

    // On no template that ships, and added by no code:
    rt::Register<BuffView>("BuffView");

    // `Init` forces the update, which keeps the saved wins.
    Common::StartSteps::Provide("BuffManager::Init", [] { BuffManager::Instance().Init(); });
}
