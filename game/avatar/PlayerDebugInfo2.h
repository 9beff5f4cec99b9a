#pragma once

#include "runtime/scene/Component.h"

namespace rt {
class TextMesh;
}

namespace PZ {

/// A player's average property, and for developers a label with it over his head. The match adds it to every
/// player of a level.
class PlayerDebugInfo2 : public rt::Component {
public:
    void SetProperty(float property);

    float Property = 0;

private:
    void Update() override;
    void Write();

    rt::Ref<rt::TextMesh> averageProperty;   // made when it is first wanted
};

}   // namespace PZ
