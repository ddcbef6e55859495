# What ./run and ./test share: packages, build and Wine prefixes. Sourced with the root as folder.

complain() {
  echo "$(basename "$0"): $*" >&2
  exit 2
}

# The compiler for Windows, Wine to run its programs, and what the stand-ins for parts of a user's
# machine are made of.
packages=(
  ca-certificates ccache cmake g++ g++-mingw-w64-x86-64-posix gcc-mingw-w64-x86-64-posix googletest
  ninja-build libwine-dev wine wine64 wine64-tools
  libexpat1-dev libqscintilla2-qt5-dev qtbase5-dev libsqliteodbc unixodbc
  fonts-dejavu-core imagemagick xauth xvfb
)

install_packages() {
  local installed package missing=() root=() log
  installed=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n' "${packages[@]}" 2>/dev/null) || true
  for package in "${packages[@]}"; do
    grep -qx "$package installed" <<<"$installed" || missing+=("$package")
  done
  ((${#missing[@]})) || return 0
  command -v apt-get >/dev/null || complain "these packages are missing: ${missing[*]}"
  ((EUID)) && root=(sudo)
  echo "Installing ${missing[*]}"
  log=$(mktemp)
  {
    "${root[@]}" apt-get -q update &&
      "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get -q -y install --no-install-recommends "${missing[@]}"
  } </dev/null >"$log" 2>&1 || complain "installing failed: $(grep -m1 '^E:' "$log"); see $log"
  rm "$log"
}

# One build at a time, whoever asks.
build() {
  mkdir -p build
  (
    flock 9
    [ -f build/build.ninja ] || cmake --preset default
    cmake --build build "$@"
  ) 9>build/.lock
}

# A Wine prefix of its own for every use, since programs of one prefix see each other's windows.
# Graphics is "null", which needs no display, or "x11".
use_wine() {
  local name=$1 graphics=$2
  # The locale chooses the Windows code page (1252) and how file names are kept.
  export LC_ALL=C.UTF-8 WINEDEBUG=-all WINEPREFIX=$PWD/build/wine/$name
  [ -d "$WINEPREFIX" ] || make_prefix "$WINEPREFIX" "$graphics"
  # The services that a first program starts live on, with whatever it has open.
  (exec 8>&- </dev/null >/dev/null 2>&1; wineserver -p60; wine cmd /c exit) || true
}

make_prefix() {
  local prefix=$1 graphics=$2 key='HKCU\Software\Wine'
  (
    export WINEPREFIX=$prefix.new
    rm -rf "$WINEPREFIX"
    mkdir -p "$WINEPREFIX"
    wineboot -i
    wine reg add "$key\\Drivers" /v Graphics /d "$graphics" /f
    wine reg add "$key\\WineDbg" /v ShowCrashDialog /t REG_DWORD /d 0 /f
    wineserver -k -w
    mv "$WINEPREFIX" "$prefix"
  ) >/dev/null 2>&1 </dev/null || complain "Wine can't make a prefix in $prefix"
}
