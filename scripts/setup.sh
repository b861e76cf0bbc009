# Shared by ./run and ./test: brings the machine and the build folder up to date.
# Every step first checks cheaply whether there is anything to do, so a second run starts at once.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
build=${KEMLIN_BUILD_DIR:-$root/build}

say() { printf '\033[1m==> %s\033[0m\n' "$*" >&2; }

as_root() {
    if [ "$(id -u)" -eq 0 ]; then
        "$@"
    elif command -v sudo >/dev/null; then
        sudo "$@"
    else
        echo "Please run this as root, then try again: $*" >&2
        return 1
    fi
}

# install_packages app|test
install_packages() {
    local last='$' release wanted installed missing=() name
    [ "$1" = test ] || last='/^\[test\]/'
    release=$(. /etc/os-release && echo "${VERSION_ID:-}")
    wanted=$(sed -n "/^!$release /d; s/^![0-9]* //; 1,${last}p" "$root/scripts/packages.txt" | grep -v '^[#[]')
    # A Node.js from elsewhere brings its own npm, and Debian's would conflict with it.
    command -v npm >/dev/null || wanted+=" nodejs npm"
    installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' || true)
    for name in $wanted; do
        [[ $'\n'$installed$'\n' == *$'\n'$name$'\n'* ]] || missing+=("$name")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    say "Installing ${#missing[@]} Debian packages"
    as_root apt-get update
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
}

fetch_open_data() {
    local stamp=$root/data/node_modules/.fetched
    cmp -s "$root/data/package-lock.json" "$stamp" && return 0
    say "Fetching the open dictionaries and icons"
    (cd "$root/data" && npm ci --ignore-scripts --no-audit --no-fund)
    cp "$root/data/package-lock.json" "$stamp"
}

# configure [cmake option ...]
configure() {
    [ -f "$build/build.ninja" ] && [ $# -eq 0 ] && return 0
    say "Configuring"
    cmake -S "$root" -B "$build" -G Ninja --log-level=WARNING "$@" >&2
}

# compile target ...
compile() {
    # A compiler may take a gigabyte, so small machines get fewer jobs than they have cores.
    local jobs memory
    jobs=$(nproc)
    memory=$(($(sed -n 's/^MemTotal: *\([0-9]*\).*/\1/p' /proc/meminfo) / 1200000))
    [ "$memory" -ge "$jobs" ] || jobs=$((memory > 0 ? memory : 1))
    ninja -C "$build" -j "$jobs" "$@" | sed -u '/^ninja: \(Entering\|no work\)/d; /Re-checking globbed/d' >&2
}

install_for_user() {
    local prefix=$HOME/.local data=${XDG_DATA_HOME:-$HOME/.local/share} entry=applications/kemlin.desktop file scheme
    cmake --install "$build" --prefix "$prefix" >/dev/null
    for file in $entry icons/hicolor/scalable/apps/kemlin.svg; do
        [ "$data/$file" -ef "$prefix/share/$file" ] || install -Dm644 "$prefix/share/$file" "$data/$file"
    done
    mkdir -p "${XDG_CONFIG_HOME:-$HOME/.config}"
    xdg-mime default kemlin.desktop $(sed -n 's/^MimeType=//p' "$data/$entry" | tr ';' ' ')
    for scheme in $("$prefix/bin/kemlin" --return-schemes); do
        xdg-mime default kemlin.desktop "x-scheme-handler/$scheme"
    done
    say "Installed as $prefix/bin/kemlin"
}

code=(Classes bench data/dictionary data/home gallery lib platform standin store tests)

check_formatting() {
    (cd "$root" && find "${code[@]}" -name '*.h' -o -name '*.cpp' | xargs -P "$(nproc)" -n 50 clang-format-19 --dry-run -Werror)
}

# A source in a folder that no CMakeLists.txt names would rot in silence.
check_targets() {
    local built left
    built=$(find "$build" -path '*/Unity/*.cxx' -o -name compile_commands.json | xargs grep -ohE "$root/[^\" ]+\.cpp")
    left=$(cd "$root" && find "${code[@]/#/$root/}" -name '*.cpp' | sort -u | comm -23 - <(sort -u <<<"$built"))
    [ -z "$left" ] || { printf 'These belong to no target:\n%s\n' "$left" >&2 && return 1; }
}
