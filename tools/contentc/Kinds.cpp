/*
 * Lists the kinds of content by name, each with the function that declares its build jobs. The
 * order of the list carries meaning: an entry that names another kind in its third field stands
 * after that kind, and the bundles come at the end because their function asks for the list of
 * built files as soon as it is called.
 */
#include "tools/contentc/cutscenes/Cutscenes.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/grounds/Grounds.h"
#include "tools/contentc/levels/Levels.h"
#include "tools/contentc/models/Models.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/players/Players.h"
#include "tools/contentc/tables/Tables.h"
#include "tools/contentc/texts/Texts.h"
#include "tools/contentc/windows/Windows.h"

namespace content {

void DeclareSounds(Build&);
void DeclarePlainFiles(Build&);
void DeclareMotions(Build&);
void DeclareProps(Build&);
void DeclareMatchMarks(Build&);
void DeclarePractice(Build&);
void DeclarePrizes(Build&);
void DeclareBundles(Build&);

// Built at the first call and kept until the program ends, so references to entries stay valid. An
// entry holds one function; where two belong to one name, a lambda calls them from left to right.
const std::vector<Kind>& Kinds() {
    // clang-format off
    static const std::vector<Kind> kinds = {
        {"levels", DeclareLevels},
        {"sounds", DeclareSounds},
        {"texts", DeclareTexts},
        {"pictures", DeclarePictures},
        {"tables", [](Build& build) { DeclareTables(build), DeclareTimelinePaths(build); }},
        {"windows", DeclareWindows},   // looks up sprites
        {"plain", DeclarePlainFiles},
        {"motions", DeclareMotions},
        {"effects", DeclareEffects},
        {"cutscenes", DeclareCutscenes},
        {"models", DeclareModels},
        {"grounds", DeclareGrounds},
        {"marks", [](Build& build) { DeclareMatchMarks(build), DeclarePrizes(build); }},
        {"props", DeclareProps},
        {"practice", DeclarePractice, "props"},
        {"players", DeclarePlayers},
        {"icons", DeclareCatalogueIcons, "players"},
        {"bundles", DeclareBundles},   // stays last: packs what the others have built
    };
    // clang-format on
    return kinds;
}

}   // namespace content
