/*
 * Shows a level field and a button that wipes the save, if the local data carries the cheated
 * mark. Otherwise Start hides both and returns before the field is filled or the button gets a
 * handler. SelectLevel does not turn the text into a number, so whoever reads it has to cope with
 * letters or an empty string.
 */
#include "game/online/menu/UI_MainmenuCheat.h"

#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/device/AppLife.h"
#include "runtime/ui/TextField.h"

void UI_MainmenuCheat::Describe(rt::Fields<UI_MainmenuCheat>& saved) {
    saved("selectSceneUI", &UI_MainmenuCheat::selectSceneUI);
    saved("selectScenes", &UI_MainmenuCheat::selectScenes);
    saved("totalScenes", &UI_MainmenuCheat::totalScenes);
    saved("clearSaveButton", &UI_MainmenuCheat::clearSaveButton);
}

void UI_MainmenuCheat::Start() {
    const bool isDeveloper = LocalDataBase::Data().cheated();
    ui::Show(selectSceneUI, isDeveloper);
    ui::Show(clearSaveButton, isDeveloper);
    if (!isDeveloper) return;
    selectScenes->SetText(std::to_string(GameProgress::Progress()));
    totalScenes->SetText(rt::Format("/{0}", PZ::ABTest::MaxSceneId()));
    clearSaveButton->Clicked.Add(this, [] {
        PlayerSetting::Clear();
        // Ends the run right after the wipe, so that play does not go on with state loaded before
        // it.
        rt::AppLife::Quit();
    });
}

std::string UI_MainmenuCheat::SelectLevel() const {
    return selectScenes->Text();
}
