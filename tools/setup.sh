# What run, test and bench share: packages, configuration and the build. Sourced, never started.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '%s\n' "$*" >&2; }
fail() {
  say "Can't go on: $*"
  exit 1
}

# Installs what tools/packages.txt names and this machine lacks.
install_packages() {
  mkdir -p build 2>/dev/null && [ -w build ] || fail "you can't write here. If it belongs to root: sudo chown -R $(id -un) '$PWD/build'"
  command -v dpkg-query >/dev/null || fail "this needs Debian 12 or a relative. Install what tools/packages.txt names."
  local wanted missing=() name
  mapfile -t wanted < <(grep -v '^#' tools/packages.txt)
  for name in "${wanted[@]}"; do
    dpkg-query -W -f '${Status}' "$name" 2>/dev/null | grep -q 'ok installed' || missing+=("$name")
  done
  [ ${#missing[@]} -eq 0 ] && return
  say "Installing packages, which may take some minutes: ${missing[*]}"
  local as=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "as root, run: apt-get install ${missing[*]}"
    as=(sudo)
  fi
  local log=build/packages.log
  { "${as[@]}" apt-get update && "${as[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"; } \
    >"$log" 2>&1 || { tail -n 20 "$log" >&2; fail "the packages could not be installed; all of it stands in $log"; }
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
  NINJA_STATUS='[%f/%t] ' cmake --build "$folder" --target "$@" >&2 || fail "the build failed"
  exec {lock}>&-
}
