/*
 * Makes the texts and finds the sprites that several card screens share, and runs the countdown on
 * the event's label. The helpers keep no state of their own. The countdown is an endless
 * coroutine, begun whenever its component is enabled, that reads the remaining time afresh on each
 * round.
 */
#include "game/cardcollection/views/CardLook.h"

#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Texture.h"
#include "runtime/ui/Sprite.h"
#include "runtime/ui/UiText.h"

std::string CardLook::ThemedId(const std::string& ending) {
    return PZ::ABTest::CardCollectionUIPlan() + ending;
}

std::string CardLook::BinderName(int binderId) {
    return binderId < 1 ? "" : CardCollectionConfig::GetCardString("bindername" + rt::ToText(binderId));
}

std::string CardLook::Share(int count, int total) {
    return rt::Format("{0}/{1}", count, total);
}

std::shared_ptr<rt::Sprite> CardLook::Sprite(const std::string& name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasCardCollectionCommon, name);
}

void CardLook::UploadEarly(const std::shared_ptr<rt::Sprite>& sprite) {
    // The name is asked for just to have the texture uploaded now. A sprite that is null or not
    // loaded yet is passed over.
    if (sprite && sprite->IsThere()) sprite->Picture()->GlName();
}

rt::Routine CardCountdown::Count() {
    for (;;) {
        const std::string remain = PZ::CardFlags::CardCollectionRemain();
        // A leading minus means that the time is up, so "-1" would show the "end" text. An empty
        // text stands for no end and switches off the parent's graphic below.
        Get<rt::UiText>()->SetText(remain.starts_with('-') ? StringLoader::Instance().GetString("end")
                                                           : remain);
        Owner().Parent()->Get<rt::UiGraphic>()->SetEnabled(!remain.empty());
        co_await rt::RealSeconds(CountdownInterval);
    }
}
