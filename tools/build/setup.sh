# Sourced by ./play and ./check: installs what is missing.

# CMake, ninja and protoc read these signs in a path as something else.
if [[ $PWD =~ [][\"#\$*:\;\<\>?\\|] ]]; then
    echo "Nothing can be built in a folder whose path has the sign ${BASH_REMATCH[0]} in it. Move $PWD elsewhere."
    exit 1
fi

# install_missing KIND...
install_missing() {
    local missing=() kind package
    type -P apt-get dpkg-query >/dev/null || { name_missing "$@"; return; }
    while read -r kind package; do
        [[ " $* " == *" $kind "* ]] || continue
        dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
    done < <(grep -E '^(build|test) ' tools/packages.txt)
    ((${#missing[@]})) || return 0

    echo "Missing packages: ${missing[*]}"
    local admin=()
    if ((EUID != 0)); then
        command -v sudo >/dev/null || { echo "Install them as root, then start again."; exit 1; }
        admin=(sudo)
    fi
    "${admin[@]}" apt-get update -q
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends "${missing[@]}"
}

# Other systems call their packages otherwise. CMake looks for the libraries itself.
name_missing() {
    local missing=() program programs=(cmake ninja c++ pkg-config)
    [[ " $* " == *" test "* ]] && programs+=(xvfb-run xauth python3)
    for program in "${programs[@]}"; do type -P "$program" >/dev/null || missing+=("$program"); done
    ((${#missing[@]} == 0)) || { echo "These programs are missing: ${missing[*]}. Install them, then start again."; exit 1; }
}

# is_configured FOLDER: CMake remembers where its folder was, and builds nothing once that has been moved or renamed.
is_configured() {
    [[ -f $1/build.ninja ]] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt"
}
