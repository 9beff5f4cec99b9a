#include "tools/contentc/frame/Build.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/pictures/Pictures.h"

namespace content {

void DeclareSounds(Build&);

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"levels", DeclareLevels},
        {"sounds", DeclareSounds},
        {"pictures", DeclarePictures},
    };
    return kinds;
}

}   // namespace content
