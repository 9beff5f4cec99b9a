#include "tools/contentc/frame/Build.h"

namespace content {

void DeclareSounds(Build&);

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"sounds", DeclareSounds},
    };
    return kinds;
}

}   // namespace content
