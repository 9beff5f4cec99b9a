/*
 * Fills the widgets of a card from its binder id, card id and star count, in one of two looks:
 * owned, with its own picture and a coloured frame, or not owned, with the card back and grey
 * stars. Both ways in set name, stars and new mark as well, so one face can serve card after card.
 * The picture is borrowed through a lease, which is given back before another is taken and when
 * the component is destroyed. A second component decides which side of a turning card is drawn.
 */
#include "game/cardcollection/views/CardFaceView.h"

#include <algorithm>

#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"

void CardFaceView::Describe(rt::Fields<CardFaceView>& saved) {
    saved("art", &CardFaceView::art);
    saved("artShiny", &CardFaceView::artShiny);
    saved("frame", &CardFaceView::frame);
    saved("strip", &CardFaceView::strip);
    saved("nameText", &CardFaceView::nameText);
    saved("nameTextNotGained", &CardFaceView::nameTextNotGained);
    saved("stars", &CardFaceView::stars);
    saved("newObj", &CardFaceView::newObj);
}

void CardFaceView::Refresh(int binderId, int cardId, int starCount, bool isNew) {
    RefreshArt(binderId, cardId);
    SetName(binderId, cardId, true);
    SetStars(starCount, true);
    SetNew(isNew);
}

void CardFaceView::RefreshForNotGained(int binderId, int cardId, int starCount) {
    // The lease goes first, as the card back takes the place of the picture it held.
    ReleaseArt();
    art->SetSprite(CardLook::Sprite("card_back"));
    SetName(binderId, cardId, false);
    SetStars(starCount, false);
    SetNew(false);
}

// An id below 1 leaves the present picture and its lease as they are. While the assets are not
// ready, the old lease is given back and no new one is taken.
void CardFaceView::RefreshArt(int binderId, int cardId) {
    if (binderId < 1 || cardId < 1) return;
    ReleaseArt();
    if (!CardCollectionManager::IsCardCollectionAssetReady()) return;
    cardArtLease = CardCollectionSpriteCache::AcquireCard(binderId, cardId);
    cardArtLease.Bind(*art);
}

void CardFaceView::SetName(int binderId, int cardId, bool isGained) {
    const std::string name =
        CardCollectionConfig::GetCardString(rt::Format("cardname{0}{1}", binderId, cardId));
    ui::SetText(nameText, name);
    ui::SetText(nameTextNotGained, name);
    ui::Show(nameText, isGained);
    ui::Show(nameTextNotGained, !isGained);
}

void CardFaceView::SetStars(int count, bool isGained) {
    constexpr Ink frames[] = {inks::Chalk, inks::Sky, inks::Sun};
    // The clamp keeps the index inside the three inks: 0 stars take Chalk like 1, and 5 take Sun
    // like 3.
    frame->SetColor(isGained ? frames[std::clamp(count, 1, 3) - 1].color : inks::Paper.shade);
    strip->SetColor(isGained ? inks::Night.color : inks::Paper.shade);
    for (int index = 0; index < std::ssize(stars); ++index) {
        ui::Show(stars[index], index < count);
        stars[index]->SetSprite(CardLook::Sprite(isGained ? "star" : "gray_star"));
    }
}

void CardFaceView::SetNew(bool isNew) {
    ui::Show(newObj, isNew);
    // Off and then on, so that a shine that was already showing comes into sight anew and sweeps
    // again.
    ui::Show(artShiny, false);
    ui::Show(artShiny, isNew);
}

void CollectionCardFaces::Describe(rt::Fields<CollectionCardFaces>& saved) {
    saved("front", &CollectionCardFaces::front);
    saved("back", &CollectionCardFaces::back);
}

void CollectionCardFaces::Refresh() {
    // The root's forward axis decides, so the sides swap as a turn carries it through edge-on; at
    // exactly 0 the back shows.
    const bool showsFront = Place().Forward().z > 0;
    ui::Show(front, showsFront);
    ui::Show(back, !showsFront);
}
