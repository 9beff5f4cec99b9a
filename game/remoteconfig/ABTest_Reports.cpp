// Which levels are recorded for the server.

#include "game/foundation/data/Numbers.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

namespace {

struct MatchRecordRange {
    // Zero lies outside the ids that ParseMatchRecord accepts, so it shows that no scene was ever
    // taken from the flag.
    int _uploadMinSceneId = 0, _uploadMaxSceneId = 0;
    float _uploadFrameRate = 1;
};
rt::Static<MatchRecordRange> matchRecord;

}   // namespace

int ABTest::FailureUploadThreshold() {
    int threshold = 0;
    // Only unreadable text gives 10; a readable 0 or negative number is returned as it is.
    return Common::IntUS::TryParse(ReadFromPrefs(CONFIG_NAME::FailureUploadThreshold), threshold) ? threshold
                                                                                                  : 10;
}

/// A part that does not fit leaves its value as it was.
void ABTest::ParseMatchRecord() {
    const std::vector<std::string> parts = rt::Split(ReadFromPrefs(CONFIG_NAME::MatchRecord), ';');
    // With any other number of parts nothing changes. "5;200;2" sets all three values, while
    // "5;x;2" sets the first scene and the rate and keeps the last scene.
    if (parts.size() != 3) return;
    const auto takeScene = [](const std::string& part, int& scene) {
        if (int id = 0; Common::IntUS::TryParse(part, id) && id >= 1 && id <= 10000) scene = id;
    };
    takeScene(parts[0], matchRecord->_uploadMinSceneId);
    takeScene(parts[1], matchRecord->_uploadMaxSceneId);
    // Both bounds of the rate are exclusive, so exactly 30 is refused, whereas the scene ids 1 and
    // 10000 are accepted.
    if (float rate = 0; Common::FloatUS::TryParse(parts[2], rate) && rate > 0.1f && rate < 30)
        matchRecord->_uploadFrameRate = rate;
}
int ABTest::UploadMinSceneId() {
    return matchRecord->_uploadMinSceneId;
}
int ABTest::UploadMaxSceneId() {
    return matchRecord->_uploadMaxSceneId;
}
float ABTest::UploadReplayFrameRate() {
    return matchRecord->_uploadFrameRate;
}

}   // namespace PZ
