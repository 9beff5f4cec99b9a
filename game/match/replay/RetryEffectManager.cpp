#include "game/match/replay/RetryEffectManager.h"

class RetryCameraModule {};
RetryEffectManager::RetryEffectManager() = default;
RetryEffectManager::~RetryEffectManager() = default;
void RetryEffectManager::Start(std::span<const EngineFrame>, PZ::Match&) {}
void RetryEffectManager::Update(float) {}
void RetryEffectManager::Clear() {}
