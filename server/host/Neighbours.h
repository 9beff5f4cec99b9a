#pragma once

#include <string>

namespace server {

/// What counts as one machine, however many addresses it takes on: the network card that answers for this
/// address, as the system last heard. Beyond a router nobody knows that: there it is an IPv4 address, or the
/// 64 bits of an IPv6 one that every home has to itself.
std::string MachineAt(const std::string& address);

}   // namespace server
