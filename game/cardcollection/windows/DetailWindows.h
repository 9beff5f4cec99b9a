#pragma once

#include "game/cardcollection/views/CardCollectionSpriteCache.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

class CardFaceView;
class StringID;

/// The cards of one binder, owned or not; it pages round through all binders. Parameter: the binder's id.
class Win_CardCollectionBinderDetail : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionBinderDetail>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void FitCards();
    rt::Routine LoadPictures();
    void ShowBinder(int index);
    void AddCardObject();
    void OnCardClicked(size_t place);

    rt::Ref<rt::Button> closeBtn, prevBtn, nextBtn;
    rt::Ref<rt::UiText> titleText, progressText, binderIndexText;
    rt::Ref<rt::Slider> progressSlider;
    rt::Ref<rt::Object> cardsRoot, cardTemplate;

    std::vector<rt::Ref<rt::Object>> cardObjs;   // kept from binder to binder
    std::vector<int> binderIds;
    int binderIndex = 0;
    std::vector<CardCollectionSpriteLease> pictures;   // of all pages, as long as he may turn them
};

/// How the album works.
class Win_CardCollectionInfo : public Common::WindowBase {
    void Created() override { CloseOnClick(Owner().Find("Sheet/Yes")->Get<rt::Button>()); }
};

/// One card, large. Looking at it takes its mark as new. Parameter: its `CardCollectionBinderCard`.
class Win_CardCollectionCardDetail : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionCardDetail>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn;
    rt::Ref<CardFaceView> cardFace;
    rt::Ref<rt::Object> doneObj, uncollectedObj, bgEffect;
    rt::Ref<StringID> uncollectedText;
};
