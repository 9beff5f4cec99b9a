#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math/Vec.h"

namespace rt {
class Object;
}

/// What the robot reads off the screen.
namespace robot {

/// A control that a tap on its middle would reach.
struct Pressable {
    std::string name;
    rt::Vec2 place;
    bool isWished = false;   // printed in Sun
};
/// Below that object; none: on the whole screen.
std::vector<Pressable> Pressables(const rt::Object* within = nullptr);
bool CanPress(std::string_view name);
/// Controls of these names are none from now on.
void LeaveAlone(std::set<std::string> names);

/// The last part of the newest window's id; empty without a window, and while it hides for a chest.
std::string WindowName();
/// The names of all scenes that show something, joined by "+".
std::string SceneNames();

}   // namespace robot
