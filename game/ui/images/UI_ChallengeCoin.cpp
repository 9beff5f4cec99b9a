#include "game/ui/images/UI_ChallengeCoin.h"

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/ui/ThemeManager.h"
#include "runtime/ui/UiImage.h"

void UI_ChallengeCoin::Created() {
    const ThemeManager& theme = ThemeManager::Instance();
    const char* name = theme.ChallengeCollection4()   ? "daily_coin4"
                       : theme.ChallengeCollection5() ? "daily_coin5"
                       : theme.ChallengeCollection3() ? "daily_coin3"
                       : theme.ChallengeCollection6() ? "daily_coin6"
                                                      : "daily_coin";
    auto sprite = Common::ResourcesManager::Instance().GetSprite(PZ::Const::Activity, name);
    if (!sprite) return;
    Get<rt::UiImage>()->SetSprite(std::move(sprite));
    Get<rt::UiImage>()->SetColor({});
}
