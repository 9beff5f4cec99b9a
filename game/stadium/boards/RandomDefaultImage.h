#pragma once

#include <vector>

#include "game/stadium/boards/AdPlacement.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Fields.h"

/// Gives the board beside it one of several pictures, for as long as no advertiser fills it.
class RandomDefaultImage : public rt::Component {
public:
    static void Describe(rt::Fields<RandomDefaultImage>& saved) {
        saved("textures", &RandomDefaultImage::textures);
    }

    std::vector<std::shared_ptr<rt::Texture>> textures;

private:
    void Created() override {
        if (auto* board = Get<AdPlacement>()) board->SetFallback(rt::Random::ForLooks().Pick(textures));
    }
};

/// Names a board's own picture.
class ADDefaultImage : public rt::Component {
public:
    static void Describe(rt::Fields<ADDefaultImage>& saved) { saved("texture", &ADDefaultImage::texture); }

    std::shared_ptr<rt::Texture> texture;
};
