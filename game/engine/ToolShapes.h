#pragma once

namespace EngineMessages {
class MatchConfig;
}

/// Gives the training tools of a level their bodies, by the numbers of their models:
/// 0 cone, 1 mannequin, 2 small goal, 3 hurdle. Until the models bring colliders of their own.
void AddToolShapes(EngineMessages::MatchConfig& config);
