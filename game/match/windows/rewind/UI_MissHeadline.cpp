#include "game/match/windows/rewind/UI_MissHeadline.h"

#include "game/match/controller/GameView.h"
#include "game/ui/texts/StringID.h"

static const char* HeadlineOfMiss(const PZ::GameView& view) {
    using Fail = PZ::GameView::MatchFailType;
    constexpr int missedShot = 100;
    if (PZ::GameView::SavePenaltyLevel()) return "miss_conceded";
    switch (view.FailType) {
        case Fail::OUT:
            return view.FailObjId == missedShot ? "miss_wide" : "miss_out";
        case Fail::TACKLE:
            return "miss_stopped";
        case Fail::OFFSIDE:
            return "miss_offside";
        case Fail::OBSTACLES:
            return "miss_blocked";
        default:
            return "miss_any";
    }
}

void UI_MissHeadline::Start() {
    if (const PZ::GameView* view = PZ::GameView::Current()) Get<StringID>()->SetString(HeadlineOfMiss(*view));
}
