#pragma once

#include <memory>
#include <vector>

#include "game/stadium/PaintedCrowd.h"
#include "game/stadium/StadiumLook.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/View.h"

/// What stands round the pitch: boards, four stands in the home club's ink, their crowd, and the sky above.
class Stand {
public:
    explicit Stand(const StadiumLook& look);

    /// First of all: it knows no depth. `seconds` moves the crowd, eight times a second.
    void Draw(const rt::View& view, float seconds);
    void SetLook(const StadiumLook& newLook);

private:
    void DrawSky();

    StadiumLook look;
    rt::Mesh walls, edges, boards, banner;
    PaintedCrowd crowd;
    std::shared_ptr<rt::Texture> boardWords, bannerWords;
};
