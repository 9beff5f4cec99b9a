# Sourced by ./play and ./check: installs what is missing.

# CMake, ninja and protoc read these signs in a path as something else.
if [[ $PWD =~ [][\"#\$*:\;\<\>?\\|] ]]; then
    echo "Nothing can be built in a folder whose path has the sign ${BASH_REMATCH[0]} in it. Move $PWD elsewhere."
    exit 1
fi

# The packages fit the system's own tools. conda, Homebrew and others put theirs before them.
if type -P apt-get dpkg-query >/dev/null; then
    export PATH=/usr/bin:/bin:$PATH
    unset CC CXX CFLAGS CXXFLAGS CPPFLAGS LDFLAGS CMAKE_PREFIX_PATH PKG_CONFIG_PATH PKG_CONFIG_LIBDIR
fi

# install_missing KIND...
install_missing() {
    local missing=() helpers=() kind package present
    type -P apt-get dpkg-query >/dev/null || { name_missing "$@"; return; }
    # Steam brings some for a second architecture, too; and one package can stand in for another.
    present=$(dpkg-query -W -f='${db:Status-Status} ${Architecture} ${Package}, ${Provides}, \n' |
        sed -nE "s/^installed ($(dpkg --print-architecture)|all)//p")
    while read -r kind package; do
        [[ " $* help " == *" $kind "* ]] || continue
        [[ $present == *" $package"[,\ ]* ]] && continue
        if [[ $kind == help ]]; then helpers+=("$package"); else missing+=("$package"); fi
    done < <(grep -E '^(build|test|help) ' tools/packages.txt)
    ((${#missing[@]})) || return 0

    missing+=("${helpers[@]}")
    echo "Missing packages: ${missing[*]}"
    local admin=()
    if ((EUID != 0)); then
        # Debian brings sudo, but where root has a password it lets nobody use it.
        { type -P sudo >/dev/null && sudo true; } ||
            { echo "Install them as root, then start this again as yourself: apt-get install ${missing[*]}"; exit 1; }
        admin=(sudo)
    fi
    read_lists "${admin[@]}"
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -o DPkg::Lock::Timeout=600 -q -y --no-install-recommends "${missing[@]}"
}

# read_lists [sudo]: the system may be reading them itself. A source that is gone counts only if nothing else has what
# is missing, and then the installation says so.
read_lists() {
    local said
    until said=$("$@" env LC_ALL=C apt-get update -qq 2>&1); do
        [[ $said == *"Could not get lock"* ]] || break
        echo "The system looks for updates; waiting until it has done."
        sleep 5
    done
    [[ -z $said ]] || echo "$said"
}

# Other systems call their packages otherwise. CMake looks for the libraries itself.
name_missing() {
    local missing=() program programs=(cmake ninja c++ pkg-config)
    [[ " $* " == *" test "* ]] && programs+=(xvfb-run xauth python3)
    for program in "${programs[@]}"; do type -P "$program" >/dev/null || missing+=("$program"); done
    ((${#missing[@]} == 0)) || { echo "These programs are missing: ${missing[*]}. Install them, then start again."; exit 1; }
}

# One compiler for each processor, but each takes up to a gigabyte, and all else some of the last one.
count_jobs() {
    local processors memory
    processors=$(nproc)
    memory=$(awk '/^MemAvailable/ {print int($2 / 2^20 - 0.5)}' /proc/meminfo)
    echo $((memory < 1 ? 1 : memory < processors ? memory : processors))
}

# is_configured FOLDER: CMake remembers where its folder was, and builds nothing once that has been moved or renamed.
is_configured() {
    [[ -f $1/build.ninja ]] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt"
}

# What comes as an archive, or as some files of one, bears the date of its commit. In a checkout that is never so.
settle_archive() {
    local archive=tools/build/archive.txt sources=(assets football game runtime server tests tools)
    [[ ! -e .git ]] && grep -q '^[0-9]' $archive || return 0
    mkdir -p build
    cmp -s $archive build/archive.txt || put_older_aside
    # Ninja takes for known what is older than the last build, also if it has only come since.
    : >>build/sources.txt
    [[ -z $(find "${sources[@]}" -type f ! -newer build/sources.txt -printf '%T@ %p\n' | grep -vxFf build/sources.txt) ]] ||
        rm -f build/*/{.ninja_log,content.done}
    find "${sources[@]}" -type f -printf '%T@ %p\n' >build/sources.txt
}

# An archive unpacked over another one leaves behind what has moved since. All its files share one date, to the full
# second; what somebody has written himself hardly ever has such a one, and nothing is deleted. Some tools misread the
# zone of a zip's times, but of all alike: so files are only compared with each other.
put_older_aside() {
    local aside=build/of-older-archive made date last seconds part file count=0 older=()
    read -r made _ <$archive
    IFS=. read -r date part < <(find $archive -printf '%T@\n')
    # A disk may keep full seconds only. Where the dates were lost on the way to it, the new files differ among themselves.
    # Zones do by quarters of an hour, and a zip rounds to a second.
    ((10#$part != 0 || (date % 900 - made % 900 + 901) % 900 <= 2)) || return 0
    last=$(stat -c %Y build/archive.txt 2>/dev/null) || last=$date   # a later one, if an older one is tried again
    while IFS=./ read -rd '' seconds part file; do
        ((++count))
        ((10#$part == 0 && seconds != date && (seconds < date || seconds == last))) && older+=("$file")
    done < <(find "${sources[@]}" -type f -printf '%T@/%p\0')
    ((2 * ${#older[@]} < count)) || return 0   # only a few files have come, and need the others
    for file in "${older[@]}"; do
        mkdir -p "$aside/${file%/*}"
        mv "$file" "$aside/$file"
    done
    cp -p $archive build/
}
