#include "game/match/scene/MatchDress.h"

#include "game/foundation/Later.h"
#include "game/match/scene/Match.h"

using Common::Later;

namespace PZ {

MatchDress::MatchDress(Match& match, Kind kind) : match(match), kind(kind) {
    Later("TeamAvatarHelper::FixTeamMyOppClothColor");
}

void MatchDress::Teams() {
    Later("TeamAvatarHelper::Apply");
}

void MatchDress::Substitutes() {
    Later("TeamAvatarHelper::Apply");
}

void MatchDress::Hero(Men) {
    Later("HeroAvatarConfig::ApplyToHero");
}

bool MatchDress::Legends(int, Men) {
    Later("TeamAvatarHelper::ApplyLegends");
    return false;
}

void MatchDress::Officials() {
    Later("TeamAvatarHelper::ApplyOfficials");
}

}   // namespace PZ
