#pragma once

/// Makes the components of the grounds known to their scenes.
void RegisterStadium();
