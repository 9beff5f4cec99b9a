/*
 * Enters the main menu's components in the runtime's registry, each under a string equal to its
 * class name. MenuBags has no entry, being a plain struct of static functions and no component.
 */
#include "game/online/menu/Register.h"

#include "game/online/menu/UI_MainmenuCheat.h"
#include "game/online/menu/UI_MainmenuHUD.h"
#include "game/online/menu/UI_MainmenuHerostar.h"
#include "game/online/menu/UI_MenuBag.h"
#include "game/online/menu/UI_Start.h"
#include "game/online/menu/Win_UnlockItemPrompt.h"
#include "runtime/scene/Registry.h"

void RegisterMainMenu() {
    rt::Register<UI_Start>("UI_Start");
    rt::Register<UI_MainmenuHUD>("UI_MainmenuHUD");
    rt::Register<UI_MainmenuHerostar>("UI_MainmenuHerostar");
    rt::Register<UI_MainmenuCheat>("UI_MainmenuCheat");
    rt::Register<UI_MenuBag>("UI_MenuBag");
    rt::Register<Win_UnlockItemPrompt>("Win_UnlockItemPrompt");
}
