/*
 * Answers three small web questions, the time, the place and the number of a name, straight from
 * the clock and the settings, and stores nothing.
 */
#include "server/topics/Lookups.h"

namespace server {

Lookups::Lookups(World& world) {
    world.OnWeb("GET", "/time", [&world](const WebRequest&) {
        return WebAnswer{200, std::to_string(world.Now().utc)};
    });
    for (const char* path : {"/geoip", "/geoip/iso"})
        world.OnWeb("GET", path, [&world](const WebRequest&) {
            return WebAnswer{200, world.settings.place};
        });
    // An unknown name is no error: it gets status 200 with an empty body.
    world.OnWeb("GET", "/changename", [&codes = world.settings.nameCodes](const WebRequest& request) {
        const auto found = codes.find(request.Field("name"));
        return WebAnswer{200, found == codes.end() ? "" : std::to_string(found->second)};
    });
}

}   // namespace server
