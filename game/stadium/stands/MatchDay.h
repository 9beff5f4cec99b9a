#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "runtime/scene/Ref.h"

namespace PZLevel {
struct Stadium;
}
namespace rt {
class Camera;
class Object;
}   // namespace rt

/// What crowd, flags, banners and smoke ask about the coming match. They ask the moment they are shown, so
/// the match must be set up before its ground is.
namespace MatchDay {

bool IsHome();
bool IsNational();
/// Kit ids after clashes are fixed: the player's and the opponent's.
std::pair<int, int> Kits();

/// The fans hold up the hero's name, from his second season on and at home. `kind`: 1 flags, 2 banners.
bool CheersHero(int kind);

bool HasDressing();
/// The match names a dressing, but its file did not load.
bool HasLostDressing();
/// Who sits where in this ground; none when the match's dressing does not know it.
const PZLevel::Stadium* Dressing(std::string_view stadium);
/// The same for flags and banners, which a festive ground borrows.
const PZLevel::Stadium* ClothDressing();

/// First entry of that name in a list of the dressing, which may be absent.
template <class List>
auto Entry(const List* entries, std::string_view name) -> decltype(entries->Get(0)) {
    if (!entries) return nullptr;
    for (const auto* entry : *entries)
        if (entry->Name() && entry->Name()->string_view() == name) return entry;
    return nullptr;
}

/// The cup is lifted: the beaten side takes its flags and banners home. Until the ground is shown again.
bool& HasLoserLeft();

/// What stands behind the goal at +x gives way while a tifo is up.
bool IsUnderTifo(const rt::Object& object);
/// The same for flags or smoke.
void MakeRoomForTifo(std::span<const rt::Ref<rt::Object>> things);
/// While none is up, they are hidden within 50 m of the camera, and shown beyond and without one.
void MakeRoomFor(const rt::Camera* camera, std::span<const rt::Ref<rt::Object>> things);

}   // namespace MatchDay
