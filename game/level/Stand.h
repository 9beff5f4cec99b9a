#pragma once

#include <memory>
#include <vector>

#include "game/level/StadiumLook.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/View.h"

/// What stands round the pitch: boards, four stands in the home club's ink, their crowd, and the sky above.
class Stand {
public:
    explicit Stand(const StadiumLook& look);

    /// `seconds` moves the crowd, eight times a second.
    void Draw(const rt::View& view, float seconds);
    void SetLook(const StadiumLook& newLook);

private:
    void DrawCrowd(const rt::View& view, float seconds);
    void DrawSky();

    StadiumLook look;
    rt::Mesh walls, boards, banner;
    std::shared_ptr<rt::Texture> boardWords, bannerWords;
};
