#include "tools/contentc/frame/Build.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/windows/Windows.h"

namespace content {

void DeclareSounds(Build&);
void DeclarePlainFiles(Build&);
void DeclareBundles(Build&);

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"sounds", DeclareSounds},
        {"pictures", DeclarePictures},
<<<<<<< HEAD
        {"plain", DeclarePlainFiles},
        {"bundles", DeclareBundles},   // last: packs what the others have built
=======
        {"windows", DeclareWindows},   // look up sprites
>>>>>>> main
    };
    return kinds;
}

}   // namespace content
