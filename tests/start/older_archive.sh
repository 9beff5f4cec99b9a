#!/bin/bash
# older_archive.sh: what an older archive has left goes aside, and nothing else; whatever has come is built.
set -eu
source tools/build/setup.sh
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
failed=0 count=0

# By their dates: the archive that was built last, the new one's own file, others that stay, and those that go.
while IFS='|' read -r what built archive stay go; do
    rm -rf ./*
    mkdir -p {assets,football,game,runtime,server,tests,tools}/build build
    echo "900000 is its date" >tools/build/archive.txt
    touch -d "@$archive" tools/build/archive.txt
    [[ $built == *-* ]] || touch -d "@${built// /}" build/archive.txt
    for date in $stay; do touch -d "@$date" "game/build/stays$((++count))"; done
    for date in $go; do touch -d "@$date" "game/build/goes$((++count))"; done
    settle_archive
    [[ -z $(find game -name 'goes*'; find build -name 'stays*') ]] ||
        { echo "$what:"; find game build -type f; failed=1; }
done <<'END'
a newer one over an older one       | -      | 900000   | 900000 900000 900000             | 500000
over one that was built             | 500000 | 900000   | 900000 900000 900000             | 500000
back to the older one               | 990000 | 900000   | 900000 900000 900000             | 990000
a zip that was read in another zone | -      | 917999   | 917999 917999 917999             | 500000
beside what he wrote himself        | -      | 900000   | 900000 900000 500000.5 950000    |
copied without dates over it        | -      | 990002.5 | 990001.5 990003.5 990003.5       | 500000
the same where seconds are full     | -      | 990002   | 990001 990002 990002 990002      |
a few files over the one that stays | 500000 | 900000   | 900000 500000 500000 500000      |
END

# The last build's log goes when something has come that is older.
builds_all() { touch build/dev/.ninja_log && settle_archive && [[ ! -e build/dev/.ninja_log ]]; }
mkdir build/dev
touch game/own
! builds_all || { echo "all is built again for his own work"; failed=1; }
touch -d @950000 game/fix
builds_all || { echo "a fix of an older date is not built"; failed=1; }
exit $failed
