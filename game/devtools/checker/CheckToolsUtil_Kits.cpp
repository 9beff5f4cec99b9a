/*
 * Checks the avatar tables: that the pictures they name exist, that faces, skins and heads belong
 * together, and that related kits differ in colour. ReadFaces has to run first, because the kit
 * and candidate checks look faces up in the maps it fills. The kits are then read one by one, and
 * each is compared with those already seen. Findings collect in one section per topic, while the
 * faces in use are only logged. Tables that break a basic rule throw and end the check without a
 * report.
 */
#include "game/devtools/checker/CheckToolsUtil.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/devtools/checker/CheckTables.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using namespace checker;

namespace {

using Names = std::map<std::string, std::string>;

/// Column 0 to column 1 of a table in which no name may stand twice.
Names UniqueNames(const std::string& table) {
    // A second row for a name throws, since a map could keep only one of the two values and later
    // lookups would depend on the order of the rows.
    Names names;
    for (const Row& row : RowsOf(table))
        if (!names.emplace(Cell(row, 0), Cell(row, 1)).second)
            throw rt::Error(row[0] + " stands twice in " + table);
    return names;
}

/// Without its folder and its ending.
std::string StemOf(const std::string& path, std::string_view folder) {
    // Cuts by length without comparing the folder: "faces/f1.png" with the folder "faces/" gives
    // "f1". The min keeps substr in range when the path is shorter than the folder, and the rest
    // is cut at the first dot.
    return rt::Split(path.substr(std::min(folder.size(), path.size())), '.')[0];
}

struct AvatarCheck {
    // ReadFaces fills both maps with the same keys, so a face found in one is also in the other.
    Names complexionOfFace, skinOfFace;
    // Colours of the kits read so far, by the number in the table's name.
    std::map<int, std::pair<std::string, std::string>> kitColours;
    std::vector<std::string> usedFaces;
    Section missing, consistency, candidates, colours, equipment;

    // Joins two tables: face.csv gives each face a complexion, and complexionConfig.csv gives that
    // complexion a skin. A face with an unknown complexion throws, so skins.at below always finds
    // its entry.
    void ReadFaces() {
        const Names skins = UniqueNames("heroAvatar/complexionConfig.csv");
        for (const Row& row : RowsOf("heroAvatar/face.csv")) {
            if (Cell(row, 1).empty()) continue;   // the row of "none"
            if (!skins.contains(Cell(row, 2)))
                throw rt::Error("the face " + row[1] + " has no known complexion");
            complexionOfFace[row[1]] = row[2];
            skinOfFace[row[1]] = skins.at(row[2]);
        }
    }

    // An empty path counts as present, because not every item has to be worn. The result lets the
    // caller go on with a file only if it was found.
    bool CheckPath(const std::string& itemPath, const std::string& configPath) {
        const bool isThere = itemPath.empty() || IsOnDisk(itemPath);
        if (!isThere) missing.Add("missing {0} in {1}\n", itemPath, configPath);
        return isThere;
    }

    /// Flags and logos are sprites: "atlas/sprite".
    void CheckSprite(const std::string& source, const std::string& configPath) {
        if (source.empty()) return;
        const Row pieces = rt::Split(source, '/');
        if (!IsSpriteOnDisk(pieces[0], Cell(pieces, 1)))
            missing.Add("missing {0} in {1}\n", source, configPath);
    }

    void NoteFace(const std::string& path) {
        // Keeps each path once, in the order of first use, which is the order in the log.
        if (Has(path, "face") && std::ranges::count(usedFaces, path) == 0) usedFaces.push_back(path);
    }

    void CheckPlayer(const Row& row, const std::string& table) {
        const int firstColumn = Has(table, "collection_player") ? 9 : Has(table, "avatar_preset") ? 2 : 1;
        const auto [kit, look] = TeamAvatarHelper::ParsePlayerInfo(row, {}, false, -1, firstColumn);
        for (const Cloth& cloth : {kit.Coat, kit.Shorts, kit.Sock}) CheckPath(cloth.ClothPath, table);
        for (const std::string& digit : kit.CoatNumberPath) CheckPath(digit, table);
        for (const std::string& path : {look.SkinPath, look.ShoePath, look.GlovePath}) CheckPath(path, table);
        // Only the part before the first '|' names the picture. Bald heads need none.
        if (const std::string hair = rt::Split(look.HairMeshName, '|')[0];
            !hair.empty() && !Has(hair, "hair_bald"))
            CheckPath(rt::Format("{0}hair/{1}.png", TeamAvatarHelper::faceFolder, hair), table);
        if (look.FaceTexturePaths.empty()) missing.Add("face is null in {0}\n", table);
        for (const std::string& face : look.FaceTexturePaths)
            if (CheckPath(face, table)) NoteFace(face);
        for (const std::string& sprite : {kit.FlagPath, kit.KitFrontBackLogoPath, kit.ShoulderLogoPath,
                                          kit.ShortsLogoPath, kit.ChestLogoPath, kit.SockLogoPath})
            CheckSprite(sprite, table);

        const std::string face = look.FaceTexturePaths.empty()
                                     ? ""
                                     : StemOf(look.FaceTexturePaths[0], TeamAvatarHelper::faceFolder);
        // Faces that face.csv does not list cannot be compared and are passed over, as are those
        // with "face" in their own name. contains comes first so that operator[] does not add an
        // empty entry.
        if (!Has(face, "face") && skinOfFace.contains(face) &&
            skinOfFace[face] != StemOf(look.SkinPath, TeamAvatarHelper::skinFolder))
            consistency.Add("face and skin don't match in {0}, {1}\n", row[0], table);
    }

