# What ./run and ./test share: packages, build and Wine prefixes. Sourced with the root as folder.

complain() {
  echo "$(basename "$0"): $*" >&2
  exit 2
}

# Programs of Wine take Ctrl-C for themselves and end as if all were well, so the shell would go on.
# Subshells need a trap of their own.
end_with_ctrl_c() { trap 'exit 130' INT; }
end_with_ctrl_c

# The compiler for Windows, Wine to run its programs, and what the stand-ins for parts of a user's
# machine are made of. The build asks for GoogleTest even when it makes no tests. Without its
# preloader Wine ends one program in 8,000 at its start, with exit code 1 and no word: Linux has put
# the heap where Wine's shared data belongs.
packages=(
  ca-certificates ccache cmake g++ g++-mingw-w64-x86-64-posix gcc-mingw-w64-x86-64-posix googletest
  ninja-build pkg-config libwine-dev wine wine64 wine64-preloader wine64-tools
  libexpat1-dev libqscintilla2-qt5-dev qtbase5-dev
  libsqliteodbc unixodbc fonts-dejavu-core
)

install_packages() {
  local list=build/.installed installed package missing=() root=() log
  mkdir -p build 2>/dev/null && [ -w build ] ||
    complain "you may not write to $PWD/build; use a clone of your own"
  if [ "$list" -nt /var/lib/dpkg/status ]; then
    installed=$(<"$list")  # nothing was installed or removed since
  else
    installed=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n') || true
    echo "$installed" >"$list"
  fi
  for package in "${packages[@]}"; do
    [[ $'\n'$installed$'\n' == *$'\n'"$package installed"$'\n'* ]] || missing+=("$package")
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

# One build at a time, whoever asks. Every clone finds what another one compiled.
build() {
  (
    end_with_ctrl_c
    enter_plain_path || exit
    export CCACHE_BASEDIR=$PWD
    flock 9
    [ -f build/build.ninja ] || cmake --preset default
    cd build  # by the name that stands in PWD, which the compiler looks at
    cmake --build . "$@"
  ) 9>build/.lock
}

# CMake and Wine's compiler don't take every character in the name of a folder. So they see a link to
# it, which has the same name at every build.
enter_plain_path() {
  [[ $PWD == *[^A-Za-z0-9/._+-]* ]] || return 0
  local link
  link=/tmp/build-$(stat -c %d-%i .)
  ln -sfnT "$PWD" "$link" && cd "$link"
}

# What ./run needs. Asking the build takes half a second, so the files are asked whether any is newer
# than the last one. Folders that the product isn't made of don't count, nor do scripts.
build_product() {
  local built=build/.product begun=$EPOCHREALTIME
  [ -e build/product/framemaker.exe ] && [ "$built" -nt build/.installed ] &&
    [ -z "$(find . -regextype egrep \
      -regex '\./(\.git|build|bench|docs|examples|tests|[^/]*\.dvq)' -prune -o \
      -newer "$built" -print -quit)" ] && return
  build_quietly --target product
  touch -d "@$begun" "$built"
}

# Progress is shown on a terminal only, and of a failure the line that tells the cause.
build_quietly() {
  local output cause
  output=$(build "$@" 2>&1 | show_progress) && return
  cause=$(grep -m1 -o 'No space left on device' <<<"$output" ||
    grep -m1 -i -E '\b(error|denied|cannot|unable)' <<<"$output" || tail -1 <<<"$output")
  complain "building failed: $cause"
}

show_progress() {
  [ -t 2 ] || exec cat
  awk '{ print; printf "\r\033[K%.78s", $0 > "/dev/stderr" }
       END { printf "\r\033[K" > "/dev/stderr" }'
}

# A Wine prefix of its own for every use, since programs of one prefix see each other's windows.
# Graphics is "null", which needs no display, or "x11".
use_wine() {
  local name=$1 graphics=$2
  # The locale chooses the Windows code page (1252) and how file names are kept.
  export LC_ALL=C.UTF-8 WINEDEBUG=-all WINEPREFIX=$PWD/build/wine/$name
  # Where Wine looks for DLLs that a user's machine has (cmake/wine_module.cmake).
  export WINEDLLPATH=$PWD/build/product WINEPATH="Z:${PWD//\//\\}\\build\\product"
  (
    end_with_ctrl_c
    flock 9
    [ -d "$WINEPREFIX" ] || make_prefix "$graphics" 9>&-
    start_services 8>&- 9>&-
  ) 9>build/.wine.lock
}

# The services that a prefix's first program starts live on, with whatever it has open. So that is a
# program of no importance. They go a minute after the last program, or when somebody ends them.
start_services() {
  local used=$WINEPREFIX/.used last=0 status=0
  [ ! -e "$used" ] || read -r last <"$used" || last=0
  wineserver -p60 </dev/null >/dev/null 2>&1 || status=$?
  # 2: one is there already. It may be about to go.
  ((status == 2 && EPOCHSECONDS - last < 50)) ||
    wine cmd /c exit </dev/null >/dev/null 2>&1 || true
  echo "$EPOCHSECONDS" >"$used" || true
}

# Each is a copy of one in which no program runs. They share the files of its Windows folder, which is
# nearly all of it, but for its settings. Programs look there for the components that a user's machine
# has (cmake/wine_module.cmake).
make_prefix() {
  local graphics=$1 new=$WINEPREFIX.new model=$PWD/build/wine/model log=$PWD/build/wine/log
  mkdir -p build/wine
  {
    rm -rf "$new" &&
      { [ -d "$model" ] || make_model "$model"; } &&
      cp -al "$model" "$new" &&
      (cd "$model" && find . -type f \( ! -path './drive_c/windows/*' -o -name '*.ini' \) \
        -exec cp -a --parents --remove-destination -t "$new" {} +) &&
      (cd build/product && cp --remove-destination -t "$new/drive_c/windows/system32" \
        $(ls x86_64-unix | sed 's/\.so$//')) &&
      sed -i "s/^\"Graphics\"=.*/\"Graphics\"=\"$graphics\"/" "$new/user.reg" &&
      mv "$new" "$WINEPREFIX"
  } >"$log" 2>&1 || complain "Wine can't make a prefix in $WINEPREFIX; see $log"
  rm "$log"
}

# The crash dialog would wait for ever. Nobody plugs in devices, and looking for them makes every
# first start slower.
make_model() {
  local -x WINEPREFIX=$1.new WINEDEBUG=fixme-all
  rm -rf "$WINEPREFIX"
  mkdir "$WINEPREFIX" && wineboot -i </dev/null && wine regedit /S - <<END
REGEDIT4
[HKEY_CURRENT_USER\\Software\\Wine\\Drivers]
"Graphics"="null"
[HKEY_CURRENT_USER\\Software\\Wine\\WineDbg]
"ShowCrashDialog"=dword:0
$(printf '[HKEY_LOCAL_MACHINE\\System\\CurrentControlSet\\Services\\%s]\n"Start"=dword:4\n' \
    winebus winehid wineusb)
END
  local status=$?
  wineserver -k -w
  # Some systems' Wine keeps the name of a prefix' server there.
  rm -f "$WINEPREFIX/wineserver"
  ((!status)) && mv "$WINEPREFIX" "$1"
}
