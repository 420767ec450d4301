# For the scripts that build: packages and builds. They source it in the project's folder.

fail() { echo "$(basename "$0"): $*" >&2; exit 2; }

# Debian 12 has a clang that is new enough by its number only. Systems without that number have a newer one.
missing_packages() {
  { if command -v clang++-19 >/dev/null || apt-cache show clang-19 >/dev/null 2>&1; then cat packages.txt; else sed 's/-19//' packages.txt; fi; } |
    grep -vxF -f <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p') || true
}

install_packages() {
  if ! command -v dpkg-query >/dev/null; then
    command -v clang++ cmake ninja ccache pkg-config >/dev/null ||
      fail "this is no Debian system. Install what these Debian packages hold, then try again:" $(cat packages.txt)
    return 0
  fi
  [ -n "$(missing_packages)" ] || return 0
  local root=() missing
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "as root, run: apt-get install" $(missing_packages)
    root=(sudo)
  fi
  export DEBIAN_FRONTEND=noninteractive
  "${root[@]}" apt-get update -qq </dev/null >/dev/null || true
  missing=$(missing_packages)
  echo "Installing" $missing
  "${root[@]}" apt-get install -y -qq --no-install-recommends $missing </dev/null >/dev/null ||
    fail "these packages could not be installed:" $missing
}

# build PRESET FOLDER TARGET...
build() {
  local preset=$1 folder=$2
  shift 2
  # The project may have been moved or copied since.
  [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$folder"
  if [ ! -f "$folder/build.ninja" ]; then
    local output
    output=$(cmake --preset "$preset" 2>&1) || { echo "$output" >&2; fail "configuring failed"; }
  fi
  # Half-finished lines of ninja's progress only help a person who watches.
  if [ -t 1 ]; then ninja -C "$folder" "$@"; else ninja -C "$folder" --quiet "$@"; fi || fail "the build failed"
}
