#pragma once

#include <chrono>
#include <functional>
#include <optional>

#include "game/avatar/collection/ChestRecords.h"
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
    struct Request {
        int SceneId = 0;   // of the career, or the step of a ladder
        ::ChestType ChestType = ::ChestType::None;
        /// Claims the chest: with false when it opens, with true after the video.
        std::function<std::shared_ptr<TourChestConfig>(bool isBonus)> TourChestCallback;
        std::function<void()> CloseAction;   // once the next screen is there
        bool RestoreBannerOnClose = true;
    };
    static void Prepare(Request request);
    /// None while its scene is not loaded.
    static UI_OpenTourChest* Instance();
    static void Describe(rt::Fields<UI_OpenTourChest>& saved);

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
    void PlayBag(const char* state);
    rt::Routine DelayClaim();
    void OnClaim();
    void HideButtons();
    static void AddNewbieChestLog(const char* step);

    // What comes out of it (UI_OpenTourChest_Cells.cpp)
    void OnOpen(bool isBonus);
    void FillCells(bool isBonus);
    bool PayTickets(int slot, bool isBonus);
    void FillWholeItems();
    void DealCells(bool isBonus);
    std::optional<CollectionConfig> ResolveChestCollection(int slot) const;
    void ShakeCells();
    void LaunchPiece(int cell);
    void LandPiece(int cell, int piece);

    // Offers (UI_OpenTourChest_Offers.cpp)
    static bool IsPreview();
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

    rt::Ref<rt::Button> bg;
    rt::Ref<rt::Object> newBG, tapHint, stage;
    rt::Ref<StringID> occasion;
    rt::Ref<UI_Bag> bagMesh;
    rt::Ref<rt::Animator> chest, chestShadow;
    rt::Ref<UI_Confetti> vfx, smoke;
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
