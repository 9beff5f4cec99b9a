#include "tools/contentc/tables/rules/RewardRules.h"

#include <set>

#include "game/foundation/data/TableRow.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Format.h"

namespace content {

using Common::Util::TableFile;
using Common::Util::TableRow;

void ChestsPayLooksThatExist(Check& check) {
    rt::Folders::SetData(check.Tree());
    const std::string folder = Common::Util::GetCsvPath();
    std::set<int> looks;
    for (const std::string& path : check.List(folder + "heroAvatar", "Config.csv"))
        for (const TableRow row : TableFile(path.substr(folder.size()))) looks.insert(row.Int(0));
    for (const std::string& path : check.List(folder, ".csv")) {
        const std::string file = path.substr(folder.size());
        if (!file.starts_with("collection_avatar") || file == "collection_avatar_new_plan.csv") continue;
        for (const TableRow row : TableFile(file))
            if (!looks.contains(row.NeedInt(0)))
                check.Fail(file, row.Number(), "avatar", "no table of heroAvatar/ has this look");
    }
}

void CardsHaveNameAndPicture(Check& check) {
    rt::Folders::SetData(check.Tree());
    std::set<std::string> names;
    for (const TableRow row : TableFile("card_collection_event_1.csv")) names.insert(row.Text(0));
    const std::string file = "card_collection_binder_1.csv";
    for (const TableRow row : TableFile(file)) {
        const int binder = row.NeedInt(0), card = row.NeedInt(1);
        const std::string name = rt::Format("cardname{0}{1}", binder, card),
                          picture = rt::Format("card_{0}_{1}", binder, card);
        if (!names.contains(name)) check.Fail(file, row.Number(), "card_id", "no text " + name);
        if (!check.Exists("Assets/UI/CardCollection/SpritesEvent/Event_1/" + picture + ".png"))
            check.Fail(file, row.Number(), "card_id", "no picture " + picture + " in cards.svg");
    }
}

}   // namespace content
