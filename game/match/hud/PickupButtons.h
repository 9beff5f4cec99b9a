#pragma once

#include <string_view>

#include "game/foundation/Event.h"
#include "game/level/boosts/Boost.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace rt {
class Button;
class UiText;
}   // namespace rt
namespace PZLevel {
enum class BuffType : int8_t;
}

namespace PZ {

/// The curve and power shots that the ball has picked up on the pitch: they fly here and wait for a kick that
/// suits them.
class PickupButtons : public rt::Component {
public:
    static void Describe(rt::Fields<PickupButtons>& saved);

    /// It flies here from that pixel.
    void Collect(PZLevel::BuffType type, rt::Vec2 pixel);
    /// It lies on the pitch again.
    void TakeBack(PZLevel::BuffType type);
    /// Tells whether the coming kick has one.
    bool Offer();
    void Withdraw();
    void Clear();

    Common::Event<std::string_view> OnAdvice;   // text id; empty: the last one is over

private:
    struct Pickup {
        BallCharge charge;
        rt::Ref<rt::Button> button;
        rt::Ref<rt::Object> coin;
        rt::Ref<rt::UiText> label;   // on a tag, its parent
        int count = 0;
        static void Describe(rt::Fields<Pickup>& saved);
        void ShowCount() const;
        /// Pressed, until the kick that it is for.
        void SetArmed(bool isArmed) const;
    };

    void Created() override;
    Pickup& Of(PZLevel::BuffType type);
    void OnCurve();
    void Use(Pickup& pickup);

    Pickup curve{BallCharge::PickedCurve}, power{BallCharge::PickedPower};
    bool suitable = false;   // the way the ball came allows them
};

}   // namespace PZ
