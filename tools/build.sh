# build PRESET [TARGET ...]: configures when needed, shows progress, and says nothing when all is up to date.
build() {
    local preset="$1" folder="$here/build/$1"
    shift
    [ -f "$folder/build.ninja" ] || (cd "$here" && cmake --preset "$preset" -Wno-dev >&2)
    if ! ninja -C "$folder" -n "$@" | grep -q 'no work to do'; then
        ninja -C "$folder" "$@" >&2
    fi
}
