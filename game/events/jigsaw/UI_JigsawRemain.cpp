/*
 * Refreshes the time label at the start and then every half second, picking its caption from the
 * sign of the time and from whether the picture is complete.
 */
#include "game/events/jigsaw/UI_JigsawRemain.h"

#include "game/avatar/collection/JigsawEvent.h"
#include "game/ui/texts/StringID.h"

void UI_JigsawRemain::Start() {
    RefreshRemain();
    Schedule(&UI_JigsawRemain::RefreshRemain, 0.5f, 0.5f);
}

void UI_JigsawRemain::RefreshRemain() {
    const std::string remain = PZ::JigsawEvent::JigsawActivityRemain();
    // A leading minus sign decides before completeness does.
    Get<StringID>()->SetString(remain.starts_with('-')         ? "jigsaw_timer_text"
                               : PZ::JigsawEvent::IsComplete() ? "event_next_in"
                                                               : "challenge_remain",
                               {remain});
}
