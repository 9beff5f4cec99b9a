// The shooting practice: its table, and the two forms, in five inks, that its levels are built of.
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/frame/Job.h"
#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/models/Models.h"

namespace content {

// Writes ten meshes, a box and a ball for each ink, with the ink in the file name, as in
// `boxStone.mesh`.
void DeclarePractice(Build& build) {
    build.Add("practice", "", [](Job& job) {
        const std::string folder = "Assets/GameData/TrainMode/";
        job.Write(folder + "LevelConfigs/Levels.csv", job.Read("assets/practice/Levels.csv"));
        const Node inks = Node::parse(job.Read("assets/ui/inks.json"));
        for (const std::string ink : {"Stone", "Orange", "Sun", "Chalk", "Plum"}) {
            MeshBuilder box, ball;
            // The ink is read as hexadecimal text; anything `stoul` can't read throws and ends the
            // job.
            box.color = ball.color =
                rt::Color::Hex(static_cast<uint32_t>(std::stoul(inks[ink].get<std::string>(), nullptr, 16)));
            // The box has edges of 1 and the ball radii of 0.5, so both fill the same unit cube
            // and one scale suits either.
            box.Box({}, {1, 1, 1});
            ball.Ball({}, {0.5f, 0.5f, 0.5f}, 16);
            WriteMesh(job, folder + "Forms/box" + ink + ".mesh", box.Finish());
            WriteMesh(job, folder + "Forms/ball" + ink + ".mesh", ball.Finish());
        }
    });
}

}   // namespace content
