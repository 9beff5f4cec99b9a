#pragma once

/// Makes the building event's windows known, and opens it to map and chests.
void RegisterBuilding();
