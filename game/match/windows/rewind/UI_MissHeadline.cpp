#include "game/match/windows/rewind/UI_MissHeadline.h"

#include "game/gamedata/GameData.h"
#include "game/match/controller/GameView.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"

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

/// In the commentator's words, so that a miss has one name.
void UI_MissHeadline::Start() {
    const PZ::GameView* view = PZ::GameView::Current();
    if (!view) return;
    Get<StringID>()->SetString(HeadlineOfMiss(*view));
    if (!view->MissWords.empty() && !PZ::GameView::SavePenaltyLevel())
        Get<rt::UiText>()->SetText(StringLoader::ToShown(PZ::GameData::GetString(view->MissWords)));
}
