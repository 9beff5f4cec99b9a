#pragma once

/// Makes the card event's components known, and opens it on the map and on the way there.
void RegisterCardCollection();
