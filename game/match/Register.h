#pragma once

/// What happens on the pitch.
void RegisterMatch();
