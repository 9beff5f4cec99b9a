#pragma once

#include <string_view>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/match/windows/rewind/EnableCountdown.h"
#include "game/match/windows/rewind/RestartCountdown.h"
#include "game/match/windows/rewind/RewindWithMedal.h"
#include "game/shop/ads/VideoTunnel.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// The offer to take a miss back: free, for a ticket or for a video, within a few seconds. It takes the
/// payment and keeps the books; the opener rewinds.
///
/// Many templates share it, and each may leave out any widget. It reads "New", "Free" and "NoNetwork" in its
/// own name. Every offer ends exactly once, in `OnRewind` or in `onclose`; closing it undecided declines it.
class Win_UseEnergy : public Common::WindowBase {
public:
    enum class RewindType { Free, Medal, Video, RewindCoin };
    static void Describe(rt::Fields<Win_UseEnergy>& saved);

    /// Right after opening. `onclose`: the player has declined. `type`: 0 the usual offer, 1 the special one,
    /// 2 and 3 with a power or a curve shot for the next try.
    void InitWindow(bool free, rt::Delegate<> onclose, rt::Delegate<RewindType> rewindaction, int type);

    void OnOpen(const std::any& parameter) override;
    void OnCurrentWindowUpdate(float deltaTime) override;
    void OnClose() override;

    void OnRewindButton();
    void OnFreeRewind();
    void OnVideoSucceed(bool usedTicket);
    void FireRewind(RewindType type);

    static bool EnableMedalRewind() { return false; }   // only the other style would take medals
    static bool EnableVideoRewind();

    rt::Callbacks<RewindType> OnRewind;
    rt::Ref<RestartCountdown> _countdown;

private:
    using Objects = std::vector<rt::Ref<rt::Object>>;

    bool IsVariant(std::string_view word) const { return Name().find(word) != std::string::npos; }
    void OfferTicket();
    void ShowFreeNotes();
    void ChooseWaysToPay();
    void OfferVideo(bool hasSeenTooMany);
    void ShowOfferType();
    void ShowMode();
    void ShowDailyCoins();
    void ShowStakes();
    void ShowLesson();
    rt::Routine ShowClose();

    bool Accept(RewindType type);   // false when it is decided already
    void Decline();
    void OnTicketPaid();
    void KeepBooks();
    void LogSpecialOffer(const char* event) const;
    void LogTicket(const char* event) const;

    rt::Ref<rt::UiImage> bg;
    rt::Ref<rt::Button> rewindBtn, CloseBtn;
    rt::Ref<EnableCountdown> _enablecountdown;
    // Tickets
    rt::Ref<rt::Object> CoinBg, RewindCoin, GoldCoin, ticketTip;
    rt::Ref<rt::UiText> CoinCount, RewindCoinCost;
    // Free rewinds
    rt::Ref<rt::Object> FreeIcon, freeTips, noNetworkBtn;
    rt::Ref<rt::UiText> freeCount;
    rt::Ref<StringID> freeTipsText;
    // Videos
    rt::Ref<rt::Object> _seperateVideoButton;   // sic
    Objects type1Objs, type2Objs, type3Objs;    // the second of each is its countdown's bar
    // What is at stake
    rt::Ref<rt::UiText> dailyCoinCount, dailyCoinCount1;
    Objects coin, coin3, coin4, coin5, coin6;
    rt::Ref<rt::Object> winningSteakLost;   // sic; shown in place of the line, on a higher sheet
    float stakesRoom = 110;
    rt::Ref<rt::Object> hardMark, superhardMark, buffLostText;

    rt::Delegate<> declined;
    int offerType = 0;
    VideoTunnel videoTunnel = VideoTunnel::level_id_rewind;
    bool _isFreeRewind = false, _isRewindCoinRewind = false;
    bool isUndecided = false;
};
