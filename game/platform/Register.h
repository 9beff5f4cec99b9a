#pragma once

/// Consent, help, accounts, age and recording: their windows, and their place in the start.
void RegisterPlatform();
