#!/bin/sh
# new_home.sh COMMAND...: runs it as a new player, in an empty home folder. Whatever it leaves there goes.
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
cd "$home" || exit
env -u XDG_DATA_HOME -u XDG_CONFIG_HOME -u XDG_STATE_HOME -u XDG_CACHE_HOME HOME="$home" XDG_RUNTIME_DIR="$home" "$@"
