#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

namespace rt {
struct Image;
}

namespace robot {

/// Looks for pictures that hurt photosensitive viewers: more than three flashes a second over a quarter of
/// them. A flash is a change of brightness by a tenth of the full range and back, its darker side below 0.8.
class Flashes {
public:
    /// Every drawn frame. `sight` names what it shows. False from the moment on in which it hurts.
    bool See(const rt::Image& picture, double seconds, const std::string& sight);
    void Print() const;

private:
    /// A square of the picture.
    struct Spot {
        float turn = 0;   // its brightness where it was last brightest or darkest
        bool rises = false;
        std::array<double, 7> changes{-9, -9, -9, -9,
                                      -9, -9, -9};   // s; so many make more than three flashes
        size_t next = 0;

        void Show(float light, double seconds);
        bool Flickers(double seconds) const { return seconds - changes[next] < 1; }
    };
    struct Worst {
        double share = 0, seconds = 0;
    };

    std::vector<Spot> spots;
    std::map<std::string, Worst> sights;
};

}   // namespace robot
