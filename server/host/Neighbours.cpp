#include "server/host/Neighbours.h"

#include <fstream>
#include <limits>

#include "runtime/core/Address.h"

namespace server {

std::string CardAt(const std::string& address) {
    if (rt::IsThisMachine(address)) return "";
    std::ifstream neighbours("/proc/net/arp");
    constexpr auto restOfLine = std::numeric_limits<std::streamsize>::max();
    neighbours.ignore(restOfLine, '\n');   // the titles
    const std::string four = address.starts_with("::ffff:") ? address.substr(7) : address;
    for (std::string known, type, flags, card; neighbours >> known >> type >> flags >> card;
         neighbours.ignore(restOfLine, '\n'))
        if (known == four) return flags == "0x0" ? "" : card;
    return "";
}

}   // namespace server
