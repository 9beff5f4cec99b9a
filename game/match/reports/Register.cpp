/*
 * Makes the match's reporting components known by name and connects their surroundings: the parser
 * of the recording flag, and the functions through which EventLog learns the level and scene and
 * sends its messages.
 */
#include "game/match/reports/Register.h"

#include "game/foundation/log/EventLog.h"
#include "game/match/reports/LevelReview.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/reports/MatchThumbnail.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/link/ServerLink.h"
#include "game/remoteconfig/ABTest.h"

void RegisterMatchReports() {
    rt::Register<MatchEventLog>("MatchEventLog");
    rt::Register<MatchThumbnail>("MatchThumbnail");
    rt::Register<LevelReview>("LevelReview");

    PZ::ABTest::OnParse("ParseMatchRecord", PZ::ABTest::ParseMatchRecord);
    // These are functions, not values, so a call gives the level of that moment.
    EventLog::UseMatchLink({.currentLevelId = PZ::MatchLevels::CurrentLevelId,
                            .currentSceneId = MatchThumbnail::SceneOfLevel,
                            .send = [](int op, const Record::Message& message) {
                                ServerLink::SendMessage(static_cast<Srv::OpCode>(op), message);
                            }});
}
