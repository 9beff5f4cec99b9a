#include "game/career/Register.h"

#include "game/career/PlainLevelTour.h"
#include "game/career/UI_StartSimple.h"
#include "runtime/scene/Registry.h"

void RegisterCareer() {
    rt::Register<PlainLevelTour>("PlainLevelTour");
    rt::Register<UI_StartSimple>("UI_StartSimple");
}
