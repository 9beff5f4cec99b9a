#pragma once

#include <functional>

#include "game/cardcollection/rules/CardRecords.h"

/// Shows what the save holds as pending, one screen after the other: bonus chests, then bags, then wildcards,
/// each oldest first. Then the map comes back, and the caller's `onDone` runs once.
///
/// It keeps no list of its own: after each screen it asks the save again. A window that is missing is passed
/// over.
class CardCollectionFlow {
public:
    using Done = std::function<void()>;

    static bool IsPlaying();
    static bool HasPendingBags();
    static bool HasPendingBonus();
    static bool HasPendingWildcards();
    static bool HasPendingWork() { return HasPendingBonus() || HasPendingBags() || HasPendingWildcards(); }

    /// Does nothing, and drops `onDone`, while it plays or the packs are not there: ask first.
    static void Resume(Done onDone);
    /// Shows a purchase that is booked already, then what it has brought.
    static void PlayStoreBagOpen(const CardCollectionStorePurchaseResult& result, Done onDone);
    /// After a bag that the flow did not bring.
    static void ContinueAfterVisibleBag(Done onDone);

    static void CloseCardWindows();
    static void RestoreBannerIfNoCardWindow(const char* reason);

private:
    static void PickNext(Done onDone);
    static void Next(Done onDone);
    static void PlayBinderComplete(CardCollectionPendingBonus bonus, Done onDone);
    static void PlayAllBindersComplete(CardCollectionPendingBonus bonus, Done onDone);
    static void PlayBinderBonus(CardCollectionPendingBonus bonus, Done onDone, const char* windowToClose);
    static void PlayWildcardSelect(Done onDone);
    static void OpenWildcardSelectWindow(Done onDone);
    static void PlayWildcardUse(int binderId, int cardId, Done onDone);
    static void Finish(Done onDone);
    static void CompleteFlow(const Done& onDone);

    /// Windows outlast scenes, so the album and the store step aside while another one is shown.
    static void HideCardPages();
    static void RestoreCardPages();
};
