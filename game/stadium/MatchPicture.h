#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "game/avatar/Figures.h"
#include "game/stadium/Goals.h"
#include "game/stadium/Pitch.h"
#include "game/stadium/Stand.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/PrintEffect.h"

/// The whole picture of a match: men, ball, goals, grass and stands, printed like a poster.
///
/// Fill in what changes, then `Draw` once a frame. Everything is in scene axes. The game's match view,
/// replays and tools use the same one.
class MatchPicture {
public:
    explicit MatchPicture(const StadiumLook& look);

    Figures men;
    rt::Vec3 ball{0, 0.11f, 0};
    rt::Quat ballRotation;
    bool ballIsVisible = true;
    Goals goals;
    std::optional<AimSector> aim;
    float seconds = 0;   // moves the crowd
    /// The swipe as drawn on the screen, pixels from the bottom left; the ball lies on top of it.
    std::vector<rt::Vec2> swipe;
    std::optional<rt::Vec2> aimRing;   // where the swipe ends

    /// Takes men, officials, ball and nets from a frame of the match engine (`FrameDetail`). The first men
    /// are the players in the engine's order, behind them stand the officials; whoever the frame lacks is
    /// hidden.
    void Show(std::span<const std::byte> frame);

    void SetLook(const StadiumLook& look);
    const StadiumLook& Look() const { return look; }
    /// After a cut: the sun stands behind the camera's left shoulder, so that faces are lit from every side.
    void TurnSun(const rt::View& view);
    rt::Vec3 Sun() const { return sun; }   // towards it

    /// `drawObjects` adds whatever else stands on the pitch. So this is what a camera's `painter` calls.
    void Draw(const rt::View& view, const rt::RenderTarget& target,
              const std::function<void()>& drawObjects = {});
    /// For `drawObjects`: smooth edges along a line of the world that is `radius` metres thick.
    void SmoothAlong(const rt::View& view, rt::Vec3 from, rt::Vec3 to, float radius);

private:
    void AskForSmoothEdges(const rt::View& view);

    StadiumLook look;
    Stand stand;
    rt::Vec3 sun{-0.64f, 0.64f, 0.43f}, secondSun{0.64f, 0.64f, 0.43f};   // towards them
    std::unique_ptr<rt::RenderTarget> canvas;
    rt::PrintEffect print;
    rt::Batch strokes;
};
