/*
 * Turns a reward record into cards, adds cards up and shows one on a plate. Of makes a card for
 * each thing given, Together merges several lists' worth, and SetCardContent picks picture,
 * caption, colour and amount by type. For an Avatar card number is the item's id and not an
 * amount, which is why that type is treated apart throughout.
 */
#include "game/rewards/chests/Card.h"

#include <algorithm>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/ui/Inks.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

std::vector<Card> Card::Of(const BaseRewardConfig& rewards) {
    std::vector<Card> cards{{CardType::Coin, rewards.medal},
                            {CardType::Energy, rewards.energy},
                            {CardType::Feint, int(rewards.itemFeint)},
                            {CardType::TargetMate, int(rewards.itemTargetMate)},
                            {CardType::ForceShoot, int(rewards.itemForceShoot)},
                            {CardType::Avatar, rewards.avatar}};
    // Drops what the record does not give, and an avatar of 0 or below, which means none.
    std::erase_if(cards, [](const Card& card) { return card.number < 1; });
    return cards;
}

// Amounts of one type are added, while avatars merge only when they are the same item, keeping the
// larger held. Coin 50, Avatar 7, Coin 20, Avatar 9, Avatar 7 become Coin 70, Avatar 7, Avatar 9.
std::vector<Card> Card::Together(const std::vector<Card>& cards) {
    std::vector<Card> sums;
    for (const Card& card : cards) {
        const auto same = std::ranges::find_if(sums, [&](const Card& sum) {
            return sum.type == card.type && (card.type != CardType::Avatar || sum.number == card.number);
        });
        if (same == sums.end())
            sums.push_back(card);
        else if (card.type == CardType::Avatar)
            same->held = std::max(same->held, card.held);
        else
            same->number += card.number;
    }
    // Being stable, the sort leaves different avatars in the order in which they first came.
    std::ranges::stable_sort(sums, {}, &Card::type);
    return sums;
}

std::string Card::AmountText() const {
    if (type == CardType::Avatar) return "1";
    if (type != CardType::Energy) return rt::ToText(number);
    const std::string unit = StringLoader::Instance().GetString("minute");   // without limit
    return rt::Format("{0} {1}", number, unit);
}

void Card::SetCardContent(UI_CollectionCell& plate) const {
    // Indexed by the type's value, so the order must be that of CardType; it differs from the
    // order in Of.
    constexpr const char* names[] = {"Coin",   "Energy", "TargetMate", "ForceShoot", "Feint",
                                     "Avatar", "Jigsaw", "Cards",      "Stars",      "Tickets"};
    rt::Log::Info("SetCardContent {0}, {1}", names[int(type)], number);
    // The lower-case name is part of the keys below: Feint leads to "gift_feint" and
    // "item_name_feint", Coin to "gift_coin" and "reward_coin".
    const std::string name = rt::ToLower(names[int(type)]);
    const bool isItem = type == CardType::Avatar;
    const bool isBoost =
        type == CardType::TargetMate || type == CardType::ForceShoot || type == CardType::Feint;
    if (isItem)
        plate.ShowItem(number);
    else
        plate.ShowThing(Common::ResourcesManager::Instance().GetSprite("Rewards", "gift_" + name),
                        ((isBoost ? "item_name_" : "reward_") + name).c_str());
    plate.bg->SetColor(isItem ? inks::Sky.color : inks::Teal.color);
    plate.ShowCount(AmountText());
}
