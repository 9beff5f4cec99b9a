#pragma once

/// The design tables' step of the start.
void RegisterGameData();
