#pragma once

/// Makes the champion road's windows known, and opens it to map and chests.
void RegisterRoad();
