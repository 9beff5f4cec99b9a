/*
 * Shows the album's cards in two windows: a page for each binder, and one card large. ShowBinder
 * is the centre of the first: opening, paging and the closing of the large card all go through it,
 * and it fills the page anew from config and save. Card objects are reused from page to page,
 * while a coroutine fetches the pictures of the other pages beforehand. Both windows mark what was
 * looked at as viewed and write the player's settings when that call reports true.
 */
#include "game/cardcollection/windows/DetailWindows.h"

#include <algorithm>

#include "game/cardcollection/WindowID.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CardFaceView.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/WindowShape.h"

static void ShowAsInTheAlbum(CardFaceView& face, const CardCollectionBinderCard& card) {
    // The save decides the look; the new mark is asked for just when the card is owned.
    if (CardCollectionSave::IsCollected(card.BinderId, card.CardId))
        face.Refresh(card.BinderId, card.CardId, card.CardStar,
                     CardCollectionSave::IsCardNew(card.BinderId, card.CardId));
    else
        face.RefreshForNotGained(card.BinderId, card.CardId, card.CardStar);
}

void Win_CardCollectionBinderDetail::Describe(rt::Fields<Win_CardCollectionBinderDetail>& saved) {
    using Self = Win_CardCollectionBinderDetail;
    saved("closeBtn", &Self::closeBtn);
    saved("prevBtn", &Self::prevBtn);
    saved("nextBtn", &Self::nextBtn);
    saved("titleText", &Self::titleText);
    saved("progressText", &Self::progressText);
    saved("binderIndexText", &Self::binderIndexText);
    saved("progressSlider", &Self::progressSlider);
    saved("cardsRoot", &Self::cardsRoot);
    saved("cardTemplate", &Self::cardTemplate);
}

void Win_CardCollectionBinderDetail::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CardCollectionManager::EnsureSaveReady();
    binderIds = CardCollectionConfig::BinderIds();
    // Must be ruled out before ShowBinder, which takes the index modulo the number of binders.
    if (binderIds.empty()) {
        rt::Log::Error("[CardCollection] Win_CardCollectionBinderDetail: no binder config for event {0}",
                       CardCollectionConfig::CurrentEventId());
        return CloseWithoutAnim();
    }
    CloseOnClick(closeBtn);
    prevBtn->Clicked.Add({this, [this] { ShowBinder(binderIndex - 1); }});
    nextBtn->Clicked.Add({this, [this] { ShowBinder(binderIndex + 1); }});
    // An id that is not in the list, or a missing parameter, gives the position past the end; with
    // 5 binders that is 5, which ShowBinder wraps round to 0, the first binder.
    ShowBinder(static_cast<int>(std::ranges::find(binderIds, TryParameterAs<int>(parameter).value_or(0)) -
                                binderIds.begin()));
    rt::WindowShape::Changed().Add(this, &Win_CardCollectionBinderDetail::FitCards);
    // Started after ShowBinder, because the loading spreads out from the page that is open.
    StartCoroutine(LoadPictures());
}

/// While he looks at the first page, one at a time, and the nearest pages first.
rt::Routine Win_CardCollectionBinderDetail::LoadPictures() {
    std::vector<CardCollectionBinderCard> owned;
    const int first = binderIndex, count = static_cast<int>(binderIds.size());
    for (int step = 1; step < count; ++step) {
        // Steps 1, 2, 3, 4 become 1, -1, 2, -2. With 5 binders and page 0 open, the order is 1, 4,
        // 2, 3; the count added in the index below keeps it from going negative. The open page is
        // left out, since ShowBinder has already asked for its pictures.
        const int away = step % 2 ? (step + 1) / 2 : -step / 2;
        for (const auto& card :
             CardCollectionConfig::GetBinderCards(binderIds[(first + away + count) % count]))
            if (CardCollectionSave::IsCollected(card.BinderId, card.CardId)) owned.push_back(card);
    }
    for (const CardCollectionBinderCard& card : owned) {
        // The lease is kept in the member, not in the coroutine, so the pictures stay held after
        // the loading is done.
        pictures.push_back(CardCollectionSpriteCache::AcquireCard(card.BinderId, card.CardId));
        co_await rt::Seconds(0.06f);   // it is decoded beside the frames
        // If the picture has not come by now, this does nothing and the loop goes on to the next.
        CardLook::UploadEarly(pictures.back().Sprite());
    }
}

