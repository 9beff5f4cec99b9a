#pragma once

/// Starts what may only run with the player's answer in hand: attribution, adverts, analytics. It is called
/// again whenever he answers anew.
void AfterConsent(bool allowUmp, bool allowIdfa);
