/*
 * Brings the items up for a decision and passes the choice on. Show fills the shelf, a switch
 * there returns through OnUseItem, and the result goes to ballDestInput and out through OnChosen.
 * An item that the player neither holds nor can pay for goes through OnShopWanted first, whose
 * callback uses it or shows the board again. The gift from the chest is booked before its icon
 * flies, while the buff is cleared when its icon has landed.
 */
#include "game/match/hud/ItemBoard.h"

#include "game/engine/LoadTutorial.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/boosts/Boost.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/hud/ItemShelf.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

namespace PZ {
namespace {

using ItemID = GameData::ItemID;
constexpr int firstSceneWithChest = 14;

std::shared_ptr<rt::Sprite> IconOf(ItemID item) {
    return Common::ResourcesManager::Instance().GetSprite(
        "MatchHud", "icon_item_" + rt::ToLower(ItemManager::NameOf(item)));
}

}   // namespace

void ItemBoard::Describe(rt::Fields<ItemBoard>& saved) {
    saved("bonusItemChest", &ItemBoard::bonusItemChest);
    saved("bonusBuffItemIcon", &ItemBoard::bonusBuffItemIcon);
    saved("shelf", &ItemBoard::shelf);
    saved("flyItemIcon", &ItemBoard::flyItemIcon);
    saved("flyBuffItemIcon", &ItemBoard::flyBuffItemIcon);
}

void ItemBoard::Created() {
    shelf->Switched.Add(this, &ItemBoard::OnUseItem);
    bonusItemChest->Clicked.Add(this, &ItemBoard::OpenBonusChest);
    // With the flag the chest shows from progress 14 on, 13 still hides it, and BonusItemAquired
    // takes it away again. Without the flag its active state is left as it was.
    if (ABTest::SimpleBonusItem())
        bonusItemChest->Owner().SetActive(GameProgress::Progress() >= firstSceneWithChest &&
                                          !ItemManager::BonusItemAquired());
}

bool ItemBoard::HasNewItem() const {
    return shelf->NewItem().has_value();
}

bool ItemBoard::Holds(ItemID item) {
    return (ItemShelf::IsWanted() || ABTest::SimpleBonusItem()) && !ItemManager::Instance().Empty(item);
}

rt::Routine ItemBoard::ShowItemTutorial() {
    co_await rt::NextFrame();   // the touch input hears of a decision first
    // A hidden shelf yields no item, so a decision without a board uses up no guide.
    const std::optional<ItemID> item = shelf->IsShown() ? shelf->NewItem() : std::nullopt;
    // The insert both asks and remembers: its second is false when the item is in the set already,
    // and the routine ends without a guide.
    if (!item || !guidedItem.insert(static_cast<int>(*item)).second) co_return;
    shelf->ShowGuide(*item);
    Match::GetMatch()->ballDestInput->ShowItemArrow();
}

void ItemBoard::Show(const EngineMessages::PzInput& input) {
    // The marks are set before the early returns, so they are right for this kick even when no
    // shelf follows.
    Match::GetMatch()->ClearAllMark();
    Match::GetMatch()->ShowHeroMark();
    if (PlayerSetting::hideUI() || GameDataEffective::Now().SavePenalty) return;   // none helps a keeper
    const bool isForSale = ItemShelf::IsWanted();
    if (!isForSale && !ABTest::SimpleBonusItem()) return;
    // The gift comes before shelf->Show, which reads the quantities; later it would be missing
    // from the counts.
    if (isForSale && input.sequenceid() == 0) GiveNewItems();
    // A switched item or a running ad may have left the chest without taps.
    bonusItemChest->SetInteractable(true);
    shelf->Show(Match::GetMatch()->ballDestInput->KickAfter(input), isForSale);
    ShowBuff();
}

/// A level that teaches gives the item that it explains, once.
void ItemBoard::GiveNewItems() {
    if (!LoadTutorial::GetTutorialHint(MatchLevels::CurrentLevelId())) return;
    ItemManager& items = ItemManager::Instance();
    // An item still held is not doubled, and one whose guide was shown is not given again after it
    // is spent.
    for (int index = 0; index < ItemManager::Count; ++index)
        if (const ItemID item{index};
            items.IsItemUnlockLevel(item) && items.Empty(item) && !guidedItem.contains(index))
            items.AddItem(item, 1);
}

void ItemBoard::ShowBuff() {
    const bool hasOne = BuffManager::Instance().BonusItemBuff != BuffID::None;
    // The parent is switched, so what frames the icon goes with it.
    bonusBuffItemIcon->Owner().Parent()->SetActive(hasOne);
    if (hasOne) bonusBuffItemIcon->SetSprite(BuffManager::Instance().GetBuffItemIcon());
}

void ItemBoard::ShowAgain() {
    const BallDestInput& input = *Match::GetMatch()->ballDestInput;
    // Nothing happens unless the input waits for a decision and has one to show, so callers need
    // not ask first.
    if (input.Waitinput && input.CurrentInput) Show(*input.CurrentInput);
}

void ItemBoard::Hide() {
    shelf->Hide();
}

void ItemBoard::OnUseItem(ItemID item, bool isOn) {
    bonusItemChest->SetInteractable(!isOn);   // it would show all items anew
    // Switching on may lead to the shop. Switching off goes on below: the input gives the item up,
    // the listeners hear of none, and the shelf is rebuilt, which frees the items that the switch
    // had locked.
    if (isOn) return ProcessItemUsage(item);
    Match::GetMatch()->ballDestInput->UseItem(item, false);
    OnChosen.Invoke(std::nullopt);
    ShowAgain();
}

void ItemBoard::ProcessItemUsage(ItemID item) {
    const ItemManager& items = ItemManager::Instance();
    if (!items.Empty(item) || items.RemainMedalCanBuyItem(item)) return UseItem(item);
    // The callback runs after the shop. It asks for the medals anew, as they may have grown there;
    // if they still fall short, ShowAgain switches the item off again.
    OnShopWanted.Invoke(rt::Format("item_{0}", ItemManager::NameOf(item)),
                        {this, [this, item] {
                             Match::GetMatch()->Resume();
                             ItemManager::Instance().RemainMedalCanBuyItem(item) ? UseItem(item)
                                                                                 : ShowAgain();
                         }});
}

void ItemBoard::UseItem(ItemID item) {
    Match::GetMatch()->ballDestInput->UseItem(item, true);
    OnChosen.Invoke(item);
}

void ItemBoard::OpenBonusChest() {
    const rt::Delegate<> grant(this, &ItemBoard::GrantBonusItem);
    // When the call returns true, the gift is left to the delegate handed over with it and the
    // chest takes no second tap. Otherwise the gift is granted here at once.
    if (AdsManager::Instance().ShowInterstitialAd("gain_bonus_item", ABTest::SimpleInterstitialFrequency(),
                                                  grant))
        bonusItemChest->SetInteractable(false);
    else
        grant();
}

void ItemBoard::GrantBonusItem() {
    const ItemID item = rt::Random::Shared().Int(0, 2) == 0 ? ItemID::Feint : ItemID::ForceShoot;
    bonusItemChest->Owner().SetActive(false);
    ItemManager::Instance().TakeBonusItem(item);
    flyItemIcon->SetSprite(IconOf(item));
    // The board comes up anew before the flight, since the slot of an item not held until now may
    // have been hidden, and PlaceOf needs it in the row.
    ShowAgain();
    Fly(*flyItemIcon, Place().Position(), shelf->PlaceOf(item), {});
    SoundEffect::Instance().Play(SoundID::BonusAquire);
}

void ItemBoard::SpendBuff(rt::Delegate<> spent) {
    flyBuffItemIcon->SetSprite(BuffManager::Instance().GetBuffItemIcon());
    // The buff stays set while the icon flies. On landing it is cleared, ShowBuff hides its frame,
    // and `spent` runs last, so whoever waits finds it gone.
    Fly(*flyBuffItemIcon, bonusBuffItemIcon->Place().Position(), Place().Position(),
        {this, [this, spent] {
             BuffManager::Instance().BonusItemBuff = BuffID::None;
             ShowBuff();
             spent();
         }});
}

void ItemBoard::Fly(rt::UiImage& icon, rt::Vec3 from, rt::Vec3 to, rt::Delegate<> arrived) {
    rt::Object& flyer = icon.Owner();
    flyer.SetActive(true);
    flyer.Place().SetPosition(from);
    // From the start to `arrived` it takes 0.3 + 0.5 + 0.2 = 1 s. The icon is hidden before the
    // callback.
    rt::Sequence()
        .AppendPause(0.3f)
        .Append(rt::MoveWorldTo(flyer, to, 0.5f).SetEase(rt::Ease::InOutCubic))
        .AppendPause(0.2f)
        .SetTarget(flyer)
        .OnComplete([&flyer, arrived] {
            flyer.SetActive(false);
            arrived();
        });
}

}   // namespace PZ
