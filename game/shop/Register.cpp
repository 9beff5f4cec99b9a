#include "game/shop/Register.h"

#include "game/foundation/StartSteps.h"
#include "game/shop/EnergyData.h"
#include "game/shop/ItemManager.h"
#include "game/shop/MedalData.h"
#include "game/shop/ShowIAPItem.h"
#include "game/shop/Win_BuyEnergy.h"
#include "runtime/scene/Registry.h"

void RegisterShop() {
    rt::Register<ShowIAPItem>("ShowIAPItem");
    rt::Register<EnergyData>("EnergyData");
    rt::Register<MedalData>("MedalData");
    rt::Register<Win_BuyEnergy>("Win_BuyEnergy");
    Common::StartSteps::Provide("ItemManager::Init", [] { ItemManager::Instance().Init(); });
}
