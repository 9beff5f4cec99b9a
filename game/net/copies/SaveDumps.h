#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/core/Delegate.h"

/// The save as JSON, and back. For developers.
namespace SaveDumps {

enum class DumpType { DumpAll, DumpABtest, DumpSyncData };   // sic
constexpr const char* Dumppath = "./save.json";

std::string DumpToString(DumpType type);
bool DumpToFile();
/// False only for `DumpABtest`. A dump that cannot be read is logged and changes nothing.
bool LoadDump(const std::string& text, DumpType type);
bool LoadDumpFile();   // throws when there is none

std::vector<std::pair<std::string, std::string>> DumpABTest();
bool LoadDumpABTest(const std::vector<std::pair<std::string, std::string>>& flags);

/// Lets `action` change the record, builds anew what stood on the old one, and saves.
bool LoadDumpImplement(const std::function<void()>& action);
/// A dump has changed a flag from which the chests' tables are built.
rt::Callbacks<>& OnChestPlanChanged();

}   // namespace SaveDumps
