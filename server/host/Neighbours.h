#pragma once

#include <string>

namespace server {

/// The network card that answers for this IPv4 address, as the system last heard. Empty for our own
/// addresses, and for what lies behind a router only the router's.
std::string CardAt(const std::string& address);

}   // namespace server
