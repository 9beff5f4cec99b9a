/*
 * Celebrates the end in three layers that drop out separately: sound, the win effect and the
 * words. The sound starts in a routine of its own before the early returns, so a hidden UI does
 * not silence it.
 */
#include "game/match/hud/LevelCompleteBanner.h"

#include "game/foundation/MonoHelper.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/effects/Effects.h"
#include "game/match/show/MatchEnding.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

namespace PZ {

void LevelCompleteBanner::Describe(rt::Fields<LevelCompleteBanner>& saved) {
    saved("label", &LevelCompleteBanner::label);
}

void LevelCompleteBanner::Show() {
    // The routine is static and runs on MonoHelper, so it does not hang on this object, which may
    // be inactive.
    Common::MonoHelper::StartCoroutine(DelayPlayLevelComplete());
    if (PlayerSetting::hideUI()) return;
    const auto& scene = GameDataEffective::Now().Scene;
    // A draw such as 1:1 is no defeat, nor is a match without a scene.
    const bool isDefeat = scene && scene->MyScore < scene->OppoScore;
    if (!isDefeat) Effects::Instance().Play(EffectID::Effect_Win, {});
    if (CurrentMode().InInstance) return;   // the champion road celebrates without words
    Owner().SetActive(true);
    // The daily challenge is asked first and wins over a training scene.
    label->SetString(CurrentMode().DailyChallenge                       ? "challenge_complete"
                     : GameData::IsTraining(CurrentMode().MatchSceneId) ? "training_complete"
                                                                        : "level_complete");
    Place().SetLocalScale({1.4f, 1.4f, 1});
    // Lands from 1.4 times its size, stands, then folds flat in height: 0.12 + 1.1 + 0.12 = 1.34 s
    // in all.
    rt::Sequence()
        .Append(rt::ScaleTo(Owner(), 1, 0.12f))
        .AppendPause(1.1f)
        .Append(rt::ScaleTo(Owner(), {1, 0, 1}, 0.12f).SetEase(rt::Ease::InQuad))
        .SetTarget(*this)
        .OnComplete([this] { Owner().SetActive(false); });
}

rt::Routine LevelCompleteBanner::DelayPlayLevelComplete() {
    co_await rt::RealSeconds(0.2f);
    SoundEffect& sound = SoundEffect::Instance();
    sound.Play(GameDataEffective::Now().SeasonRank() != 0 ? SoundID::LevelCompleteChampion
                                                          : SoundID::LevelComplete);
    // These sounds are added to the one above, not played in its place.
    if (MatchEnding::endLeagueTimelineScene() == "endleague") sound.Play(SoundID::EndLeague_1);
    if (MatchEnding::endLeagueTimelineScene() == "endleague2") sound.Play(SoundID::EndLeague_2);
}

}   // namespace PZ
