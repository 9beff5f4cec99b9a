#include "game/match/hud/SeeThrough.h"

#include <algorithm>
#include <vector>

#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiPlate.h"

namespace PZ {

/// Also a moment ahead, so that the plate has faded when the ball comes. Once it is in the net nobody follows
/// it.
bool SeeThrough::HidesBall() const {
    constexpr float early = 0.08f;   // s
    constexpr float room = 0.02f;    // of the screen's width: as large as the ball is from near
    const Match* match = Match::GetMatch();
    if (!match || !match->Running() || match->IsCinematic() || match->LastScorePlayerId >= 0) return false;
    const float margin = room * rt::Canvas::ScreenSize().x;
    const std::vector<rt::UiPlate*> plates = Owner().AllBelow<rt::UiPlate>();
    const auto isBehind = [&](rt::Vec3 place) {
        const rt::Vec3 ball = match->PlayCamera()->WorldToPixels(place);
        return ball.z > 0 && std::ranges::any_of(plates, [&](const rt::UiPlate* plate) {
                   const auto corners = plate->Box().WorldCorners();
                   return ball.x > corners[0].x - margin && ball.x < corners[2].x + margin &&
                          ball.y > corners[0].y - margin && ball.y < corners[2].y + margin;
               });
    };
    return isBehind(match->GetBallPos()) || isBehind(match->remoteMatch->BallIn(early));
}

void SeeThrough::LateUpdate() {
    constexpr float faint = 0.2f, lingers = 0.3f;   // s
    constexpr float fades = 8, returns = 3;         // 1/s
    const float passed = rt::Clock::DeltaTime();
    sinceBall = HidesBall() ? 0 : sinceBall + passed;
    share = rt::Clamp(share + passed * (sinceBall < lingers ? -fades : returns), faint, 1);
    Owner().GetOrAdd<rt::UiGroup>().alpha = share;
}

}   // namespace PZ
