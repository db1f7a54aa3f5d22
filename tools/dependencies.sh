#!/usr/bin/env bash
# Makes sure that everything the build, the program and the tests need is on this machine.
# Sourced by ./run and ./test; quick when nothing is missing. Sets LUMENO_DEPENDENCIES, the folder
# with the Windows builds of OpenEXR, Imath and GoogleTest, which all checkouts of a user share.

packages=(
    g++-mingw-w64-x86-64-posix libz-mingw-w64-dev cmake ninja-build ccache googletest python3 dpkg-dev
    wine wine64 xvfb fonts-wine
)

as_root() {
    if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}

install_packages() {
    local missing=()
    for package in "${packages[@]}"; do
        [ -e "/var/lib/dpkg/info/$package.list" ] || [ -e "/var/lib/dpkg/info/$package:amd64.list" ] ||
            missing+=("$package")
    done
    [ ${#missing[@]} = 0 ] && return
    echo "Installing ${missing[*]} ..." >&2
    as_root apt-get update -qq >&2
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}" >&2
}

# Debian has OpenEXR and Imath as sources only for this target. A temporary package list, derived from
# the machine's own, lets apt fetch them without changing the machine's settings.
fetch_sources() {
    local apt="$1/apt"
    mkdir -p "$apt/sources.list.d" "$apt/lists/partial" "$apt/archives/partial"
    for list in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
        case "$list" in
        *.sources) grep -q '/debian' "$list" && sed 's/^Types:.*/Types: deb-src/' "$list" >"$apt/sources.list.d/${list##*/}" ;;
        *) [ -f "$list" ] && sed -n 's/^deb \(.*\/debian.*\)/deb-src \1/p' "$list" >"$apt/sources.list.d/${list##*/}" ;;
        esac
    done
    local options=(
        -o "Dir::Etc::sourcelist=/dev/null" -o "Dir::Etc::sourceparts=$apt/sources.list.d"
        -o "Dir::State::lists=$apt/lists" -o "Dir::Cache::archives=$apt/archives" -o "APT::Sandbox::User=root"
        -o "Dir::Cache::pkgcache=" -o "Dir::Cache::srcpkgcache="
    )
    apt-get "${options[@]}" -qq update
    (cd "$1" && apt-get "${options[@]}" -qq source imath openexr)
}

build_library() {
    local source="$1" prefix="$2"
    shift 2
    LUMENO_DEPENDENCIES="$prefix" cmake -S "$source" -B "$source/build" -G Ninja -Wno-dev \
        -DCMAKE_TOOLCHAIN_FILE="$tools/../cmake/windows.cmake" -DCMAKE_BUILD_TYPE=Release \
        -DCMAKE_INSTALL_PREFIX="$prefix" -DBUILD_SHARED_LIBS=OFF -DBUILD_TESTING=OFF "$@"
    cmake --build "$source/build"
    cmake --install "$source/build"
}

build_dependencies() (
    set -e
    work="$(mktemp -d)"
    trap 'rm -rf "$work"' EXIT
    echo "Building OpenEXR, Imath and GoogleTest for Windows (half a minute, only once) ..." >&2
    {
        fetch_sources "$work"
        prefix="$work/installed"
        build_library "$work"/imath-* "$prefix"
        build_library "$work"/openexr-* "$prefix" -DOPENEXR_BUILD_TOOLS=OFF -DOPENEXR_INSTALL_EXAMPLES=OFF
        cp -r /usr/src/googletest "$work/googletest"
        build_library "$work/googletest" "$prefix" -DINSTALL_GTEST=ON
    } >"$work/log" 2>&1 || {
        tail -n 40 "$work/log" >&2
        exit 1
    }
    mkdir -p "$(dirname "$1")"
    mv "$prefix" "$1" 2>/dev/null || [ -d "$1" ]
)

tools="$(cd "$(dirname "${BASH_SOURCE[0]}")" && pwd)"
install_packages || { echo "The packages could not be installed." >&2; exit 1; }
recipe="$(cat "$tools/dependencies.sh" "$tools/../cmake/windows.cmake" | sha256sum | cut -c1-12)"
export LUMENO_DEPENDENCIES="${XDG_CACHE_HOME:-$HOME/.cache}/lumeno-plugins/$recipe"
[ -d "$LUMENO_DEPENDENCIES" ] || build_dependencies "$LUMENO_DEPENDENCIES" ||
    { echo "OpenEXR could not be built." >&2; exit 1; }
