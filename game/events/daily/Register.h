#pragma once

/// The daily challenge with its camp match, and what it shares with the jigsaw.
void RegisterDailyChallenge();
