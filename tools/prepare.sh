# Shared by ./run, ./test, ./bench and .ci/run: installs what is missing and builds. Sourced, not run.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# A name after | serves where the first isn't known.
debian_packages="build-essential clang cmake ninja-build ccache mold pkg-config python3
    qt6-base-dev qt6-base-dev-tools libqt6svg6-dev|qt6-svg-dev qt6-websockets-dev qt6-pdf-dev qt6-multimedia-dev
    libgl-dev libxkbcommon-dev qcoro-qt6-dev
    libsimdjson-dev nlohmann-json3-dev libzip-dev libexpat1-dev libssl-dev libcurl4-openssl-dev
    libpango1.0-dev libcairo2-dev libcups2-dev libzxing-dev|libzxingcore-dev
    fonts-inter fonts-material-design-icons-iconfont fonts-noto-core fonts-noto-cjk fonts-noto-color-emoji
    adb android-sdk-platform-tools-common libimobiledevice-utils usbmuxd
    libgtest-dev libgmock-dev libbenchmark-dev"
mac_packages="cmake ninja ccache pkgconf qtbase qtsvg qtwebsockets qtwebengine qtmultimedia qcoro6 simdjson
    nlohmann-json libzip expat openssl@3 curl pango cairo zxing-cpp googletest google-benchmark
    font-inter font-material-icons font-noto-sans android-platform-tools libimobiledevice"

say() { printf '%s\n' "$*" >&2; }

as_root() {
    if [ "$(id -u)" = 0 ]; then "$@"; else
        say "Installing needs administrator rights."
        sudo "$@"
    fi
}

install_debian() {
    local missing="" names name known
    for names in $debian_packages; do
        dpkg-query -W -f '${Status}\n' ${names//|/ } 2>/dev/null | grep -q 'ok installed' && continue
        missing+=" $names"
    done
    [ -n "$missing" ] || return 0
    say "Installing:$missing"
    as_root apt-get update -qq
    known=""
    for names in $missing; do
        for name in ${names//|/ }; do
            if apt-cache show "$name" >/dev/null 2>&1; then known+=" $name" && break; fi
        done
    done
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $known >&2
}

install_mac() {
    command -v brew >/dev/null || { say "Quelmo needs the Homebrew package manager to install its libraries."; exit 1; }
    local missing
    missing=$(comm -23 <(printf '%s\n' $mac_packages | sort) <({ brew list --formula -1; brew list --cask -1; } | sort))
    [ -z "$missing" ] || brew install $missing >&2
    # The last three stand apart, since the system has its own.
    export QUELMO_PREFIXES="$(brew --prefix);$(brew --prefix openssl@3);$(brew --prefix expat);$(brew --prefix curl)"
}

install_missing() {
    if [ "$(uname)" = Darwin ]; then install_mac
    elif command -v apt-get >/dev/null; then install_debian
    else say "This system has no package manager that Quelmo knows. Install by hand: $debian_packages"; fi
}

# build FOLDER TARGETS OPTIONS...
build() {
    local folder=build/$1 targets=$2
    shift 2
    export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_NOHASHDIR=1
    # Configured again only when an option or a build file changed: the generator sees to the rest itself.
    if [ ! -f "$folder/build.ninja" ] || [ "$(cat "$folder/options" 2>/dev/null)" != "$*" ]; then
        cmake -G Ninja -B "$folder" -DQUELMO_PRECOMPILE=ON "$@" >"$folder.log" 2>&1 || { cat "$folder.log" >&2; exit 1; }
        printf '%s' "$*" >"$folder/options"
    fi
    ninja -C "$folder" $targets >"$folder.log" 2>&1 || { tail -n 60 "$folder.log" >&2; exit 1; }
}

mkdir -p build
