#pragma once

#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

namespace rt {
class UiImage;
}

namespace PZ {

/// The "+1" below the score when a goal earns a coin of the jigsaw or a point of the building.
class EventCoin : public rt::Component {
public:
    static void Describe(rt::Fields<EventCoin>& saved);

    enum class Of { Jigsaw, Building };
    void Show(Of event);

private:
    rt::Ref<rt::UiImage> icon;
    rt::Tween motion;
};

}   // namespace PZ
