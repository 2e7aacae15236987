# What run, test and bench share: packages, configuration and the build. Sourced, never started.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '%s\n' "$*" >&2; }
# On a terminal: one line that tells how far it is. Without words it goes.
show() { [ ! -t 2 ] || printf '\r\033[K%s' "$*" >&2; }
fail() {
  say "Can't go on: $*"
  exit 1
}

# install_packages [NAME...]: what tools/packages.txt names and this machine lacks, and these.
install_packages() {
  mkdir -p build 2>/dev/null && [ -w build ] || fail "you can't write here. If it belongs to root: sudo chown -R $(id -un) '$PWD/build'"
  command -v dpkg-query >/dev/null || fail "this needs Debian 12 or a relative. Install what tools/packages.txt names."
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
  done || { show; tail -n 20 "$log" >&2; fail "the packages could not be installed; all of it stands in $log"; }
  show
}

# It takes half as long as g++, which builds all this, too: CXX=g++ ./run
compiler=${CXX:-clang++-16}

# prepare FOLDER "CMAKE OPTIONS"
prepare() {
  local folder=$1 options="-DCMAKE_CXX_COMPILER=$compiler $2"
  if [ -f "$folder/CMakeCache.txt" ]; then
    if ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt"; then
      rm -rf "$folder"  # was copied with the project, and would still build what lies at the old place
    elif ! grep -q "^CMAKE_CXX_COMPILER:.*$compiler$" "$folder/CMakeCache.txt"; then
      rm -rf "$folder"/{CMakeCache.txt,CMakeFiles,build.ninja}
    fi
  fi
  mkdir -p "$folder"
  [ -f "$folder/build.ninja" ] && return
  say "Preparing $folder"
  # shellcheck disable=SC2086
  cmake -S . -B "$folder" -G Ninja $options >"$folder/configure.log" 2>&1 || { cat "$folder/configure.log" >&2; rm -f "$folder/build.ninja"; fail "CMake could not prepare the build"; }
}

# build FOLDER "CMAKE OPTIONS" TARGET...
build() {
  local folder=$1 options=$2
  shift 2
  exec {lock}>"$folder.lock"
  flock -n "$lock" || { say "Another build goes on here; waiting for its end"; flock "$lock"; }
  prepare "$folder" "$options"
  say "Building $*"
  # All that is to do: without the rule for its own file, which ninja would begin with and then count no further.
  sed '/^build build\.ninja:/,/^$/d' "$folder/build.ninja" >"$folder/steps.ninja"
  local steps minutes
  steps=$(ninja -C "$folder" -f steps.ninja -n "$@" | grep -c '^\[' || true)
  minutes=$(((steps * 3 / $(nproc) + 30) / 60))  # a core takes 3 seconds for one
  ((minutes < 1)) || say "This takes about $minutes min: $steps files are to be made. The next time only what has changed"
  NINJA_STATUS='%f of %t: ' cmake --build "$folder" --target "$@" >&2 || fail "the build failed"
  exec {lock}>&-
}
