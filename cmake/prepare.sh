# Sourced by ./play, ./test and .ci/run: installs the Debian packages that are missing, and configures and builds.
# Expects $root, the project's folder.

install_packages() {
    local missing=() package
    for package in $(cat "$root/packages.txt"); do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q '^install ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing from Debian: ${missing[*]}"
    local as_root=()
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -q
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends "${missing[@]}"
}

# build FOLDER "OPTIONS" TARGET...: quiet when there is nothing to do.
build() {
    local folder="$root/build/$1" options=$2
    shift 2
    if [ ! -f "$folder/build.ninja" ]; then
        # shellcheck disable=SC2086
        cmake -S "$root" -B "$folder" -G Ninja $options >"$folder.log" 2>&1 || { cat "$folder.log" >&2; return 1; }
    fi
    ninja -C "$folder" --quiet "$@"
}
