#!/bin/bash
# A stranger on a third host, who takes on every free address of the network, against the server of two friends: about
# a minute and a half. Without the server's word he gets nothing but a refusal. With it he must keep out no new friend.
#
#     tools/stress/three_hosts.sh [ATTACK ...]
#
# Each host is a network of its own, joined to the others by a switch that leads nowhere else.
# GOALRUSH_BUILD=build/dev takes another build than ./play does.
set -euo pipefail
cd "$(dirname "$0")/../.."
build=${GOALRUSH_BUILD:-build/release}

if [[ ${IN_OWN_NETWORK:-} != yes ]]; then   # all that is started there ends with it
    user=()
    ((EUID == 0)) || user=(--map-root-user)
    IN_OWN_NETWORK=yes exec timeout 900 unshare "${user[@]}" --net --pid --fork --kill-child --mount-proc "$0" "$@"
fi

folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
ip link add switch type bridge
ip address add 10.77.0.1/24 dev switch
ip address add fd77::1/64 dev switch nodad
ip link set switch up
ip link set lo up

join() {   # NAME FIRST LAST: the host's addresses
    unshare --net sleep infinity &
    local host=$!
    until [[ $(readlink /proc/$host/ns/net) != "$(readlink /proc/self/ns/net)" ]]; do sleep 0.1; done
    ip link add "$1" type veth peer name cable netns $host
    ip link set "$1" master switch up
    {
        for ((last = $2; last <= $3; ++last)); do echo "address add 10.77.0.$last/24 dev cable"; done
        echo "address add fd77::$2/64 dev cable nodad"
        for ((last = 1; last <= ${4:-0}; ++last)); do echo "address add fd77::$2:$last/64 dev cable nodad"; done
    } | nsenter --target $host --net ip -batch -
    nsenter --target $host --net ip link set cable up
    printf -v "$1" /proc/$host/ns/net
}
join friend 2 2
join stranger 3 252 512

failed=0
for attack in ${*:-outside store places}; do   # each on a server of its own
    echo "--- $attack"
    : >"$folder/printed"
    listen=0.0.0.0
    [[ $attack != places ]] || listen=::
    "$build/server" --folder "$folder/$attack" --listen $listen >"$folder/printed" 2>"$folder/log" &
    server=$!
    until grep -q '^{"host"' "$folder/printed"; do
        kill -0 $server || { cat "$folder/log"; exit 1; }
        sleep 0.2
    done
    grep -m 1 10.77.0.1 "$folder/printed" >"$folder/server.json"
    [[ $attack != places ]] || sed -i s/10.77.0.1/fd77::1/ "$folder/server.json"
    "$build/strangers" "$folder/server.json" "$friend" "$stranger" $attack || failed=1
    kill $server
    wait $server || true
    lines=$(wc -l <"$folder/log")
    echo "its owner has read $lines lines"
    ((lines < 200)) || failed=1
done
exit $failed
