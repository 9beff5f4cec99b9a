/*
 * Collects the models of men who already stand in the match and hands them in lists to the avatar
 * helpers. The constructor settles one kit for each side and writes the chip colours into the
 * match; teams, substitutes, hero and legends then take those kits, and the officials take the
 * colours. One counter deals out the snow wear, so who gets what depends on the order in which
 * teams and substitutes are dressed.
 */
#include "game/match/scene/MatchDress.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/effects/Effects.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/scene/Match.h"
#include "game/stadium/ground/ClimateController.h"

namespace PZ {

namespace {

constexpr int noHeroNumber = -1;

// Keeps the order of the span and dereferences each entry, so a list with an empty slot in it must
// not come here.
std::vector<rt::Object*> ModelsOf(MatchDress::Men men) {
    std::vector<rt::Object*> models;
    for (const PlayerInfo* man : men) models.push_back(&man->Owner());
    return models;
}

/// The last level's hero may have been a woman.
rt::Object* AsMan(const Common::PlayerBoneHolder& model) {
    PlayerAppearanceTool::GetPlayerRenders(model.Owner()).female = false;
    return &model.Owner();
}

}   // namespace

MatchDress::MatchDress(Match& match, Kind kind) : match(match), kind(kind) {
    const GameDataEffective& context = GameDataEffective::Now();
    const bool isTrainingStar = kind == Kind::Level && GameData::IsTrainingStar(context.MatchSceneId);
    std::tie(kitIds[0], kitIds[1]) = TeamAvatarHelper::FixTeamMyOppClothColor(
        context.MyTeamAvatarId, context.OppoTeamAvatarId, isTrainingStar);
    std::tie(match.MyTeamColor, match.MyTeam2ndColor) = TeamAvatarHelper::GetTeamChipColor(kitIds[0]);
    std::tie(match.OppoTeamColor, match.OppoTeam2ndColor) = TeamAvatarHelper::GetTeamChipColor(kitIds[1]);
}

/// In snow three of four wear long sleeves, and two of those gloves.
std::pair<bool, bool> MatchDress::NextSnowWear() {
    const bool snows = ClimateController::Instance() &&
                       ClimateController::TargetClimate() == ClimateController::Climate::Snow;
    if (!snows || kind != Kind::Level) return {};
    // Counted from 0, men 0 and 1 get sleeves and gloves, man 2 sleeves only, man 3 neither, and
    // man 4 starts again like man 0.
    const int turn = menInSnow++ % 4;
    return {turn < 3, turn < 2};
}

void MatchDress::Teams() {
    const bool isLevel = kind == Kind::Level;
    std::vector<std::pair<bool, bool>> snowWear;   // each side reads it from the start, so both wear the same
    for (int team = 0; team < Match::teamCount; ++team) {
        std::vector<rt::Object*> models;
        for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
            models.push_back(AsMan(*match.GetPlayer(team, slot)));
            // An empty slot still adds an entry, so that the entries stay in step with the slots,
            // but it uses up no turn of the snow count.
            snowWear.push_back(match.GetPlayerInfo(team, slot) ? NextSnowWear() : std::pair(false, false));
        }
        const int heroNumber =
            team == 0 && isLevel ? GameDataEffective::Now().GetMyCoatNumber() : noHeroNumber;
        TeamAvatarHelper::Apply(models, kitIds[team], {}, false, snowWear, heroNumber, isLevel,
                                kitIds[1 - team]);
    }
}

void MatchDress::Substitutes() {
    std::vector<rt::Object*> models;
    std::vector<std::pair<bool, bool>> snowWear;
    for (int index = 0; index < Match::teamSubstituteCount; ++index) {
        models.push_back(AsMan(*match.GetSubstitute(index)));
        snowWear.push_back(NextSnowWear());
    }
    TeamAvatarHelper::Apply(models, kitIds[0], {}, true, snowWear, GameDataEffective::Now().GetMyCoatNumber(),
                            true);
}

void MatchDress::Hero(Men own) {
    rt::Object& hero = match.heroBoneHolder->Owner();
    // Only a model marked as female while the player has no heroine keeps its look; otherwise the
    // old hair goes first, then the hero's look is put on.
    if (PlayerRenderers& parts = PlayerAppearanceTool::GetPlayerRenders(hero);
        !parts.female || HeroAvatarConfig::PlaysHeroine()) {
        parts.DestroyHair();
        HeroAvatarConfig::ApplyToHero(hero, true, kitIds[0], noHeroNumber, true, true);
    }
    // Runs even when the look was left alone. The look itself was applied with -1 for a number;
    // the player's own number comes in here.
    HeroAvatarConfig::FixCoatNumberUnique(ModelsOf(own), GameDataEffective::Now().GetMyCoatNumber(), true,
                                          true);
    if (BuffManager::Instance().HasBuff(BuffID::HeroStrengthen))
        Effects::Instance().AttachEffect(EffectID::Effect_Magicline, hero, true);
}

bool MatchDress::Legends(int team, Men men) {
    return TeamAvatarHelper::ApplyLegends(ModelsOf(men), kitIds[team], match.LegendIds[team], true);
}

/// They come with the side that is at home; in a star training with that of the next real match.
void MatchDress::Officials() {
    const GameDataEffective& context = GameDataEffective::Now();
    const GameData::Scene* scene = context.Scene ? &*context.Scene : nullptr;
    if (kind == Kind::Level && GameData::IsTrainingStar(context.MatchSceneId))
        scene = GameData::GetNextNonTrainingScene(context.MatchSceneId);
    // With no scene, because none is set or no real match follows the training, the opponents
    // count as the home side. The ids are those of the context, not the pair in `kitIds`.
    const int homeKit = scene && scene->IsHome ? context.MyTeamAvatarId : context.OppoTeamAvatarId;

    std::vector<rt::Object*> models;
    for (int index = 0; index < Match::officialCount; ++index)
        models.push_back(&match.GetOfficial(index)->Owner());
    TeamAvatarHelper::ApplyOfficials(models, homeKit, match.MyTeamColor, match.OppoTeamColor);
    for (rt::Object* official : models) PlayerAppearanceTool::DisableVest(*official);
}

}   // namespace PZ
