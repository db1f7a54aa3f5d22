# build PRESET [TARGET ...]: builds what has changed and shows the progress; at once and silent when nothing
# has. Calls may run side by side. Sourced by ./run and ./test.
build() {
    local preset="$1" folder="$here/build/$1"
    shift
    mkdir -p "$folder"
    (
        flock 6
        local built="$folder/built-$*"
        local inputs=(CMakeLists.txt CMakePresets.json cmake src standin tests tools)
        if [ -e "$built" ] && [ -z "$(cd "$here" && find "${inputs[@]}" -newer "$built" -print -quit)" ]; then
            return
        fi
        touch "$built.begun"
        [ -f "$folder/build.ninja" ] || (cd "$here" && cmake --preset "$preset" -Wno-dev) >&2
        ninja -C "$folder" "$@" >&2
        mv "$built.begun" "$built"
    ) 6>"$folder/lock"
}
