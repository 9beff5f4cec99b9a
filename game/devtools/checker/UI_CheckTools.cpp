/*
 * Ties six buttons to the data checks and shows the report of the pressed one in a single label.
 * Start does the binding once; after that, each click runs its check and the text that comes back
 * replaces the label's.
 */
#include "game/devtools/checker/UI_CheckTools.h"

#include "game/devtools/checker/CheckTables.h"
#include "game/devtools/checker/CheckToolsUtil.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"

void UI_CheckTools::Describe(rt::Fields<UI_CheckTools>& saved) {
    saved("checkLevelsBtn", &UI_CheckTools::checkLevelsBtn);
    saved("checkAvatarsBtn", &UI_CheckTools::checkAvatarsBtn);
    saved("checkCompititionBtn", &UI_CheckTools::checkCompititionBtn);
    saved("checkScoresBtn", &UI_CheckTools::checkScoresBtn);
    saved("checkOrderIdsBtn", &UI_CheckTools::checkOrderIdsBtn);
    saved("checkSeasonsBtn", &UI_CheckTools::checkSeasonsBtn);
    saved("message", &UI_CheckTools::message);
}

void UI_CheckTools::Start() {
    if (!Common::ResourcesManager::Instance().Initialized()) return rt::Log::Error("res manager init error");
    if (!rt::Settings::Has("LevelDirectory"))
        rt::Settings::SetString("LevelDirectory", checker::BuiltLevelDirectory());
    // Buttons and checks are paired by position alone, so a button added to the list needs its
    // entry at the same place in `all`. Each handler holds its own copy of the entry, because
    // `check` moves on while the loop runs.
    const auto* check = CheckToolsUtil::all;
    for (const auto& button : {checkLevelsBtn, checkAvatarsBtn, checkCompititionBtn, checkScoresBtn,
                               checkOrderIdsBtn, checkSeasonsBtn})
        button->Clicked.Add({this, [this, own = *check++] { message->SetText(CheckToolsUtil::Run(own)); }});
}
