#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/rewards/chests/Card.h"

/// Lists all that a level chest has paid. Opened with its `LevelChestConfig`.
class Win_LevelChestReward : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_LevelChestReward>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    virtual std::vector<Card> CardsOf(const std::any& parameter) const;
    void GoToLockerRoom();

    rt::Ref<rt::Object> icon;                  // copied for each reward
    rt::Ref<rt::Button> closeBtn, lockerBtn;   // there may be no way to the locker room
};
