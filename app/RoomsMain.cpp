// The room server: friends who are not under one roof meet through it.
#include <fmt/format.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <string_view>

#include "engine/net/rooms/RoomServer.h"
#include "engine/net/rooms/UdpSocket.h"

namespace {

constexpr char kHelp[] = R"(Usage: gearlock-rooms [OPTION]...
Lets players of Gearlock find each other's rooms over the internet, and carries what they send where no direct way
leads. It needs a public address and one open UDP port, keeps nothing on disk, and can't read what it carries. Each
minute it prints how much it has to do.

  --port N         the UDP port (default 47300)
  --traffic MBIT   the most that it may send, in megabits a second (default 100, enough for about a hundred crews)
  --help           print this text and end

Ends with 1 when it can't work, and with 2 when an option is wrong.
)";

constexpr double kMegabit = 1e6 / 8;  // bytes

[[noreturn]] void Fail(int code, std::string_view reason) {
  fmt::print(stderr, "gearlock-rooms: {}\n", reason);
  std::exit(code);
}

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

void PrintFigures(const engine::rooms::RoomServer::Figures& now, const engine::rooms::RoomServer::Figures& before,
                  double seconds) {
  fmt::print("rooms {}, guests {}, {:.2f} Mbit/s, {:.0f} datagrams/s, dropped {}\n", now.rooms, now.guests,
             double(now.bytes - before.bytes) / kMegabit / seconds, double(now.datagrams - before.datagrams) / seconds,
             now.dropped - before.dropped);
  std::fflush(stdout);
}

}  // namespace

int main(int argc, char** argv) {
  int port = engine::rooms::UsualPort, megabits = 100;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    if (name == "--help" || name == "-h") {
      fmt::print("{}", kHelp);
      return 0;
    }
    if (name != "--port" && name != "--traffic") Fail(2, fmt::format("unknown option {} (see --help)", name));
    const int most = name == "--port" ? 65'535 : 1'000'000;
    int& number = name == "--port" ? port : megabits;
    const std::string_view text = i + 1 < argc ? argv[++i] : "";
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 1 || number > most)
      Fail(2, fmt::format("{} needs a number from 1 to {}", name, most));
  }

  engine::rooms::UdpSocket socket(static_cast<uint16_t>(port));
  if (!socket.IsOpen()) Fail(1, fmt::format("can't use UDP port {}: {}", port, std::strerror(errno)));
  socket.KeepRefused();
  engine::rooms::RoomServer server(
      [&](const engine::rooms::Address& to, std::span<const uint8_t> datagram) { socket.Send(to, datagram); },
      megabits * kMegabit);
  fmt::print("Waiting for players on UDP port {}.\n", port);
  std::fflush(stdout);

  double forgotAt = Now(), printedAt = forgotAt;
  engine::rooms::RoomServer::Figures printed;
  while (true) {
    socket.Wait(1000);
    engine::rooms::Address from;
    std::span<const uint8_t> datagram;
    double now = Now();
    // A flood must not keep the server from the rest of its work.
    for (; now - forgotAt < 1 && !(datagram = socket.Receive(from)).empty(); now = Now())
      server.Receive(now, from, datagram);
    for (int i = 0; i < 1000 && !(datagram = socket.ReceiveRefused(from)).empty(); ++i)
      server.HearRefusal(now, from, datagram);
    if (now - forgotAt >= 1) server.ForgetTheSilent(forgotAt = now);
    if (now - printedAt >= 60) {
      PrintFigures(server.Now(), printed, now - printedAt);
      printed = server.Now();
      printedAt = now;
    }
  }
}
