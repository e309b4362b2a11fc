# Functions that ./play, ./serve, ./check and ./bench share. Scripts that source this file stop at the first error.
set -euo pipefail
top=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

say() { printf '==> %s\n' "$*" >&2; }

as_root() {
    if [ "$(id -u)" -eq 0 ]; then "$@"; else sudo "$@"; fi
}

# alone NAME COMMAND...: runs the command while holding the lock NAME, and waits if another script holds it. For
# example, ./serve and ./play may be started together on a fresh clone.
alone() {
    mkdir -p "$top/build"
    {
        flock --nonblock 9 || { say "Waiting for another script ($1)" && flock 9; }
        "${@:2}" 9>&-
    } 9>"$top/build/$1.lock"
}

# install_missing_packages [LIST]: installs the Debian packages that LIST names, by default packages.txt.
install_missing_packages() { alone packages install_missing "$@"; }

install_missing() {
    local wanted missing
    wanted=$(sed 's/#.*//' "${1:-$top/packages.txt}" | xargs -n1 | sort)
    missing=$(comm -23 <(echo "$wanted") <(
        # shellcheck disable=SC2086 # one word per package
        dpkg-query --show --showformat '${db:Status-Abbrev} ${Package}\n' $wanted 2>/dev/null |
            sed -n 's/^ii *//p' | sort -u))
    [ -n "$missing" ] || return 0
    say "Installing Debian packages:" $missing
    as_root apt-get update -qq </dev/null >&2
    # shellcheck disable=SC2086
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -qq --no-install-recommends $missing </dev/null >&2
}

# build PRESET TARGET...: brings the targets up to date in build/PRESET.
build() { alone "$1" build_preset "$@"; }

build_preset() {
    local preset=$1 quiet=
    shift
    install_missing_packages
    cd "$top"
    # Ninja configures again by itself when a CMake file changes, but not when the presets change.
    if ! [ "build/$preset/build.ninja" -nt CMakePresets.json ]; then
        say "Configuring build/$preset"
        cmake --preset "$preset" >/dev/null
    fi
    # If the home folder isn't writable, the compiler's cache goes to the build folder.
    mkdir -p "$(ccache --get-config cache_dir)" 2>/dev/null || export CCACHE_DIR="$top/build/ccache"
    export CCACHE_INODECACHE=1 # otherwise ccache reads 100 MB of precompiled headers for each source
    say "Building build/$preset"
    [ -t 2 ] || quiet=--quiet
    ninja -C "build/$preset" $quiet "$@" >&2
}
