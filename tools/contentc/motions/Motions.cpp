#include "football/bodies/Motions.h"

#include "tools/contentc/frame/Build.h"

// The players' motions: "res.dat" for the match engine, and their names for the levels, which know them by
// line.

namespace content {

void DeclareMotions(Build& build) {
    build.Add("players", "", [](Job& job) {
        const char* source = "assets/motions/players.txt";
        const football::Motions motions = football::CompileMotions(job.Read(source));
        job.Write("data/res.dat", football::PackMotions(motions));
        job.Write("Assets/GameData/LevelsFlatbuffer/anims.txt", motions.Names());
    });
}

}   // namespace content
