# For the scripts that build: packages and builds. They source it in the project's folder.

fail() { echo "$(basename "$0"): $*" >&2; exit 2; }

names() { grep -oE '[a-z][a-z0-9+.-]+' packages.txt; }

# On Debian and its relatives. Elsewhere, configuring tells what is missing.
install_packages() {
  command -v apt-get >/dev/null || return 0
  local output problem='' may_install='' root=()
  local satisfy=(env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -y --no-install-recommends satisfy "$(paste -sd, packages.txt)")
  run() { output=$("$@" 2>&1 </dev/null); }
  first_error() { echo "$output" | awk '/^E: / && !count++'; }
  # Those that apt-get would install, or doesn't have.
  missing() { echo "$output" | sed -nE 's/^Inst ([^ ]+).*|.* Depends: ([^ ]+) .*/\1\2/p' | grep -xF "$(names)" | paste -sd' ' || true; }

  run "${satisfy[@]}" -s || true
  [ "$(missing)" ] || return 0
  [ "$(id -u)" = 0 ] || root=(sudo -p "Password of %p, to install packages: ")
  if "${root[@]}" true 2>/dev/null; then
    may_install=1
    run "${root[@]}" apt-get update -qq -o APT::Update::Error-Mode=any || problem=$(first_error)
    run "${satisfy[@]}" -s || true
  fi
  [[ $output != *" Depends: "* ]] || fail "${problem:-this system has no package, or too old a one, for: $(missing)}"
  [ "$may_install" ] || fail "as root, run: apt-get install $(missing)"
  echo "Installing $(missing)"
  run "${root[@]}" "${satisfy[@]}" --no-remove || fail "$(first_error)"
}

# What was built in another place, or before the system's packages changed, can't be built on.
surroundings() {
  pwd
  cat packages.txt
  if command -v apt-get; then
    dpkg-query -W -f='${Package} ${Version} ${Status}\n' $(names)
  else
    ls -lL --full-time "$(command -v clang++)" /usr/include
  fi 2>/dev/null || true
}

# build PRESET FOLDER TARGET...
build() {
  local preset=$1 folder=$2 output missing
  shift 2
  if [ "$(cat "$folder/surroundings" 2>/dev/null)" != "$(surroundings)" ]; then
    install_packages
    rm -rf "$folder"
    printf 'cmake version 3.25\n%s\n' "$(cmake --version 2>/dev/null | head -1)" | sort -VC || fail "missing: cmake 3.25 or newer"
    output=$(cmake --preset "$preset" 2>&1) || {
      missing=$(grep -o 'missing: .*' <<<"$output") && fail "$missing"
      echo "$output" >&2; fail "configuring failed"; }
    surroundings >"$folder/surroundings"
  fi
  # Half-finished lines of ninja's progress only help a person who watches.
  if [ -t 1 ]; then ninja -C "$folder" "$@"; else ninja -C "$folder" --quiet "$@"; fi || fail "the build failed"
}
