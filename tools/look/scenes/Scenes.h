#pragma once

#include <string_view>
#include <vector>

#include "game/ui/graphics/FastDepthOfField.h"
#include "runtime/draw/Image.h"
#include "runtime/scene/Object.h"
#include "tools/look/scenes/Stage.h"

/// A moment of a match between Harwick and Ravensey, staged with the game's own men, ball and ground: to look
/// at, to measure, and to compare with a known picture. It needs a `StagedGame`.
class Moment {
public:
    /// "aim": the hero is about to shoot. "play": both teams. "close": after a goal, from near.
    explicit Moment(std::string_view name, rt::Vec2 size = {720, 1280}, const Stage::Match& match = {});
    ~Moment();

    /// Depth of field as at a celebration, if `StagedGame::SetQuality` allows it.
    Common::FastDepthOfField& FocusOnHero();

    Stage stage;
    rt::View view;
    std::vector<rt::Ref<rt::Object>> men;

private:
    void Aim();
    void Play();
    void CloseUp();
    /// Men face the goal at a turn of 0.
    struct Spot;
    void Field(int kit, const std::vector<Spot>& spots);
    void AddBall(rt::Vec3 position);

    rt::Ref<rt::Object> root;
};

/// "hair", "faces" or "outfits": every item near and at 130 pixels. Empty for any other word.
rt::Image DrawWardrobe(std::string_view shelf);
/// Every pattern from both sides, with names in several scripts.
rt::Image DrawKits();
/// Each cut that swings: at rest, in a sprint, just after stopping, and settled.
rt::Image DrawBraids();
/// "people", "items" or "poses" with shirts: as windows get them, over Paper and Night in turn.
rt::Image DrawPortraits(std::string_view shelf);
