#!/bin/bash
# Two friends on two hosts meet as the README says, and duel each other to the end: about three minutes.
#
#     tools/stress/two_hosts.sh [FOLDER FOR PICTURES]
#
# Each host is a network of its own, joined to the other by one cable that leads nowhere else. Robots play.
# GOALRUSH_BUILD=build/dev takes another build than ./play does.
set -euo pipefail
cd "$(dirname "$0")/../.."
export GOALRUSH_BUILD=${GOALRUSH_BUILD:-build/release}

if [[ ${IN_OWN_NETWORK:-} != yes ]]; then   # all that is started there ends with it
    user=()
    ((EUID == 0)) || user=(--map-root-user)
    IN_OWN_NETWORK=yes exec timeout 900 unshare "${user[@]}" --net --pid --fork --kill-child --mount-proc "$0" "$@"
fi

pictures=${1:-}
homes=$(mktemp -d)
trap 'rm -rf "$homes"' EXIT
unset XDG_DATA_HOME XDG_CONFIG_HOME XDG_STATE_HOME XDG_CACHE_HOME

unshare --net sleep infinity &
bos_host=$!
until [[ $(readlink /proc/$bos_host/ns/net) != "$(readlink /proc/self/ns/net)" ]]; do sleep 0.1; done
ip link add cable type veth peer name cable netns $bos_host
ip address add 10.77.0.1/24 dev cable
ip link set cable up
ip link set lo up
on_bos() { nsenter --target $bos_host --net "$@"; }
on_bos ip address add 10.77.0.2/24 dev cable
on_bos ip link set cable up
on_bos ip link set lo up

career() { echo "$homes/$1/robot"; }
begin_career() {   # he has won match 17, and his next start leads straight to the map: the two must search together
    "$GOALRUSH_BUILD/robot" computer 0 --scene 17 --save "$(career "$1")"
    "$GOALRUSH_BUILD/robot" computer 0 --save "$(career "$1")"
}
for friend in ada bo; do
    begin_career $friend >"$homes/$friend.career" &
    careers+=($!)
done
for each in "${careers[@]}"; do wait "$each" || { cat "$homes"/*.career; exit 1; }; done

# On one of them run `./play --serve`. It prints a line that begins with {"host".
HOME=$homes/ada ./play --serve >"$homes/printed" 2>"$homes/server.log" &
until grep -q '^{"host"' "$homes/printed"; do
    kill -0 $! || { cat "$homes/server.log"; exit 1; }
    sleep 0.2
done
# On every machine that plays, that one too, save the line as `~/.config/goalrush/server.json`.
for friend in ada bo; do
    mkdir -p "$homes/$friend/.config/goalrush"
    grep -m 1 '^{"host"' "$homes/printed" >"$homes/$friend/.config/goalrush/server.json"
done

duel() {   # FRIEND BOT
    local seen=()
    [[ -z $pictures ]] || seen=(--pictures "$pictures/$1")
    "$GOALRUSH_BUILD/robot" computer 1 --bot "$2" --save "$(career "$1")" "${seen[@]}" \
        --server "$homes/$1/.config/goalrush/server.json" >"$homes/$1.log" 2>&1
}
export -f duel career
export homes pictures
duel ada plain &
ada=$!
on_bos bash -c 'duel bo sloppy' &
bo=$!
failed=0
for friend in $ada $bo; do wait $friend || failed=1; done

cat "$homes/server.log"
score_of() { sed -n 's/^robot: scores //p' "$homes/$1.log"; }
told=$(sed -nE 's/.* duel: .* ([0-9]+) : ([0-9]+) .* \(player [0-9]+\)$/\1 \2/p' "$homes/server.log")
if ((failed)) || [[ $told != "$(score_of ada) $(score_of bo)" && $told != "$(score_of bo) $(score_of ada)" ]]; then
    cat "$homes"/{ada,bo}.log
    echo "two_hosts: FAILED"
    exit 1
fi
echo "two_hosts: two friends have met, ${told/ / : }"
