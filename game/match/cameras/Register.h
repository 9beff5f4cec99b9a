#pragma once

/// The cameras that film a match besides the one of live play.
void RegisterMatchCameras();
