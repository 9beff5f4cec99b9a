#pragma once

/// Wallet and items, adverts and the store.
void RegisterShop();
