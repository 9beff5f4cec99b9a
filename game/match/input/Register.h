#pragma once

/// The components of camera and touch.
void RegisterMatchInput();
