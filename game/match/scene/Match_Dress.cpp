#include "game/foundation/Later.h"
#include "game/level/effects/Effects.h"
#include "game/match/scene/Match.h"

using Common::Later;

namespace PZ {

void Match::InitTeamVest() {
    Later("PlayerAppearanceTool::ShowVest");
}

void Match::InitCaptainFlag() {
    Later("PlayerAppearanceTool::ShowCaptainFlag");
}

void Match::InitRefereeFlag(bool) {
    Later("PlayerAppearanceTool::ShowRefereeFlag");
}

void Match::BeginMatchHairAtlas(bool) {
    Later("HairTextureAtlas::ClearCache");
}

void Match::CompleteMatchHairAtlas() {
    Later("MatchHairAtlas::Complete");
}

void Match::ReleaseMatchHairAtlas() {
    Later("MatchHairAtlas::Dispose");
}

std::string Match::DescribeHairTextures() {
    return {};
}

void Match::ClearCache() {
    ReleaseMatchHairAtlas();
    Later("TexturePool::ClearPool");
    Effects::Instance().Clear();
}

void Match::ClearLoadingTextureCache() {
    Later("TexturePool::ClearPool");
}

}   // namespace PZ
