#pragma once

#include <string>
#include <vector>

#include "football/world/State.h"

/// A level as a sheet of small pictures from above: men with their last second of way, the ball with its own.
class PictureSheet {
public:
    /// What to show: a panel every `spacing` frames from `first` on, `width` metres round the ball (0: all).
    struct View {
        int spacing = 100;
        int first = 0;
        float width = 0;
    };
    explicit PictureSheet(View view) : view(view) {}

    void Add(const football::State& state);
    void Write(const std::string& file) const;

private:
    struct Moment {
        int frame = 0;
        football::Vec3 ball;
        int ownMen = 0;
        int owner = -1;
        bool asked = false;
        std::vector<football::Vec2> men;
        std::vector<uint8_t> jobs;
    };
    void Draw(void* cairo, std::size_t moment) const;

    View view;
    std::vector<Moment> moments;
};
