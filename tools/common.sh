# For the scripts that build: packages and builds. They source it in the project's folder.

fail() { echo "$(basename "$0"): $*" >&2; exit 2; }

names() { grep -oE '[a-z][a-z0-9+.-]+' packages.txt; }

# On Debian and its relatives. Elsewhere, configuring tells what is missing.
install_packages() {
  command -v apt-get >/dev/null || return 0
  local output allowed unreached='' root=()
  local satisfy=(env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -y --no-install-recommends satisfy "$(paste -sd, packages.txt)")
  run() { output=$("$@" 2>&1 </dev/null); }
  # Those that apt-get would install, or doesn't have.
  missing() { echo "$output" | sed -nE 's/^Inst ([^ ]+).*|.* Depends: ([^ ]+) .*/\1\2/p' | grep -xF "$(names)" | paste -sd' ' || true; }

  run "${satisfy[@]}" -s || true
  [ "$(missing)" ] || return 0
  [ "$(id -u)" = 0 ] || root=(sudo -p "Password of %p, to install packages: ")
  if allowed=$("${root[@]}" echo yes 2>/dev/null); then
    run "${root[@]}" env LC_ALL=C apt-get update || true
    unreached=$(echo "$output" | awk '/^[WE]: Failed to fetch/ && !count++')
    run "${satisfy[@]}" -s || true
  fi
  [[ $output != *" Depends: "* ]] || fail "${unreached:+$unreached; }apt-get finds no package, or too old a one, for: $(missing)"
  [ "$allowed" ] || fail "as root, run: apt-get install $(missing)"
  echo "Installing $(missing)"
  # What couldn't be reached just now is asked for each package once only: without a network, there are hundreds.
  run "${root[@]}" "${satisfy[@]}" --no-remove ${unreached:+-o Acquire::Retries=0} || fail "$(echo "$output" | awk '/^E: / && !count++')"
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
  local preset=$1 folder=$2 fresh='' hint='' output missing
  shift 2
  if [ "$(cat "$folder/surroundings" 2>/dev/null)" != "$(surroundings)" ]; then
    install_packages
    mkdir "$folder" 2>/dev/null && touch "$folder/surroundings"
    [ -w "$folder" ] || fail "can't write to $PWD/$folder"
    # Without this file it was made by hand, and is built on. Of others only what cmake has made is removed.
    if [ -e "$folder/surroundings" ]; then fresh=--fresh; else hint="; to have $PWD/$folder made anew, remove it"; fi
    printf 'cmake version 3.25\n%s\n' "$(cmake --version 2>/dev/null | head -1)" | sort -VC || fail "missing: cmake 3.25 or newer"
    output=$(cmake $fresh --preset "$preset" 2>&1) || {
      missing=$(grep -o 'missing: .*' <<<"$output") && fail "$missing"
      echo "$output" >&2; fail "configuring failed$hint"; }
    surroundings >"$folder/surroundings"
  fi
  # Half-finished lines of ninja's progress only help a person who watches.
  if [ -t 1 ]; then ninja -C "$folder" "$@"; else ninja -C "$folder" --quiet "$@"; fi || fail "the build failed$hint"
}
