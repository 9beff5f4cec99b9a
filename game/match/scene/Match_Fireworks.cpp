#include "game/match/scene/Match.h"

namespace PZ {

void Match::ChooseFireworks() {}
void Match::PlayFireworks() {}
void Match::StopFireworks() {}
void Match::DestroyFireworks() {}

}   // namespace PZ
