#pragma once

#include "game/events/EventScreen.h"
#include "game/ui/sound/SoundID.h"

class UI_OuterBuildCard;
class UI_OuterBuildMultipleBar;

/// The building event: its island with four buildings, and a card that buys the next level of each. A
/// purchase counts at the tap. The chest comes when all stand and nothing moves any more.
class Win_OuterBuild : public EventScreen {
public:
    static void Describe(rt::Fields<Win_OuterBuild>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;
    bool IsDone() const override;

private:
    void RefreshInfo();
    void RefreshCards(bool playAppear);
    void RefreshMultipleBar();
    void OnBuyCard(UI_OuterBuildCard& card);
    /// One of the two notes, and not the other; none for nullptr.
    void ShowNote(const rt::Button* wanted);
    rt::Routine ShowPurchase(rt::Ref<UI_OuterBuildCard> card);
    void OpenCompletionRewardChest();

    rt::Ref<rt::Button> helpBtn, showChestInfoBtn, chestInfoBtn, pointsInfoBtn;
    rt::Ref<rt::UiText> txtPoints;
    std::vector<rt::Ref<UI_OuterBuildCard>> cards;
    rt::Ref<UI_OuterBuildMultipleBar> multipleBar;
    rt::Ref<rt::UiImage> chestAwardImage;
    rt::Ref<rt::Object> buildAllComplete, sceneRoot;

    SoundID prevBgSound = SoundID::InGameBg;
    int playingUpgradeAnimCount = 0;
};
