#pragma once

#include "game/cardcollection/rules/CardRecords.h"
#include "game/cardcollection/views/CardCollectionSpriteCache.h"
#include "runtime/ui/UiText.h"

/// The face of a card, wherever one is shown: picture, name, stars, and a frame whose ink tells the stars
/// again.
class CardFaceView : public rt::Component {
public:
    static void Describe(rt::Fields<CardFaceView>& saved);

    void Refresh(int binderId, int cardId, int starCount, bool isNew);
    void Refresh(const CardCollectionDraw& draw) {
        Refresh(draw.BinderId, draw.CardId, draw.CardStar, draw.IsNew);
    }
    /// The empty place in its binder.
    void RefreshForNotGained(int binderId, int cardId, int starCount);

private:
    void Destroyed() override { ReleaseArt(); }
    void RefreshArt(int binderId, int cardId);
    void ReleaseArt() { cardArtLease.Dispose(); }
    void SetName(int binderId, int cardId, bool isGained);
    void SetStars(int count, bool isGained);
    void SetNew(bool isNew);

    rt::Ref<rt::UiImage> art;
    rt::Ref<rt::Object> artShiny;   // sweeps over the picture once, whenever it comes into sight
    rt::Ref<rt::UiGraphic> frame, strip;
    rt::Ref<rt::UiText> nameText, nameTextNotGained;
    std::vector<rt::Ref<rt::UiImage>> stars;
    rt::Ref<rt::Object> newObj;
    CardCollectionSpriteLease cardArtLease;
};

/// Shows the side of a turning card that looks at the player.
class CollectionCardFaces : public rt::Component {
public:
    static void Describe(rt::Fields<CollectionCardFaces>& saved);
    void Refresh();

private:
    void LateUpdate() override { Refresh(); }

    rt::Ref<rt::Object> front, back;
};
