#pragma once

/// Components and start-up steps of the game's frame.
void RegisterFoundation();
