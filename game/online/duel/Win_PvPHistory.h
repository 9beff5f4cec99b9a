#pragma once

#include "game/foundation/Event.h"
#include "game/foundation/windows/WindowBase.h"

namespace rt {
class ScrollView;
class UiText;
}   // namespace rt
namespace Srv {
class PvpHistoryEntry;
class PvpHistoryResponse;
class PvpPlayerStats;
class PvpLoadInfoResponse;
}   // namespace Srv

/// The player's last duels, newest first, below his totals. It asks the server for both when it opens.
class Win_PvPHistory : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PvPHistory>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

private:
    void HandleLoadInfo(const Srv::PvpLoadInfoResponse& answer);
    void ShowTotals(const Srv::PvpPlayerStats& stats);
    void HandleHistory(const Srv::PvpHistoryResponse& answer);
    void CreateRecord(const Srv::PvpHistoryEntry& entry);

    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::UiText> totalWinsText, totalScoreText;
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::Object> scrollContent, recordOrigin, empty;

    Common::Listening totals, history;
    bool hasHistory = false;   // the answer has come
};
