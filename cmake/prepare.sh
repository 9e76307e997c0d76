# Sourced by ./play, ./test and .ci/run: installs the Debian packages that are missing, and configures and builds.
# Expects $root, the project's folder.

# alone NAME COMMAND...: runs the command while no other script runs one under the same name, and waits for that one
# first. Background processes of the command must end before it does.
alone() {
    local name=$1
    shift
    mkdir -p "$root/build"
    (
        flock --nonblock 9 || { echo "Another start does the same at this moment: waiting for it" && flock 9; }
        "$@"
    ) 9>"$root/build/$name.lock"
}

# Packages without which the game starts, too: some phones' and web pages' pictures can't be chosen then, and on some
# desktops the window has no title bar.
optional_packages=(heif-gdk-pixbuf libdecor-0-plugin-1-cairo libgdk-pixbuf2.0-bin webp-pixbuf-loader)

# install_packages [PACKAGE...]: installs the packages of packages.txt and the named ones, if any is missing. The
# optional ones are tried only once on each machine, as not everybody has the administrator's password.
install_packages() {
    [ -z "$(missing_packages "$@")" ] || alone packages install_missing "$@"
    local tried
    tried="$root/build/optional_packages_tried_$(cat /etc/machine-id 2>/dev/null)" || true
    if [ ! -e "$tried" ] && { mkdir -p "$root/build" && touch "$tried"; } 2>/dev/null; then
        alone packages install_missing "${optional_packages[@]}" || echo "The game also starts without them."
    fi
}

missing_packages() {
    local package
    for package in $(cat "$root/packages.txt") "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q '^install ok installed' || echo "$package"
    done
}

install_missing() {
    local missing log
    mapfile -t missing < <(missing_packages "$@")
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing from Debian: ${missing[*]}"
    local as_root=()
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    log=$(mktemp)
    # The update also fails when a single source can't be read, such as the DVD that Debian was installed from. The
    # packages can come from the others. With -q alone, apt-get would wait for somebody to insert the DVD.
    { "${as_root[@]}" apt-get update -qq; "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -qq -y --no-install-recommends "${missing[@]}"; } >"$log" 2>&1 || {
        cat "$log" >&2
        echo "The packages could not be installed. Install them as root, then start this again:" >&2
        echo "  apt-get update; apt-get install --no-install-recommends ${missing[*]}" >&2
        return 1
    }
    rm "$log"
}

# Reads ninja's output and shows the progress: on a terminal in one line that changes, otherwise every 10 %. All other
# lines, such as errors, are printed as they are.
show_progress() {
    local line percent told=-1
    while IFS= read -r line; do
        if [[ $line =~ ^'@'\ *([0-9]+)% ]]; then
            percent=${BASH_REMATCH[1]}
            if [ -t 1 ]; then
                printf '\r  %s %%' "$percent"
            elif ((percent / 10 > told)); then
                told=$((percent / 10))
                echo "  $percent %"
            fi
        elif [[ $line != 'ninja: no work to do.' && $line != 'ninja: Entering directory '* ]]; then
            printf '%s\n' "$line"
        fi
    done
    if [ -t 1 ]; then printf '\r       \r'; fi
}

# build FOLDER "OPTIONS" TARGET...: builds the targets in build/FOLDER. Prints nothing when they are up to date.
build() {
    if ! mkdir -p "$root/build" 2>/dev/null || [ ! -w "$root/build" ]; then
        echo "You may not write to $root/build, so nothing is built." >&2
        [ -e "$root/build/$1/$3" ] && return  # as its owner has built it
        echo "Copy the project into a folder of your own, without build, and start it there." >&2
        return 1
    fi
    alone "$1" build_alone "$@"
}

build_alone() {
    local folder="$root/build/$1" options=$2
    shift 2
    # A build folder that was copied from another place would build the sources of that place, so it is made anew.
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt" || rm -rf "$folder"
    # Files from the future, such as archives bring along from other time zones, would be configured again without end.
    find "$root"/{CMakeLists.txt,cmake,src,tests,benchmarks} -newermt now -exec touch {} + 2>/dev/null || true
    if [ ! -f "$folder/build.ninja" ]; then
        # shellcheck disable=SC2086
        cmake -S "$root" -B "$folder" -G Ninja $options >"$folder.log" 2>&1 || { cat "$folder.log" >&2; return 1; }
        local what=$*
        [ $# -lt 9 ] || what="$# files"
        echo "Building $what; the first time takes a few minutes"
    fi
    NINJA_STATUS='@%p ' ninja -C "$folder" "$@" | show_progress
}

# Sets the options of the sanitizers, for the programs of build/check.
set_sanitizers() {
    # With the default options, half of the time would go into keeping freed memory and recording where it was allocated.
    export ASAN_OPTIONS=quarantine_size_mb=32:allocator_release_to_os_interval_ms=-1:malloc_context_size=5:max_malloc_fill_size=256
    # Sound and graphics drivers keep memory of their own until the process ends.
    export LSAN_OPTIONS="suppressions='$root/tests/leaks.txt':print_suppressions=0"
}
