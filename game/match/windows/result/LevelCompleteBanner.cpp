/*
 * Announces the end of the match for a moment and then makes room for the stars. Show hides the
 * objects in `later`, pops the label in, holds it, squashes it flat, and finally switches itself
 * off and brings those objects back.
 */
#include "game/match/windows/result/LevelCompleteBanner.h"

#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

void LevelCompleteBanner::Describe(rt::Fields<LevelCompleteBanner>& saved) {
    saved("label", &LevelCompleteBanner::label);
    saved("later", &LevelCompleteBanner::later);
}

/// The result's clips stamp their first star after 1.43 s.
void LevelCompleteBanner::Show() {
    Owner().SetActive(true);
    ShowLater(false);
    // A daily challenge takes precedence, even if its scene is also a training one.
    label->SetString(PZ::CurrentMode().DailyChallenge                           ? "challenge_complete"
                     : PZ::GameData::IsTraining(PZ::CurrentMode().MatchSceneId) ? "training_complete"
                                                                                : "level_complete");
    Place().SetLocalScale({1.4f, 1.4f, 1});
    // 0.12 + 1.1 + 0.12 = 1.34 s in all, just short of the first star. Lengthening a step by more
    // than 0.09 s would let the banner overlap it.
    rt::Sequence()
        .Append(rt::ScaleTo(Owner(), 1, 0.12f))
        .AppendPause(1.1f)
        .Append(rt::ScaleTo(Owner(), {1, 0, 1}, 0.12f).SetEase(rt::Ease::InQuad))
        .SetTarget(*this)
        .OnComplete([this] {
            Owner().SetActive(false);
            ShowLater(true);
        });
}

void LevelCompleteBanner::ShowLater(bool areShown) {
    // Only the alpha changes, so the objects stay active while unseen.
    for (const rt::Ref<rt::Object>& one : later) one->GetOrAdd<rt::UiGroup>().alpha = areShown ? 1.f : 0.f;
}
