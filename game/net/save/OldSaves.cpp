#include "game/net/save/OldSaves.h"

#include <algorithm>
#include <string>
#include <vector>

#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"

namespace {

/// Players keep what they have under the old text. A row stays for ever.
const std::vector<OldSaves::RenamedKey> renamedKeys = {
    // {"old_text", "new_text"},
};

/// Nothing reads them any more, and two tell half of a digest that secrets are made from.
constexpr const char* goneKeys[] = {"older_copy_expected", "older_copy_settled_with", "copy_sent_to"};

/// A value that the new key has already is the newer one.
void Rename(auto& values, const OldSaves::RenamedKey& key) {
    std::vector<std::string> found;
    for (const auto& [name, value] : values)
        if (name.starts_with(key.old) && std::all_of(name.begin() + std::ssize(key.old), name.end(),
                                                     [](char c) { return c >= '0' && c <= '9'; }))
            found.push_back(name);
    for (const std::string& name : found) {
        values.insert({std::string(key.now) + name.substr(key.old.size()), values.at(name)});
        values.erase(name);
    }
}

}   // namespace

bool OldSaves::Read(std::string_view payload, Srv::AllSettings& save) {
    if (!Record::Parse(payload, save)) return false;
    RenameKeys(save);
    return true;
}

void OldSaves::RenameKeys(Srv::AllSettings& save) {
    RenameKeys(save, renamedKeys);
    for (const char* key : goneKeys) {
        if (!save.has_localdata()) break;
        save.mutable_localdata()->mutable_easyint()->erase(key);
        save.mutable_localdata()->mutable_easystring()->erase(key);
    }
}

void OldSaves::RenameKeys(Srv::AllSettings& save, std::span<const RenamedKey> renamed) {
    if (!save.has_localdata()) return;
    Srv::LocalSave& local = *save.mutable_localdata();
    for (const RenamedKey& key : renamed) {
        Rename(*local.mutable_easyint(), key);
        Rename(*local.mutable_easystring(), key);
        Rename(*local.mutable_abtest(), key);
        Rename(*local.mutable_abtestnextstart(), key);
    }
}
