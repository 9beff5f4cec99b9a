#pragma once

#include <map>

#include "runtime/scene/Ref.h"

namespace PZ {

class DeveloperControls;
class Match;

/// How much stronger or weaker than designed the men of a level are: by the player's failures and rewinds, by
/// the event, by flags. The controller owns it.
class MatchDifficulty {
public:
    MatchDifficulty(Match& match, DeveloperControls& developer);

    /// For a new decision, and again after each rewind.
    void OnAsked();
    /// Every pass that is due at the first decision of a level. True when the keeper was made stronger
    /// because the device is offline.
    bool ApplyDifficulty();
    void MutatePlayerProperty(int level, int teamId, float max, bool includeKeeper);
    /// The opponents ease off once a scene after a rewind that was paid with a video.
    void LowerDifficultyAfterVideoRewind();
    bool IncreasedDifficultyNoInternet = false;   // in this level

private:
    void RegulateCareer(bool diffDownRewind);
    void RegulateAutoDifficultyRange(bool diffDownRewind);

    Match& match;
    rt::Ref<DeveloperControls> developer;
    std::map<int, float> OppoGKProperties;   // as last sent, by property
};

}   // namespace PZ
