#pragma once

#include <chrono>
#include <functional>
#include <optional>

#include "game/avatar/collection/ChestRecords.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "game/shop/ads/VideoTunnel.h"
#include "game/ui/sound/SoundID.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

class ChestEffect;
class StringID;
class UI_Bag;
class UI_CollectionCell;
class UI_Confetti;
namespace rt {
class Animator;
class Button;
class Sprite;
class UiText;
}   // namespace rt

/// The screen of every chest: a bag falls, opens at a tap and pays out; a video may open it once more.
///
/// It never decides what a chest holds. The caller hands it a claim, and switches to it:
///
///     UI_OpenTourChest::Prepare({.SceneId = 1, .ChestType = ChestType::Minigame, .TourChestCallback =
///     claim}); SceneHelper::SwitchToOpenTourChest();
///
/// Nothing is paid before the tap and all of it in that frame: who leaves the game loses only the show.
class UI_OpenTourChest : public rt::Component {
public:
    /// A purchase in the star store, booked already.
    struct StarBag {
        struct Reward {
            int Id = 0, Count = 0;   // 0 tickets, 1 to 4 a pack of cards, -2 a wildcard
        };
        int StoreBag = 0;
        std::vector<Reward> Rewards;
    };
    struct Request {
        int SceneId = 0;   // of the career, or the step of a ladder
        ::ChestType ChestType = ::ChestType::None;
        /// Claims the chest: with false when it opens, with true after the video.
        std::function<std::shared_ptr<TourChestConfig>(bool isBonus)> TourChestCallback;
        std::function<void()> CloseAction;   // once the next screen is there
        bool RestoreBannerOnClose = true;

        // The chests of the card event. These leave the way on to `CloseAction`, which they call at once.
        int BinderBonusProgress = 0;   // above 0: the bonus of that step
        bool BinderBonusIsFull = false;
        std::function<TourChestConfig()> PreviewVideo;   // what the bonus's video would pay
        std::optional<StarBag> StarBagResult;
        WaitingBags All;   // other bonuses with this one
    };
    static void Prepare(Request request);
    /// None while its scene is not loaded.
    static UI_OpenTourChest* Instance();
    static bool IsShown() { return Instance() && Instance()->IsActiveAndEnabled(); }
    static void Describe(rt::Fields<UI_OpenTourChest>& saved);
    /// How many more a video brings, before the word for them.
    static std::string BonusCount(int count);

    std::chrono::sys_seconds countdownTime;   // shown while it lies ahead

private:
    static constexpr int bonusTickets = 2;

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

    // The bag (UI_OpenTourChest.cpp)
    void Begin();
    void ApplyLook();
    rt::Routine ChestFall();
    void OnTap();
    void OnAll();
    rt::Routine OpenAll();
    rt::Routine ShowAllOpen();
    void PlayBag(const char* state);
    rt::Routine DelayClaim();
    void OnClaim();
    void HideButtons();
    static void AddNewbieChestLog(const char* step);

    // What comes out of it (UI_OpenTourChest_Cells.cpp)
    void OnOpen(bool isBonus);
    void FillCells(bool isBonus);
    bool PayTickets(int slot);
    void FillWholeItems();
    void DealCells(bool isBonus);
    std::optional<CollectionConfig> ResolveChestCollection(int slot) const;
    void ShakeCells();
    void LaunchPiece(int cell);
    void LandPiece(int cell, int piece);

    // The card event's (UI_OpenTourChest_Cards.cpp)
    bool IsCardBonus() const { return request.BinderBonusProgress > 0; }
    bool IsFullBinderBonus() const { return IsCardBonus() && request.BinderBonusIsFull; }
    bool IsCardChest() const { return IsCardBonus() || request.StarBagResult; }
    void ApplyCardLook();
    void FillBonusCells();
    int BonusVideoPieces() const;
    void PlaceFullBonus();
    void FillStarCells();
    void PlaceStarRewards();

    // Offers (UI_OpenTourChest_Offers.cpp)
    bool IsPreview() const;
    rt::Routine OnPreview();
    void OnBonus();
    void OnPreviewEarned();
    void OnGiveUp();
    rt::Routine Offer();
    bool MayOfferBonus() const;
    int BonusPiecesOnOffer() const;
    void ShowBonusCount();
    void ShowContinue(bool asLink);
    void OnJigsawBonus();
    void OnJigsawBonusEarned();
    void WatchVideo(rt::Button& video, rt::Button& decline, void (UI_OpenTourChest::*earned)());
    void RefreshButtons();
    VideoTunnel Tunnel() const;

    rt::Ref<rt::Button> bg;
    rt::Ref<UI_OpenAll> allBtn;
    rt::Ref<rt::Object> newBG, tapHint, stage;
    rt::Ref<StringID> occasion, binderCompleteText;
    rt::Ref<UI_Bag> bagMesh;
    rt::Ref<rt::Animator> chest, chestShadow;
    rt::Ref<UI_Confetti> vfx, smoke, binderBonusFullEffect;
    rt::Ref<ChestEffect> lightEffect;
    std::vector<rt::Ref<UI_CollectionCell>> cells;
    rt::Ref<UI_CollectionCell> cellTemp;   // copied for each piece
    rt::Ref<rt::Object> bonusObject, bonusContinue, bonusJigsawImage, bonusTicketImage;
    rt::Ref<rt::UiText> bonusVFXCountText, bonusJigsawCount, activityCountdown;
    rt::Ref<rt::Button> bonusBtn, bonusContinueBtn;               // preview: keep, give up
    rt::Ref<rt::Button> bonusJigsawBtn, bonusJigsawContinueBtn;   // the video, and the link below it
    rt::Ref<rt::Button> continueBtn;

    Request request;
    std::shared_ptr<TourChestConfig> claimResult;
    struct Payment {
        int id = 0;   // 0: tickets
        int amount = 0, before = 0;
        std::shared_ptr<rt::Sprite> picture;   // of what is neither an item nor tickets
        bool isBadge = false;
        rt::Vec2 place;
        float scale = 1, delay = 0.4f;
    };
    std::vector<Payment> paid;   // for each cell in use
    rt::Tween opening, cardFlySequence;
    float cardFlyOriginY = 0;
    int bonusVFXCount = 0;       // bonus pieces still in the bag
    bool ticket = false;         // this opening has paid tickets
    bool bBonusTicket = false;   // the video pays tickets
    bool bonusClaimed = false, watchingVideo = false;
    bool useTicket = false;   // a ticket will pay in place of a video
    bool hasLeft = false;
    SoundID prevBgSound = SoundID::InGameBg;
    float t = 0.5f;   // seconds since the buttons were refreshed
};
