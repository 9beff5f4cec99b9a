#include "tools/contentc/frame/Build.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/windows/Windows.h"

namespace content {

void DeclareSounds(Build&);

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"levels", DeclareLevels},
        {"sounds", DeclareSounds},
        {"pictures", DeclarePictures},
        {"windows", DeclareWindows},   // look up sprites
    };
    return kinds;
}

}   // namespace content
