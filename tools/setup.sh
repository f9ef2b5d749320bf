# shellcheck shell=bash
# What the scripts share. They source it and then stand in the root folder.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# Another clone of the project finds what this one has compiled.
export CCACHE_BASEDIR=${CCACHE_BASEDIR:-$PWD} CCACHE_NOHASHDIR=1

say() { printf '== %s\n' "$*" >&2; }

fail() {
    printf '%s\n' "$*" >&2
    exit 1
}

# Where the kingdom is, as players find it: "localhost" on this machine.
public_host() { sed -n 's/.*"host": "\([^"]*\)".*/\1/p' data/game.json; }

# install_packages GROUP...: installs what is missing of these groups in tools/packages.txt.
install_packages() {
    command -v apt-get >/dev/null || return 0  # elsewhere CMake tells what is missing

    local group wanted missing
    wanted=$(for group; do sed -n "s/^$group //p" tools/packages.txt; done | xargs -n 1 | sort)
    missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort |
        comm -13 - <(echo "$wanted") | xargs)
    [ -n "$missing" ] || return 0

    say "Installing $missing"
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Type this as root, then start again: apt-get install $missing"
        as_root=(sudo)
    fi
    # shellcheck disable=SC2086  # a list of words
    {
        # Whoever was stopped while packages were set up has to finish that first.
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive dpkg --configure -a >/dev/null &&
            "${as_root[@]}" apt-get update -qq &&
            "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
                apt-get install -y -q --no-install-recommends -o Dpkg::Use-Pty=0 $missing
    } 2>&1 | show_installing ||
        fail "That failed. Type this to see why, then start again: apt-get update && apt-get install $missing"
}

# Turns the many lines of apt-get into one that counts, and shows its complaints.
show_installing() {
    awk -v terminal="$([ -t 2 ] && echo 1)" '
        /newly installed/ { all = $3 }
        /^Setting up / { ++done; if (terminal) printf "\r%d of %d packages", done, all }
        /^(E|W|Err|dpkg):/ { print }
        END { if (terminal && done) print "" }' >&2
}

# build PRESET TARGET...: builds targets in build/PRESET.
build() {
    local preset=$1 log="build/$1.log"
    shift
    say "Building $* ($preset)"
    # A folder made by older presets can have another compiler, which CMake never changes.
    # One that was copied with the project still compiles the sources from which it was copied.
    local cache="build/$preset/CMakeCache.txt"
    if [ ! -f "build/$preset/build.ninja" ] || [ CMakePresets.json -nt "$cache" ] ||
        [ ! "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ]; then
        mkdir -p build
        cmake --fresh --preset "$preset" >"$log" 2>&1 || fail "$(cat "$log")"
    fi

    # A compiler can take a gigabyte.
    local gigabytes cores options=()
    gigabytes=$(awk '/^MemAvailable/ { print int($2 / 1000000) + 1 }' /proc/meminfo)
    cores=$(nproc)
    options+=(-j "${CMAKE_BUILD_PARALLEL_LEVEL:-$((gigabytes < cores ? gigabytes : cores))}")
    [ -t 1 ] || options+=(--quiet)
    ninja -C "build/$preset" "${options[@]}" "$@" >&2
}

# run_tests PRESET REGEX: runs the test programs whose names match. One that fails gets a second chance, since the
# leak checker can stumble over a thread of the graphics driver that is just ending.
run_tests() {
    ctest --test-dir "build/$1" -R "$2" -j "$(nproc)" --output-on-failure --no-tests=error --progress \
        --repeat until-pass:2
}
