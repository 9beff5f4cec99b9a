/*
 * Keeps which buffs are on. The plan gives the running event, whose ids fill the slots; the saved
 * number of wins then switches slots on from the front. Queries go through `HasBuff`, which also
 * counts the bonus item. `CheckUpdate` has to run before the answers mean anything, and again to
 * notice that the event has changed.
 */
#include "game/match/buffs/BuffManager.h"

#include <algorithm>

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/net/save/BuffSave.h"
#include "game/remoteconfig/ABTest.h"

/// One id that does not exist spoils the whole set.
static std::vector<BuffID> SlotsOf(const std::optional<BuffConfig>& config) {
    // `Count` is 11, so a set of 1, 4 and 99 fails as a whole and leaves three empty slots, which
    // makes `Available` false.
    const auto exists = [](int id) { return id >= 0 && id < static_cast<int>(BuffID::Count); };
    std::vector<BuffID> slots;
    if (config && std::ranges::all_of(config->buffs, exists))
        for (const int id : config->buffs) slots.push_back(static_cast<BuffID>(id));
    // Only pads, never cuts: a longer set keeps its extra ids, and `HasBuff` ignores those past
    // the third slot.
    if (slots.size() < BuffManager::MAX_BUFF_COUNT) slots.resize(BuffManager::MAX_BUFF_COUNT, BuffID::None);
    return slots;
}

void BuffManager::CheckUpdate(bool force) {
    const BuffPlan& plan = ownPlan ? *ownPlan : PZ::ABTest::BuffPlan();
    // A negative angle in the plan means none is given, and the current one stays.
    if (plan.DefaultSightAngle >= 0) DefaultSightAngle = plan.DefaultSightAngle;
    const auto config = plan.GetBuffConfig();
    // The ids are compared only when both sides hold an event. An event whose buffs change under
    // the same id is not reloaded unless forced.
    const bool changed =
        config.has_value() != BuffConfig.has_value() || (config && config->id != BuffConfig->id);
    if (force || changed) {
        // Has to come before the saved number is read back below. The forced path skips it because
        // at start `BuffConfig` is still empty, so even an event already under way would look new
        // and lose its wins.
        if (!force) BuffSave::SetWinCombo(1);
        BuffConfig = config;
        BuffSave::SetBuffConfigId(config ? config->id : -1);
        BuffSet = SlotsOf(config);
    }
    SetWinCombo(BuffSave::WinCombo());
}

bool BuffManager::Available() const {
    return BuffConfig && std::ranges::any_of(BuffSet, [](BuffID id) { return id != BuffID::None; });
}

void BuffManager::SetWinCombo(int wins) {
    // Without an event the flags keep their old values, but then all slots hold `None`, so no real
    // buff is found through them.
    if (!Available()) return;
    winCombo = wins;
    BuffSave::SetWinCombo(wins);
    // With 2 wins slots 0 and 1 are on and slot 2 is off; 0 switches all off. With 5 all are on,
    // and the full 5 is saved while `WinCombo` gives 3.
    for (int slot = 0; slot < MAX_BUFF_COUNT; ++slot) Buff[slot] = slot < wins;
}

bool BuffManager::HasBuff(BuffID id) const {
    if (id == BonusItemBuff) return true;
    const auto slot = std::ranges::find(BuffSet, id) - BuffSet.begin();
    // An id that is in no slot yields the size of the set, at least 3, so the range check must
    // come before `Buff` is read.
    return slot < MAX_BUFF_COUNT && Buff[slot];
}

bool BuffManager::HasAnyBuff() const {
    // Starts at 1 because `HasBuff(None)` is true whenever there is no bonus item.
    for (int id = 1; id < static_cast<int>(BuffID::Count); ++id)
        if (HasBuff(static_cast<BuffID>(id))) return true;
    return false;
}

std::optional<int> BuffManager::LevelOf(BuffID first) const {
    // Relies on the three levels of a buff having consecutive values, and goes from the top so
    // that the best one wins.
    for (int level = 2; level >= 0; --level)
        if (HasBuff(static_cast<BuffID>(static_cast<int>(first) + level))) return level;
    return std::nullopt;
}

float BuffManager::SightAngle() const {
    const auto level = LevelOf(BuffID::SightStrengthen1);
    // From the default of 35, `SightStrengthen2` is level 1 and gives 45.
    return DefaultSightAngle + (level ? SightAngleDelta[*level] : 0);
}

std::optional<unsigned> BuffManager::BuffedLastDitchTimeMS() const {
    const auto level = LevelOf(BuffID::LastDitch1);
    return level ? std::optional(LastDitchTimeMS[*level]) : std::nullopt;
}

void BuffManager::SetAutoForceShootAvailable(bool available) {
    autoForceShootAvailable = available && HasBuff(BuffID::AutoForceShoot);
}

std::shared_ptr<rt::Sprite> BuffManager::IconOf(Icons& known, const char* prefix, BuffID id) {
    // Indexed by the value of `BuffID`, so both must keep the same order: `SightStrengthen2` is 2
    // and gives "buff_sight2".
    constexpr const char* names[] = {
        "",           "sight1",          "sight2",      "sight3",     "lastditch1", "lastditch2",
        "lastditch3", "hero_strengthen", "force_shoot", "extra_star", "auto_rewind"};
    if (id == BuffID::None) return nullptr;
    auto& icon = known.at(static_cast<size_t>(id));
    // A sprite that came back null is not remembered, so the next call asks for it again.
    if (!icon)
        icon = Common::ResourcesManager::Instance().GetSprite(
            PZ::Const::SpriteAtlas2DTexture(), std::string(prefix) + names[static_cast<int>(id)]);
    return icon;
}

std::shared_ptr<rt::Sprite> BuffManager::GetIcon(BuffID id) {
    return IconOf(icons, "buff_", id);
}

std::shared_ptr<rt::Sprite> BuffManager::GetBuffItemIcon() {
    return IconOf(itemIcons, "buff_item_", BonusItemBuff);
}

bool BuffManager::CheckPrompt() {
    // Not a mere query: if a new event is found here, the wins are reset to 1.
    CheckUpdate(false);
    return BuffConfig && !BuffSave::HasBuffPrompted(BuffConfig->id);
}

void BuffManager::SetPrompted() {
    if (BuffConfig) BuffSave::OnBuffPrompted(BuffConfig->id);
}
