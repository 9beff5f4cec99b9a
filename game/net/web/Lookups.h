#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Texture;
}

/// What is asked once a run: the time, the city, the name of the cloud account.
namespace Lookups {

/// Until the time of the network has come, the game goes by the clock of the device.
rt::Routine RequestNetworkTime(const rt::Component& asker);

/// Country, city, latitude, longitude and perhaps the country's code; empty until known.
const std::vector<std::string>& cityInfo();
/// Only at the points of the career where clubs near the player are soon offered.
void RequestCityInfo(bool isEndOfMatch);
void SaveIpClub();

struct CloudProfile {
    std::optional<std::string> FacebookName;   // none until the profile has arrived
    std::shared_ptr<rt::Texture> FacebookPic;
    bool RequestFacebookFailed = false;
};
CloudProfile& Profile();
/// Ends with a name or with `RequestFacebookFailed`.
void RequestFacebookProfile();

}   // namespace Lookups