    void CheckKit(const std::string& table) {
        const auto rows = RowsOf(table);
        const int id = Strict(VariantOf(table, ".csv"));
        if (rows.size() < 2) throw rt::Error(table + " has no outfield player");
        // Row 1 stands for the whole kit here; row 0 plays no part in the colours.
        kitColours[id] = {Cell(rows[1], 1), Cell(rows[1], 2)};
        // Looks in both directions because the order of the tables is open: 1005 and 11005 are
        // compared when the later of them is read, so a pair is reported once. contains keeps
        // operator[] from adding kits that were not read.
        for (const int other : {id + 10000, id + 20000, id - 10000, id - 20000})
            if (kitColours.contains(other) && kitColours[other] == kitColours[id])
                colours.Add("teamAvatar {0} {1} is same!\n", id, other);

        bool areAlike = true;
        for (size_t player = 0; player < rows.size(); ++player) {
            // Rows 2 to 10 must match row 1 in columns 1 to 3. Row 0 and rows after 10 skip this
            // loop, but their pictures are still checked.
            for (int column = 1; column <= 3 && player >= 2 && player <= 10; ++column)
                areAlike &= Cell(rows[player], column) == Cell(rows[1], column);
            CheckPlayer(rows[player], table);
        }
        if (!areAlike) consistency.Add("player 1 to 10 is not same in {0}\n", table);
    }

    void CheckCandidates() {
        const Names heads = UniqueNames("heroAvatar/headConfigs.csv");
        for (const std::string& table : ListTables("heroAvatar/", "selectRoleCandidates"))
            for (const Row& row : RowsOf(table)) {
                const std::string &face = Cell(row, 2), &head = Cell(row, 5);
                if (!skinOfFace.contains(face)) {
                    candidates.Add("can't find skin type of {0}\n", face);
                    // The complexion test below needs a known face; without this step operator[]
                    // would add an empty one and report the face a second time.
                    continue;
                }
                NoteFace(TeamAvatarHelper::GetFacePathByName(face));
                if (!heads.contains(head))
                    candidates.Add("wrong headMeshName in selectrole {0}\n", head);
                else if (complexionOfFace[face] != heads.at(head))
                    candidates.Add("wrong skin id in selectrole {0}\n", face);
            }
    }

    void CheckEquipment() {
        std::set<int> ids;
        // These ids are only the starting stock and are not reported among themselves. The two
        // tables below are checked against them, against each other and for repeats of their own.
        for (const Row& row : RowsOf("collection_avatar_jigsaw_trail_2.csv"))
            ids.insert(Strict(Cell(row, 0)));
        for (const char* table :
             {"collection_avatar_jigsaw_challenge.csv", "collection_avatar_jigsaw_challenge_basic.csv"})
            for (const Row& row : RowsOf(table))
                if (!ids.insert(Strict(Cell(row, 0))).second)
                    equipment.Add("repeated equipment id{0}\n", row[0]);
    }
};

}   // namespace

CheckToolsUtil::Report CheckToolsUtil::CheckAvatars() {
    const auto kits = ListTables("teamAvatar/");
    TeamAvatarHelper::InitHairColor(RowsOf("heroAvatar/hairColorConfig.csv"));
    TeamAvatarHelper::InitHairSpecColor(RowsOf("heroAvatar/hairSpecColorConfig.csv"));
    AvatarCheck check;
    check.ReadFaces();
    rt::Log::Info("start checking Avatars...");
    for (const std::string& table : kits) check.CheckKit(table);
    check.CheckCandidates();
    // These four sections are finished only now, after the kits and candidates have added to them.
    // Equipment follows as the fifth.
    Report sections{check.missing.Finish(), check.consistency.Finish(), check.candidates.Finish(),
                    check.colours.Finish()};

    std::string faces = "used faces: \n";
    for (const std::string& face : check.usedFaces) faces += face + ",avatar\n";
    rt::Log::Warning("{0}", faces);

    check.CheckEquipment();
    sections.push_back(check.equipment.Finish());
    rt::Log::Info("finish checking!");
    return sections;
}
