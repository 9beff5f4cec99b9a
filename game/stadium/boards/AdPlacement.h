#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Texture;
}

/// A board that an advertiser may fill. Until then it shows the picture that the scene gave it.
class AdPlacement : public rt::Component {
public:
    /// None takes the advertisement down again.
    void Show(std::shared_ptr<const rt::Texture> advertisement);
    bool ShowsAdvertisement() const { return hasAdvertisement; }
    /// Shown in place of the scene's picture while there is no advertisement.
    void SetFallback(std::shared_ptr<const rt::Texture> picture);

private:
    std::shared_ptr<const rt::Texture> fallback;
    bool hasAdvertisement = false;
};
