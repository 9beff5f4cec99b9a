#pragma once

#include <functional>

#include "game/cardcollection/opening/CardCollectionLayout.h"
#include "game/cardcollection/rules/CardRecords.h"
#include "game/ui/effects/GameEffectPool.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

class CollectionCardView;
class StringID;
class UI_OpenAll;
namespace rt {
class Animator;
}

/// The screen of a pack of cards: it comes, is torn open at a tap, deals its cards and files them away.
///
///     UI_CardCollectionOpen::Prepare({.BagType = 2, .PointSceneId = 28});
///     SceneHelper::SwitchToCardCollectionOpen();
///
/// The bag is drawn and saved at the tap: who leaves before has spent nothing, who leaves after loses only
/// the show. Later taps cut the dealing or the filing short.
class UI_CardCollectionOpen : public rt::Component {
public:
    using Done = std::function<void()>;
    struct Request {
        int BagType = 1;
        int PointSceneId = 0;   // above 0: the bag of that match
        Done BagClaimed;        // it held a card; runs before the save is written
        Done BagFailed;         // it held none
        Done BagFinished;       // the player goes on; without it the screen finds its own way
    };
    enum class OpenState {
        None,
        PackEntering,
        WaitTapToOpen,
        PackOpening,
        PackOpened,
        CardsFlying,
        SkipEntrance,
        WaitDecision,
        Claiming,
        Finished
    };

    static void Describe(rt::Fields<UI_CardCollectionOpen>& saved);
    static void Prepare(Request request);
    /// None unless it is on the screen.
    static UI_CardCollectionOpen* Instance();

    /// The next bag, in the same place.
    void ReopenBag(Request next) { StartCoroutine(OpenAgainRoutine(std::move(next), true)); }
    /// `onDone` runs when the map is back.
    void CloseToList(Done onDone) { StartCoroutine(CloseRoutine(std::move(onDone))); }
    OpenState State() const { return state; }

    bool SuppressBannerOnDestroy = false;

private:
    static constexpr float RewardEffectLife = 1.2f;
    using Effect = GameEffectPool::Effect;

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

    // From state to state (UI_CardCollectionOpen.cpp)
    void Begin(Request next, bool allowBonus);
    void OnOpenClicked();
    void OnAllClicked();
    void BeginOpen();
    void ShowOpening();
    void ShowResults();
    void RefreshBonusButton();
    void OnContinueClicked();
    void OnBonusClicked();
    void BeginClaim(void (UI_CardCollectionOpen::*onClaimed)());
    void PlayBonusAd();
    void FinishBagFlow();
    rt::Routine PutAway();
    rt::Routine CloseRoutine(Done onDone);
    rt::Routine OpenAgainRoutine(Request next, bool allowBonus);

    // The packet and the deal (_Pack.cpp)
    void PreparePack();
    rt::Routine PlayPackEnter();
    rt::Routine PlayOpenPack();
    rt::Routine LoadPictures();
    rt::Routine Deal();
    rt::Routine PlaySkipEntranceRoutine();
    CardCollectionLayout::Result Grid() const;
    void FitWindow();
    void SpawnCards(float scale);
    void ClearCardViews();
    void DestroyPackEffects();

    // New cards into the album, duplicates into stars (_Claim.cpp)
    void CaptureClaimUi();
    void ResetClaimUi();
    rt::Routine PlayClaim(void (UI_CardCollectionOpen::*onClaimed)());
    rt::Routine ClaimNewCards();
    rt::Routine ClaimDuplicates();
    rt::Routine ExitClaimNodes();
    rt::Routine WaitClaimDelay(float seconds);
    void LaunchNewCard(CollectionCardView& view, int order);
    void LaunchDuplicateCard(CollectionCardView& view, int order);
    void SpawnFlyingStar(rt::Vec3 from, int index, int count);
    rt::Vec2 StarSpreadOffset(int index, int count) const;
    void SpawnRewardEffect(const Effect& effect, rt::UiBox& node);
    void SkipClaim();
    void StopClaimFlights();
    void RestNodes(bool areShown);
    void SetStarCount(int count);

    rt::Ref<rt::Button> bgButton, bonusButton, bonusContinueButton, continueButton;
    rt::Ref<UI_OpenAll> allButton;   // of the bags that wait in the save
    rt::Ref<rt::Object> bottomButtons, tipText;
    rt::Ref<StringID> kind;   // of the bag, above the title
    rt::Ref<rt::UiText> starCountText, bonusCountText;

    rt::Ref<rt::Object> pack, cardSpawnPoint, cardLayoutRoot, packTrailEffectAnchor, packOpenEffectAnchor,
        rays;
    rt::Ref<rt::Animator> director;
    rt::Ref<rt::UiImage> packBody, packStrip;
    std::vector<rt::Ref<rt::Object>> fan;   // the backs that rise out of the packet
    Effect cardTemplate, packTrail, packOpen, packSkip, newCardGlow, newCardReveal;
    // Seconds into the clip of the opening
    float packTearTime = 0.5f, packMoveTime = 1.92f, packOpenedTime = 2.34f;
    float timelineSpeed = 1;   // of the packet's clips
    float flightDuration = 0.4f, flightStagger = 0.06f, flightArcHeight = 120;
    float cardSpacing = 492, rowSpacing = 680, cardScale = 0.55f;
    float skipEntranceDuration = 0.25f, skipEntranceStagger = 0.05f, skipEntranceFromScale = 0.25f;

    rt::Ref<rt::UiBox> cardCollectionNode, starsNode;
    rt::Ref<rt::Object> starFxRoot;
    rt::Ref<rt::UiImage> starTemplate;
    Effect cardReward, starReward, starFly, newCardTrail;
    float claimNodeDuration = 0.24f, claimFlyDuration = 0.36f, claimShrinkDuration = 0.2f,
          claimStarFlyDuration = 0.32f;
    float claimRepeatInterval = 0.12f, claimStarStagger = 0.05f, claimNewInterval = 0.12f;
    float claimStarHoldDuration = 0.6f, claimSkipHoldDuration = 0.3f;
    float claimCardFit = 0.9f;   // a card that arrives, as a share of the album's height

    Request request;
    OpenState state = OpenState::None;
    CardCollectionBagResult currentResult;
    std::vector<rt::Ref<CollectionCardView>> cardViews;
    std::vector<rt::Ref<rt::Object>> flyingStars;
    GameEffectPool::Handle packTrailEffect, packOpenEffect;
    rt::RoutineHandle openRoutine, claimRoutine;
    rt::Vec2 starsHomeAnchoredPos, starsOffscreenAnchoredPos;
    int claimStarCount = 0, duplicateRemaining = 0, newCardRemaining = 0;
    bool bonusUsed = false, claimSkipRequested = false;
    bool hasLeft = false;
};
