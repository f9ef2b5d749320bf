# shellcheck shell=bash
# Starts the programs of a kingdom on this machine and stops them again. Several players share them: the last one who
# leaves stops them.

data=${XDG_DATA_HOME:-$HOME/.local/share}/tarvelia

# Ctrl+C reaches all programs of a terminal at once, but the kingdom has to save while its backend still runs. So they
# stand in sessions of their own, and only stop_servers ends them.
start_program() { # NAME COMMAND...
    local name=$1
    shift
    setsid "$@" >>"$data/$name.log" 2>&1 9>&- </dev/null &
    echo $! >"$data/$name.pid"
}

is_running() { # NAME
    local pid
    pid=$(cat "$data/$1.pid" 2>/dev/null) && [[ $(readlink "/proc/$pid/exe" 2>/dev/null) == */"${1%%-*}"* ]]
}

stop_program() { # NAME
    is_running "$1" || return 0
    local pid
    pid=$(cat "$data/$1.pid")
    kill -TERM "$pid" 2>/dev/null || return 0
    while kill -0 "$pid" 2>/dev/null; do sleep 0.1; done
    rm -f "$data/$1.pid"
}

answers() { # PORT
    (exec 3<>"/dev/tcp/127.0.0.1/$1") 2>/dev/null
}

# Another program that answers there would pass for ours.
need_free() { # PORT...
    local port
    for port; do
        ! answers "$port" || fail "Port $port of this machine is taken by another program. End it, then start again."
    done
}

wait_for() { # NAME PORT
    until answers "$2"; do
        is_running "$1" || fail "$1 has ended: $(tail -n 3 "$data/$1.log")"
        sleep 0.1
    done
}

# The land looks plain until it is painted, which takes minutes. That happens once, as long as its forest stays the
# same, and goes on when the players have left.
paint_land() {
    is_running paint_ground || start_program paint_ground nice -n 19 build/release/paint_ground "$data/backend/paint"
}

# start_servers [PORT]: with a port, a kingdom to try things out, which needs no accounts and keeps nothing.
start_servers() {
    stand=${1:-}
    mkdir -p "$data"
    # Whoever plays holds this lock. It goes with him, however he ends.
    exec 9>"$data/players${stand:+-$stand}.lock"
    if ! flock -n 9; then
        say "Joining the kingdom that runs on this machine"
        flock -s 9
        return
    fi
    stop_servers # left behind by somebody who was killed, and perhaps older than these
    if [ -n "$stand" ]; then
        need_free "$stand" $((stand + 1))
        say "Starting a kingdom at port $stand to try things out"
        DALVORN_TEST=1 DALVORN_MAPV=${DALVORN_MAPV:-2} DALVORN_PORT=$stand NAKAMA_URL=http://127.0.0.1:1 \
            start_program "dalvorn-$stand" build/release/dalvorn
    else
        need_free 7350 7360 7361
        say "Starting backend and kingdom"
        start_program backend build/release/backend
        wait_for backend 7350
        # shellcheck disable=SC1091  # the backend makes it
        (set -a && . "$data/backend/keys.env" && start_program dalvorn build/release/dalvorn)
        paint_land
    fi
    wait_for "dalvorn${stand:+-$stand}" "${stand:-7360}"
    flock -s 9 # others may play, too
}

# The kingdom saves and stops first, the backend last.
stop_servers() {
    stop_program "dalvorn${stand:+-$stand}"
    [ -n "$stand" ] || stop_program backend
}

leave_servers() {
    flock -n 9 || return 0 # somebody still plays
    say "Saving the kingdom" || true # the terminal may have gone
    stop_servers
    tell_painting || true
}

# Else the player would wonder what keeps his machine busy.
tell_painting() {
    [ -z "$stand" ] && is_running paint_ground || return 0
    say "The land is still being painted, for some minutes and on all cores; it goes on with the next start." \
        "To stop that, type: kill $(cat "$data/paint_ground.pid")"
}
