#!/usr/bin/env bash
# Runs a Windows program of this project: tools/wine.sh PROGRAM [ARGUMENT ...]
# The Wine prefix and the invisible display belong to this checkout (build/wine). Calls may run side by
# side; the display goes away a minute after the last one.
set -eu
state="$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)/build/wine"
wine=/usr/lib/wine/wine64
export WINEPREFIX="$state/prefix" WINEDEBUG="${WINEDEBUG:--all}" WINEDLLOVERRIDES="mscoree,mshtml="

start_display() {
    Xvfb -displayfd 3 -screen 0 1600x1200x24 -nolisten tcp \
        3>"$state/display" 7>&- 8>&- </dev/null >/dev/null 2>&1 &
    echo $! >"$state/pid"
    disown
    until [ -s "$state/display" ]; do sleep 0.02; done
}

# Whoever uses the display holds "users" shared, so the keeper can tell when nobody does.
keep_display() {
    while sleep 60; do
        exec 7>"$state/gate" 8>"$state/users"
        flock 7
        if flock -n -x 8; then
            kill "$(cat "$state/pid")"
            rm -f "$state/pid" "$state/display"
            exit
        fi
        exec 7>&- 8>&-
    done
}

display_runs() {
    [ -s "$state/display" ] && kill -0 "$(cat "$state/pid")" 2>/dev/null
}

create_prefix() {
    echo "Preparing Wine (ten seconds, only once) ..." >&2
    rm -rf "$WINEPREFIX"
    "$wine" wineboot -i >/dev/null 2>&1 7>&- 8>&-
    "$wine" winecfg -v win10 >/dev/null 2>&1 7>&- 8>&-
    touch "$state/ready"
}

mkdir -p "$state"
exec 7>"$state/gate" 8>"$state/users"
flock 7
if ! display_runs; then
    rm -f "$state/display"
    start_display
    keep_display 7>&- 8>&- </dev/null >/dev/null 2>&1 &
    disown
fi
DISPLAY=":$(cat "$state/display")"
export DISPLAY
[ -e "$state/ready" ] || create_prefix
flock -s 8
exec 7>&-
exec "$wine" "$@"
