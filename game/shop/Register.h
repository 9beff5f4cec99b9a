#pragma once

/// Wallet and items.
void RegisterShop();
