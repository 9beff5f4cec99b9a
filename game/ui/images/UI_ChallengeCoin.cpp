#include "game/ui/images/UI_ChallengeCoin.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/ui/ThemeManager.h"
#include "runtime/ui/UiImage.h"

/// Coins have an atlas of their own: one that turns up in a match must not wait for all the events' pictures.
std::shared_ptr<rt::Sprite> UI_ChallengeCoin::Today() {
    constexpr const char* atlas = "ActivityCoins";
    const ThemeManager& theme = ThemeManager::Instance();
    const char* name = theme.ChallengeCollection4()   ? "daily_coin4"
                       : theme.ChallengeCollection5() ? "daily_coin5"
                       : theme.ChallengeCollection3() ? "daily_coin3"
                       : theme.ChallengeCollection6() ? "daily_coin6"
                                                      : "daily_coin";
    Common::ResourcesManager& resources = Common::ResourcesManager::Instance();
    return resources.PreloadAtlas(atlas) ? resources.GetSprite(atlas, name) : nullptr;
}

void UI_ChallengeCoin::Created() {
    auto sprite = Today();
    if (!sprite) return;
    Get<rt::UiImage>()->SetSprite(std::move(sprite));
    Get<rt::UiImage>()->SetColor({});
}
