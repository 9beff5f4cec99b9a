#include "tools/contentc/frame/Build.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/pictures/Pictures.h"

namespace content {

// Each kind has a folder here with the function that declares its steps:
//
//     void DeclareTables(Build&);
//     ... {"tables", DeclareTables},

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"levels", DeclareLevels},
        {"pictures", DeclarePictures},
    };
    return kinds;
}

}   // namespace content
