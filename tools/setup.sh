# Functions that run, test and bench share: packages, configuration and the build. To be sourced.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '%s\n' "$*" >&2; }
# Shows the progress in a single line, if this is a terminal. Without arguments it clears the line.
show() { [ ! -t 2 ] || printf '\r\033[K%s' "$*" >&2; }
fail() {
  say "Error: $*"
  exit 1
}

# CMake, ninja and ccache fail with some characters in paths, such as spaces. Such a folder is built through a symbolic link.
if (LC_ALL=C; [[ $PWD == *[^[:alnum:]/._+-]* ]]); then
  links=/tmp/tobuvesk-$(id -u)
  mkdir -pm 700 "$links" || fail "the path of this folder contains special characters, and $links, which is needed for that, can't be created"
  [ -O "$links" ] && [ ! -L "$links" ] || fail "$links belongs to another user"
  link=$links/$(sha256sum <<<"$PWD" | cut -c1-10)
  [ "$link" -ef . ] || ln -sfn "$PWD" "$link"
  cd "$link"
fi

# install_packages [NAME...]: installs these packages and those in tools/packages.txt, unless they are installed already.
install_packages() {
  mkdir -p build 2>/dev/null && [ -w build ] || fail "the folder build isn't writable. If it belongs to root: sudo chown -R $(id -un) '$PWD/build'"
  command -v dpkg-query >/dev/null || fail "this needs Debian 12 or a derivative, with the packages in tools/packages.txt"
  local missing
  mapfile -t missing < <(comm -23 <({ grep -v '^#' tools/packages.txt; printf '%s\n' "$@"; } | grep . | sort) \
    <(dpkg-query -W -f '${db:Status-Abbrev}${Package}\n' | sed -n 's/^.i *//p' | sort -u))
  [ ${#missing[@]} -eq 0 ] && return
  say "Installing packages, which may take some minutes: ${missing[*]}"
  local as=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "as root, run: apt-get install ${missing[*]}"
    as=(sudo)
  fi
  local log=build/packages.log
  : >"$log"
  { "${as[@]}" apt-get update && "${as[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
    -o APT::Status-Fd=2 "${missing[@]}"; } 2>&1 >>"$log" | while IFS= read -r line; do
    case $line in
      dlstatus:*) show "Loading packages: $(cut -d: -f3 <<<"$line" | cut -d. -f1) %" ;;
      pmstatus:*) show "Installing packages: $(cut -d: -f3 <<<"$line" | cut -d. -f1) %" ;;
      *) printf '%s\n' "$line" >>"$log" ;;
    esac
  done || { show; tail -n 20 "$log" >&2; fail "the packages could not be installed; see $log"; }
  show
}

# Another version of clang can be named: CXX=clang++-17 ./run. CMake refuses g++ 12, which destroys some objects twice.
compiler=${CXX:-clang++-16}

# prepare FOLDER "CMAKE OPTIONS": locks the build folder until `build` has ended, and runs CMake if necessary.
prepare() {
  local folder=$1 options="-DCMAKE_CXX_COMPILER=$compiler $2"
  [ -z "${lock:-}" ] || return 0
  exec {lock}>"$folder.lock"
  flock -n "$lock" || { say "Waiting for another build in this folder"; flock "$lock"; }
  if [ -f "$folder/CMakeCache.txt" ]; then
    if ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt"; then
      rm -rf "$folder"  # copied together with the project, it would still build the sources at the old place
    elif ! grep -q "^CMAKE_CXX_COMPILER:.*$compiler$" "$folder/CMakeCache.txt"; then
      rm -rf "$folder"/{CMakeCache.txt,CMakeFiles,build.ninja}
    elif ! grep -qxF "CMAKE_CACHEFILE_DIR:INTERNAL=$PWD/$folder" "$folder/CMakeCache.txt"; then
      rm -f "$folder/build.ninja"  # CMake was called by hand, and doesn't know the link
    fi
  fi
  mkdir -p "$folder"
  local log=$folder/configure.log
  if [ -f "$folder/build.ninja" ]; then
    ninja -C "$folder" build.ninja >"$log" 2>&1 || { cat "$log" >&2; fail "CMake could not prepare the build"; }
    return
  fi
  say "Preparing $folder"
  # shellcheck disable=SC2086
  cmake -S . -B "$folder" -G Ninja $options >"$log" 2>&1 || { cat "$log" >&2; rm -f "$folder/build.ninja"; fail "CMake could not prepare the build"; }
}

# foreign_headers FOLDER: prints the headers from outside of the project on which each object file depends, in lines
# "HEADER<tab>FILE". The file with the compiler's version counts as a header of all.
foreign_headers() {
  ninja -C "$1" -t deps | awk -v home="$PWD/" -v compiler="$1/compiler" '
    /^[^ ]/ { file = $0; sub(/: #deps .*/, "", file); print compiler "\t" file }
    /^    \// && index($0, home) != 5 { print substr($0, 5) "\t" file }'
}

# Updated packages contain headers with old dates, so ninja doesn't notice that they have changed. That's why each build
# stores their checksums, and the next one deletes object files that depend on changed headers. A build that was killed has
# stored none: then headers count as unchanged if they were on this machine before it began.
forget_outdated() {
  "$compiler" --version | cmp -s - "$1/compiler" || "$compiler" --version >"$1/compiler"
  find "$1" -regex '.*\.\(o\|a\|pch\)' -empty -delete  # left by a power failure
  foreign_headers "$1" | awk -F '\t' 'NF == 1 { same[$0]; next } !($1 in same) { print $2 }' <(same_headers "$1") - |
    sort -u | (cd "$1" && xargs -rd '\n' rm -f)
}
same_headers() {
  LC_ALL=C sha256sum --check "$1/headers.sum" 2>/dev/null | sed -n 's/: OK$//p' || true
  foreign_headers "$1" | cut -f 1 | sort -u | grep -vxFf <(cut -c 67- "$1/headers.sum" 2>/dev/null) | tr '\n' '\0' |
    find -L -files0-from - ! -newercm "$1/began" 2>/dev/null
}
note_headers() {
  foreign_headers "$1" | cut -f 1 | sort -u | xargs -rd '\n' sha256sum >"$1/headers.sum" 2>/dev/null || true
}

# build FOLDER "CMAKE OPTIONS" TARGET...: builds these targets.
build() {
  local folder=$1 done=yes
  prepare "$folder" "$2"
  shift 2
  forget_outdated "$folder"
  say "Building $*"
  # Counts the steps without running them. The rule for build.ninja itself is left out, since ninja would only count that.
  sed '/^build build\.ninja:/,/^$/d' "$folder/build.ninja" >"$folder/steps.ninja"
  local steps minutes
  steps=$(ninja -C "$folder" -f steps.ninja -n "$@" | grep -c '^\[' || true)
  minutes=$(((steps * 3 / $(nproc) + 30) / 60))  # 3 seconds per step and core
  ((minutes < 1)) || say "This takes about $minutes min for $steps files. Next time only changed files are built"
  ((steps == 0)) || { note_headers "$folder"; : >"$folder/began"; }
  trap : INT  # Ctrl+C ends the build, but not this script
  NINJA_STATUS='%f of %t: ' cmake --build "$folder" --target "$@" >&2 || done=
  trap - INT
  ((steps == 0)) || note_headers "$folder"
  [ -n "$done" ] || fail "the build failed"
  exec {lock}>&-
  lock=
}
