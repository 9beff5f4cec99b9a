/*
 * Compares the windows that the sources declare with those that runs of the robot have seen.
 * KnownWindows finds names and ids in the headers by a regular expression and joins them to the
 * reasons from no_way_in.txt; ListUnseenWindows groups them by what is to be said and prints them.
 * Both read below SOURCE_DIR, so the source tree must be there when this runs.
 */
#include "tools/robot/Unseen.h"

#include <cstdio>
#include <filesystem>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"

namespace robot {

namespace {

std::string TextOf(const std::string& path) {
    const auto text = rt::Files::Read(path);
    if (!text) throw rt::Error("cannot read " + path);
    return *text;
}

/// By the name of the id.
std::map<std::string, std::string> ReadReasons() {
    std::map<std::string, std::string> reasons;
    std::istringstream lines(TextOf(SOURCE_DIR "/tools/robot/no_way_in.txt"));
    std::string reason;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("# ")) {
            // The reason holds for the names on all lines below, up to the next such heading; a
            // name listed twice keeps the later one.
            reason = line.substr(2);
            continue;
        }
        std::istringstream names(line);
        for (std::string name; names >> name;) reasons[name] = reason;
    }
    return reasons;
}

/// What declares the ids: the WindowID.h of each folder.
std::string Declarations() {
    std::string all;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/game"))
        if (entry.path().filename() == "WindowID.h") all += TextOf(entry.path());
    return all;
}

}   // namespace

std::vector<KnownWindow> KnownWindows() {
    const std::map<std::string, std::string> reasons = ReadReasons();
    const std::string header = Declarations();
    // The first group is the name without Win_, by which the reasons are keyed, and the second is
    // the id, which the seen file holds.
    const std::regex declaration(R"id(Win_(\w+) =\s*"([^"]+)")id");
    std::vector<KnownWindow> windows;
    for (std::sregex_iterator id(header.begin(), header.end(), declaration), end; id != end; ++id) {
        const auto reason = reasons.find((*id)[1]);
        windows.push_back({(*id)[1], (*id)[2], reason == reasons.end() ? "" : reason->second});
    }
    return windows;
}

bool ListUnseenWindows(const std::string& seenFile) {
    std::istringstream words(TextOf(seenFile));
    const std::set<std::string> seen(std::istream_iterator<std::string>(words), {});

    const std::string unexplained = "FAILED: never seen", refuted = "FAILED: seen, though no way leads there";
    std::map<std::string, std::string> namesByReason;
    const std::vector<KnownWindow> windows = KnownWindows();
    int met = 0;
    for (const KnownWindow& window : windows) {
        const bool isSeen = seen.contains(window.id), hasReason = !window.noWayIn.empty();
        met += isSeen;
        // Such a window may be seen or not: seen, it counts as met, and unseen, it is listed under
        // its reason. Neither fails the run.
        if (isSeen && window.noWayIn.starts_with("Seldom")) continue;
        // Seen without a reason is the usual case and is not listed. Unseen with a reason goes
        // under that reason, and the two other cases go under a FAILED heading, which makes the
        // result false.
        if (!isSeen || hasReason)
            namesByReason[isSeen ? refuted : hasReason ? window.noWayIn : unexplained] += " " + window.name;
    }
    for (const auto& [reason, names] : namesByReason) std::printf("%s:%s\n", reason.c_str(), names.c_str());
    std::printf("robot: %d of %zu window ids seen\n", met, windows.size());
    return !namesByReason.contains(unexplained) && !namesByReason.contains(refuted);
}

}   // namespace robot
