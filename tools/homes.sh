# Homes behind address translators, and the internet between them: network namespaces of this machine. A script sources
# it and calls `apart` first. What it starts then is seen by nobody else, and ends with it.

# Why this machine can't do it; nothing if it can.
no_homes() {
  local tool
  [ "$(id -u)" = 0 ] || { echo "only root can make network namespaces"; return; }
  for tool in unshare ip nft; do
    command -v $tool >/dev/null || { echo "the program \"$tool\" is missing"; return; }
  done
  (apart sh -c 'ip link add name x type bridge &&
    echo "table ip x { chain x { type nat hook postrouting priority 100; masquerade; }; }" | nft -f -') >/dev/null 2>&1 ||
    echo "this machine allows no network namespaces with address translators"
}

# apart COMMAND...: runs it where it has this machine's network to itself.
apart() { exec unshare --net --mount --pid --fork --mount-proc --kill-child "$@"; }

# The internet, with a room server at 203.0.113.1.
internet() {
  mkdir -p /run/netns
  mount -t tmpfs none /run/netns
  ip link set lo up
  ip link add name internet type bridge
  ip link set internet up
  connect server 1
}
# connect NAMESPACE NUMBER: to the internet, with the address 203.0.113.NUMBER. Two of them share a local network.
connect() {
  ip netns add "$1"
  ip -n "$1" link set lo up
  ip link add name "to-$1" type veth peer name out netns "$1"
  ip link set "to-$1" master internet up
  ip -n "$1" addr add "203.0.113.$2/24" brd + dev out
  ip -n "$1" link set out up
}
# home NAME NUMBER [symmetric]: a device "NAME" whose translator has the address 203.0.113.NUMBER. A symmetric one gives
# a device another port for each address that it talks to, so nobody reaches it directly.
home() {
  local device=$1 translator=$1-nat
  ip netns add "$device"
  connect "$translator" "$2"
  ip -n "$translator" link add name in type veth peer name eth0 netns "$device"
  ip -n "$translator" addr add "10.0.$2.1/24" dev in
  ip -n "$translator" link set in up
  ip -n "$device" addr add "10.0.$2.2/24" dev eth0
  ip -n "$device" link set eth0 up
  ip -n "$device" link set lo up
  ip -n "$device" route add default via "10.0.$2.1"
  ip netns exec "$translator" sysctl -qw net.ipv4.ip_forward=1
  ip netns exec "$translator" nft -f - <<RULES
table ip home {
  chain leave { type nat hook postrouting priority 100; oifname "out" masquerade ${3:+fully-random}; }
  chain pass { type filter hook forward priority 0; policy drop; ct state established,related accept; iifname "in" accept; }
  chain enter { type filter hook input priority 0; iifname "out" drop; }
}
RULES
}
# move NAME OLD NEW: its provider gives a home another address.
move() {
  ip -n "$1-nat" addr del "203.0.113.$2/24" dev out
  ip -n "$1-nat" addr add "203.0.113.$3/24" dev out
}
