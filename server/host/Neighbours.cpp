/*
 * Turns a peer's address into a name for its machine, if possible its hardware address, which
 * stays the same whether the peer comes by IPv4 or IPv6. `MachineAt` brings the text into binary
 * form and has `CardOf` search the kernel's neighbour table over netlink. When that finds nothing,
 * the address itself or its IPv6 network has to do.
 */
#include "server/host/Neighbours.h"

#include <arpa/inet.h>
#include <linux/rtnetlink.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>

#include "runtime/core/Address.h"
#include "runtime/core/Digest.h"

namespace server {

namespace {

// `RTA_NEXT` lowers `bytes` as it goes, and `RTA_OK` ends the walk when no whole attribute is
// left. The view points into the caller's buffer, which the next `recv` overwrites.
std::string_view ValueOf(const ndmsg& neighbour, unsigned bytes, int kind) {
    const auto* value = reinterpret_cast<const rtattr*>(&neighbour + 1);
    for (; RTA_OK(value, bytes); value = RTA_NEXT(value, bytes))
        if (value->rta_type == kind) return {static_cast<const char*>(RTA_DATA(value)), RTA_PAYLOAD(value)};
    return {};
}

/// `address` as the network sends it. Empty when no neighbour has it.
std::string CardOf(std::string_view address) {
    const int kernel = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_ROUTE);
    if (kernel < 0) return "";
    struct {
        nlmsghdr head{sizeof(nlmsghdr) + sizeof(ndmsg), RTM_GETNEIGH, NLM_F_REQUEST | NLM_F_DUMP, 1, 0};
        ndmsg about{};
    } question;
    question.about.ndm_family = address.size() == sizeof(in_addr) ? AF_INET : AF_INET6;
    std::string card;
    bool isOver = send(kernel, &question, sizeof question, 0) != sizeof question;
    // The kernel answers in several messages of many rows each, the last marked as done. After an
    // error `bytes` is not positive, and the inner loop does not start.
    while (!isOver) {
        alignas(nlmsghdr) std::array<char, 32768> answer;
        ssize_t bytes = recv(kernel, answer.data(), answer.size(), 0);
        isOver = bytes <= 0;
        for (auto* row = reinterpret_cast<nlmsghdr*>(answer.data()); NLMSG_OK(row, bytes);
             row = NLMSG_NEXT(row, bytes)) {
            isOver |= row->nlmsg_type == NLMSG_DONE || row->nlmsg_type == NLMSG_ERROR;
            if (row->nlmsg_type != RTM_NEWNEIGH) continue;
            const auto& neighbour = *static_cast<const ndmsg*>(NLMSG_DATA(row));
            const auto length = static_cast<unsigned>(NLMSG_PAYLOAD(row, sizeof neighbour));
            // A neighbour not yet resolved has no hardware address, which leaves `card` empty.
            if (ValueOf(neighbour, length, NDA_DST) == address)
                card = rt::ToHex(ValueOf(neighbour, length, NDA_LLADDR));
        }
    }
    close(kernel);
    return card;
}

}   // namespace

std::string MachineAt(const std::string& address) {
    if (rt::IsThisMachine(address)) return address;
    std::string plain = address.substr(0, address.find('%'));    // without the card of ours that heard it
    if (plain.starts_with("::ffff:")) plain = plain.substr(7);   // IPv4, seen by an IPv6 socket
    std::array<char, sizeof(in6_addr)> bytes{};
    const bool isOld = inet_pton(AF_INET, plain.c_str(), bytes.data()) == 1;
    if (!isOld && inet_pton(AF_INET6, plain.c_str(), bytes.data()) != 1) return address;
    const std::string card = CardOf({bytes.data(), isOld ? sizeof(in_addr) : sizeof(in6_addr)});
    if (!card.empty()) return card;
    // The first 8 bytes are the network; the rest may change on the same machine. Both 2001:db8::1
    // and 2001:db8::2 give "20010db800000000/64".
    return isOld ? plain : rt::ToHex({bytes.data(), 8}) + "/64";
}

}   // namespace server
