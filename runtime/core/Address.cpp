#include "runtime/core/Address.h"

#include <arpa/inet.h>

#include <string>

namespace rt {

bool IsThisMachine(std::string_view host) {
    if (host.starts_with("::ffff:")) host.remove_prefix(7);   // IPv4, seen by an IPv6 socket
    in_addr four{};
    if (inet_pton(AF_INET, std::string(host).c_str(), &four) == 1) return ntohl(four.s_addr) >> 24 == 127;
    return host == "localhost" || host == "::1";
}

}   // namespace rt
