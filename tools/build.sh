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
        run_ninja -C "$folder" "$@"
        mv "$built.begun" "$built"
    ) 6>"$folder/lock"
}

# Where the output goes to a file, ten steps tell as much as hundreds.
run_ninja() {
    if [ -t 2 ]; then
        ninja "$@" >&2
        return
    fi
    set -o pipefail
    ninja "$@" 2>&1 | awk >&2 '
        /^\[[0-9]+\/[0-9]+\]/ {
            split(substr($1, 2), step, /[\/\]]/)
            tenth = int(10 * step[1] / step[2])
            if (tenth == shown) next
            shown = tenth
        }
        !/^(-- |ninja: Entering|\[0\/2\])/ { print; fflush() }'
}
