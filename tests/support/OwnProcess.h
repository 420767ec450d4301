#pragma once
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>
#include <string>

/// An object that lives in a process of its own. That is a copy of this one, so orders can be plain functions.
///
///   OwnProcess<Counter> counter(3);
///   counter.Ask([](Counter& there, const std::string&) { return std::to_string(there.value); });
template <class Resident>
class OwnProcess {
 public:
  using Order = std::string (*)(Resident&, const std::string& words);

  explicit OwnProcess(auto... arguments) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0 || (_process = fork()) < 0)
      throw std::runtime_error("no process could be started");
    _line = ends[_process == 0];
    close(ends[_process != 0]);
    if (_process == 0) Serve(arguments...);
  }
  OwnProcess(const OwnProcess&) = delete;
  ~OwnProcess() {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
    close(_line);
  }

  /// Returns at once, so that several processes work side by side. Each order has one answer.
  void Tell(Order order, const std::string& words = {}) {
    Write(&order, sizeof order);
    WriteText(words);
  }
  std::string Answer() {
    size_t length;
    Read(&length, sizeof length);
    std::string text(length, '\0');
    Read(text.data(), length);
    return text;
  }
  std::string Ask(Order order, const std::string& words = {}) {
    Tell(order, words);
    return Answer();
  }

 private:
  [[noreturn]] void Serve(auto... arguments) {
    try {
      auto& resident = *new Resident(arguments...);
      for (Order order;;) {
        Read(&order, sizeof order);
        WriteText(order(resident, Answer()));
      }
    } catch (const std::exception& error) {
      std::fprintf(stderr, "process %d: %s\n", getpid(), error.what());
    }
    _exit(1);
  }
  void WriteText(const std::string& text) {
    const size_t length = text.size();
    Write(&length, sizeof length);
    Write(text.data(), length);
  }
  void Write(const void* bytes, size_t count) { Expect(count, send(_line, bytes, count, MSG_NOSIGNAL)); }
  void Read(void* bytes, size_t count) {
    if (count > 0) Expect(count, recv(_line, bytes, count, MSG_WAITALL));
  }
  static void Expect(size_t count, ssize_t done) {
    if (done != static_cast<ssize_t>(count)) throw std::runtime_error("the other process has ended");
  }

  pid_t _process = 0;
  int _line = -1;
};
