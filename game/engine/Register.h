#pragma once

/// The match engine's part of the start, and what the match context asks of levels.
void RegisterEngine();
