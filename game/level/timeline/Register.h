#pragma once

/// The components of cutscene scenes.
void RegisterTimelines();
