/*
 * Ties component classes to text names in the runtime, one call for each class. The name is a
 * literal of its own: renaming a class leaves it as it is, and the three classes from PZ go in
 * without their namespace.
 */
#include "game/match/input/Register.h"

#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/GroundLine.h"
#include "game/match/input/marks/SectorGrass.h"
#include "game/match/input/marks/SectorRadiusMaskController.h"
#include "game/match/input/marks/SlideArea.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/input/marks/TouchTrail.h"
#include "game/match/input/marks/TutorialHint.h"

void RegisterMatchInput() {
    rt::Register<PZ::BallDestInput>("BallDestInput");
    rt::Register<PZ::PitchcraftCamera>("PitchcraftCamera");
    rt::Register<PZ::TutorialHint>("TutorialHint");
    rt::Register<GroundLine>("GroundLine");
    rt::Register<SectorGrass>("SectorGrass");
    rt::Register<SectorRadiusMaskController>("SectorRadiusMaskController");
    rt::Register<SlideArea>("SlideArea");
    rt::Register<SwipeStroke>("SwipeStroke");
    rt::Register<TouchTrail>("TouchTrail");
}
