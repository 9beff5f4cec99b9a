/*
 * Runs the sheet above the last pitch, where the road goes on to a cup. Show switches between the
 * two states and dresses the hero. DrawRoad takes up the last curve of the pitch below, so that
 * the road crosses the border without a kink.
 */
#include "game/career/map/UI_RoadEnd.h"

#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/UI_ClubSide.h"
#include "runtime/scene/Fields.h"

void UI_RoadEnd::Describe(rt::Fields<UI_RoadEnd>& saved) {
    saved("ahead", &UI_RoadEnd::ahead);
    saved("reached", &UI_RoadEnd::reached);
    saved("lines", &UI_RoadEnd::lines);
    saved("linesFinished", &UI_RoadEnd::linesFinished);
    saved("club", &UI_RoadEnd::club);
    saved("cup", &UI_RoadEnd::cup);
    saved("foot", &UI_RoadEnd::foot);
}

float UI_RoadEnd::CupHeight() const {
    return cup->AnchoredPosition().y + (1 - cup->Pivot().y) * cup->Size().y;
}

void UI_RoadEnd::Show(bool isReached) {
    ahead->SetActive(!isReached);
    reached->SetActive(isReached);
    const PZ::GameData::Club* last = PZ::GameData::MySeasonClub();
    if (isReached && last) club->ShowHero(*last);
}

void UI_RoadEnd::DrawRoad(const std::array<rt::Vec2, 4>& wayOut) {
    const auto [a, b, c, gate] = wayOut;
    constexpr float covered = 0.72f;   // where this sheet begins to hide the pitch
    // Splits the curve at 0.72 by repeated lerps and keeps the last 28 percent, which has exactly
    // the shape drawn on the pitch.
    const rt::Vec2 ab = Lerp(a, b, covered), bc = Lerp(b, c, covered), cd = Lerp(c, gate, covered),
                   abc = Lerp(ab, bc, covered), bcd = Lerp(bc, cd, covered);
    std::vector<rt::Vec2> chain{Lerp(abc, bcd, covered), bcd, cd, gate};
    // A second curve climbs from the gate to the foot, leaving and arriving upright: with gate.y 0
    // and foot.y 500, its handles lie at heights 350 and 150.
    chain.insert(chain.end(), {{gate.x, gate.y + 0.7f * foot.y}, {foot.x, gate.y + 0.3f * foot.y}, foot});
    lines->Draw(chain, UI_Route::Look::Dashes, 14);
    linesFinished->Draw(std::move(chain), UI_Route::Look::Brush, 14);
}
