/*
 * Connects the match controller to the rest of the program in one call. It installs the callback
 * through which other code asks for the steps used in the running match, and it enters the scene
 * components in the runtime's registry, each under a string name.
 */
#include "game/match/controller/Register.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/GameView.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/hud/Commentary.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/EdgeMarks.h"
#include "game/match/hud/EventCoin.h"
#include "game/match/hud/FloatingComment.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/ItemShelf.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/hud/NightRim.h"
#include "game/match/hud/PickupButtons.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/hud/SeeThrough.h"
#include "game/match/hud/StarPanel.h"
#include "game/match/hud/StepBoard.h"
#include "game/match/tools/BrokenTool.h"
#include "game/match/tools/BuffTool.h"
#include "game/match/tools/GoalBlock.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "runtime/scene/Registry.h"

void RegisterMatchController() {
    // The view is looked up at each call, not once here, so the callback can be installed before a
    // match exists and still answers rightly when one view has replaced another.
    PZ::ContextCalls().usedSteps = [] {
        const PZ::GameView* view = PZ::GameView::Current();
        // Without a current view the count reads 0, so whoever asks needs no check of his own.
        return view ? view->UsedSteps : 0;
    };
    // Each name is the class name without its namespace. It is a plain string, so renaming a class
    // leaves it as it was.
    rt::Register<PZ::GameView>("GameView");
    rt::Register<PZ::DeveloperControls>("DeveloperControls");
    rt::Register<PZ::BuffOffers>("BuffOffers");
    rt::Register<PZ::Commentary>("Commentary");
    rt::Register<PZ::DuelFlow>("DuelFlow");
    rt::Register<PZ::DuelPanel>("DuelPanel");
    rt::Register<PZ::EdgeMarks>("EdgeMarks");
    rt::Register<PZ::EventCoin>("EventCoin");
    rt::Register<PZ::FloatingComment>("FloatingComment");
    rt::Register<PZ::ItemBoard>("ItemBoard");
    rt::Register<PZ::ItemShelf>("ItemShelf");
    rt::Register<PZ::LastDitchBar>("LastDitchBar");
    rt::Register<PZ::MatchScoreBoard>("MatchScoreBoard");
    rt::Register<PZ::NightRim>("NightRim");
    rt::Register<PZ::PickupButtons>("PickupButtons");
    rt::Register<PZ::ScreenFade>("ScreenFade");
    rt::Register<PZ::SeeThrough>("SeeThrough");
    rt::Register<PZ::StarPanel>("StarPanel");
    rt::Register<PZ::StepBoard>("StepBoard");
    // This tool, BuffTool and OperatorTool are global classes, hence no PZ:: in front.
    rt::Register<BrokenTool>("BrokenTool");
    rt::Register<BuffTool>("BuffTool");
    rt::Register<PZ::GoalBlock>("GoalBlock");
    rt::Register<OperatorTool>("OperatorTool");
    rt::Register<PZ::PitchTools>("PitchTools");
}
