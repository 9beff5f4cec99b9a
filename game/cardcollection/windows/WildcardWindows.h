/*
 * Declares three windows for a wildcard, each with a parameter struct that carries callbacks and,
 * for the last, ids. The first and last each have a Play routine and an Animator; the middle one
 * lists cards as toggles and is driven by clicks. The binder id and card id that OnCardGranted
 * hands out are the same pair the transform window takes in.
 */
#pragma once

#include <functional>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"

// Forward declarations are enough while the windows hold just an rt::Ref to these types; code that
// reaches through one needs the full header.
class CardFaceView;
namespace rt {
class Animator;
class UiGroup;
}   // namespace rt

// A wildcard arrives, the player picks a card that he lacks, and it turns into that one. Each of the three
// windows answers exactly once, however it closes.

struct CardCollectionWildCardAppearParam {
    std::function<void()> OnFinished;
};
struct CardCollectionWildCardSelectParam {
    std::function<void(int binderId, int cardId)> OnCardGranted;
    std::function<void()> OnFinished;   // when none was
};
struct CardCollectionWildCardTransformParam {
    int BinderId = 0, CardId = 0;
    std::function<void()> OnFinished;
};

class Win_CardCollectionWildCardAppear : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionWildCardAppear>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    rt::Routine Play();

    rt::Ref<rt::Animator> director;
    rt::Ref<rt::Button> anywhere;
    rt::Ref<rt::UiGroup> tipGroup;
    float tipFadeDuration = 0.2f;

    CardCollectionWildCardAppearParam param;
    bool tapped = false;
};

/// It has no way out but a choice.
class Win_CardCollectionWildCardSelect : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionWildCardSelect>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    // 84 / 255 is about 0.33, so a white card tinted with it shows at a third of its brightness,
    // still fully opaque.
    static constexpr rt::Color DimCardColor{84 / 255.f, 84 / 255.f, 84 / 255.f, 1};
    // Seconds: 0.15 in, 1.2 held and 0.3 out make 1.65 for one whole tip.
    static constexpr float TipFadeIn = 0.15f, TipHold = 1.2f, TipFadeOut = 0.3f;
    struct CardEntry {
        int binderId = 0, cardId = 0;
        rt::Ref<rt::Toggle> card;
    };

    void AddRow(int binderId);
    void SpreadRows();
    const CardEntry* Selected() const;
    void ShowSelection();
    void OnSelectBlocked();
    void OnSelectClicked();

    rt::Ref<rt::Button> selectBtn;
    rt::Ref<rt::Object> bindersContent, binderRowTemplate;
    rt::Ref<rt::UiGroup> tipGroup;

    CardCollectionWildCardSelectParam param;
    // One flat list for the cards of all rows. A CardEntry pointer into it does not survive the
    // vector growing, so none may be kept across an AddRow that adds entries.
    std::vector<CardEntry> entries;
    bool granted = false;
};

class Win_CardCollectionWildCardTransform : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionWildCardTransform>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    rt::Routine Play();

    rt::Ref<rt::Animator> director;
    rt::Ref<CardFaceView> cardFace;
    rt::Ref<rt::UiBox> card, cardCollectionNode;   // the one flies into the other
    float claimNodeDuration = 0.24f, claimFlyDuration = 0.36f, claimCardFit = 0.9f;

    CardCollectionWildCardTransformParam param;
};