/// As large as the page has room for them: none is cut.
void Win_CardCollectionBinderDetail::FitCards() {
    // The wished sizes read below must be those of the cards now shown, so the layout cannot wait
    // for its usual turn.
    rt::Layout::RebuildNow(*cardsRoot);
    const rt::Vec2 room = rt::UiBox::Of(*cardsRoot->Parent()).Size();
    // The tighter direction decides: room of 900 by 1200 for a wish of 1000 by 1000 gives 0.9 and
    // 1.2, so 0.9 is taken. The result may exceed 1, and then the cards grow.
    const float share = std::min(room.x / rt::Layout::WishOf(*cardsRoot, 0).preferred,
                                 room.y / rt::Layout::WishOf(*cardsRoot, 1).preferred);
    cardsRoot->Place().SetLocalScale({share, share, 1});
}

/// Past the last one comes the first.
void Win_CardCollectionBinderDetail::ShowBinder(int index) {
    const int count = static_cast<int>(binderIds.size());
    // With 5 binders, -1 becomes 4 and 5 becomes 0. Adding the count once is enough, as callers go
    // at most one step below the first.
    binderIndex = (index + count) % count;
    const int id = binderIds[binderIndex];
    if (CardCollectionSave::MarkBinderViewed(id)) PlayerSetting::Save();

    const auto cards = CardCollectionConfig::GetBinderCards(id);
    while (cardObjs.size() < cards.size()) AddCardObject();
    // Objects are added when they run short and not removed: after a page of 9, a page of 6 hides
    // the last three.
    for (size_t place = 0; place < cardObjs.size(); ++place) {
        ui::Show(cardObjs[place], place < cards.size());
        if (place < cards.size())
            ShowAsInTheAlbum(*cardObjs[place]->GetBelow<CardFaceView>(true), cards[place]);
    }
    const int collected = CardCollectionSave::CollectedCount(id), total = static_cast<int>(cards.size());
    titleText->SetText(CardLook::BinderName(id));
    progressText->SetText(CardLook::Share(collected, total));
    progressSlider->SetValue(float(collected) / std::max(total, 1));
    binderIndexText->SetText(CardLook::Share(binderIndex + 1, count));
    FitCards();
}

void Win_CardCollectionBinderDetail::AddCardObject() {
    rt::Object& card = cardTemplate->Copy(*cardsRoot);
    card.SetName(cardTemplate->Name());
    // Keeps the place on the page and not the card, since the same object shows another card on
    // the next page. The size is read before the object is added, so the first one gets 0.
    card.Get<rt::Button>()->Clicked.Add({this, [this, place = cardObjs.size()] { OnCardClicked(place); }});
    cardObjs.emplace_back(card);
}

void Win_CardCollectionBinderDetail::OnCardClicked(size_t place) {
    // The card is looked up at the moment of the tap, from the binder that is open then.
    const auto cards = CardCollectionConfig::GetBinderCards(binderIds[binderIndex]);
    if (place >= cards.size()) return;
    if (auto* large = Common::ViewManager::Instance().OpenWindow(
            Common::WindowID::Win_CardCollectionCardDetail, std::any(cards[place])))
        large->OnWindowClose.Add({this, [this] { ShowBinder(binderIndex); }});
}

void Win_CardCollectionCardDetail::Describe(rt::Fields<Win_CardCollectionCardDetail>& saved) {
    using Self = Win_CardCollectionCardDetail;
    saved("closeBtn", &Self::closeBtn);
    saved("cardFace", &Self::cardFace);
    saved("doneObj", &Self::doneObj);
    saved("uncollectedObj", &Self::uncollectedObj);
    saved("bgEffect", &Self::bgEffect);
    saved("uncollectedText", &Self::uncollectedText);
}

void Win_CardCollectionCardDetail::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto card = TryParameterAs<CardCollectionBinderCard>(parameter);
    if (!card) {
        rt::Log::Error(
            "[CardCollection] Win_CardCollectionCardDetail: parameter is not CardCollectionBinderCard");
        return CloseWithoutAnim();
    }
    CardCollectionManager::EnsureSaveReady();
    CloseOnClick(closeBtn);
    const bool isCollected = CardCollectionSave::IsCollected(card->BinderId, card->CardId);
    // Before the card is marked as viewed: the face reads the new mark from the save, and would
    // otherwise find it gone at the very first look.
    ShowAsInTheAlbum(*cardFace, *card);
    if (CardCollectionSave::MarkCardViewed(card->BinderId, card->CardId)) PlayerSetting::Save();
    ui::Show(bgEffect, isCollected);
    ui::Show(doneObj, isCollected);
    ui::Show(uncollectedObj, !isCollected);
    uncollectedText->SetString(CardLook::ThemedId("_collection_uncollected"));
}
