#pragma once

namespace PZ {

/// A game that was closed on the result of a season's last match never came to the settlement. Call it
/// before the first match after a start. Gives the season in which an award is new, else 0; the trophies
/// drop on the map, but the award night is over.
int SettleMissedSeason();

}   // namespace PZ
