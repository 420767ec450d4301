#pragma once
#include "game/replication/GameplayNetworkingInstantiator.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "tests/support/TestRoom.h"

namespace gearlock {

/// A host and three clients on a bad line, with the real relays and mirrors. The last client joins when it is told to.
struct MirrorRoom : testing::Test {
  static constexpr int kPeers = 4, kNewcomer = 3;

  /// `objects` stand in every peer's scene, which is loaded once the session exists.
  void Open(const std::string& objects, const std::function<void()>& prepare = {}) {
    _scene = R"([ { "template": "Network/GameplayNetworking" }, )" + objects + "]";
    room.AddGames(kPeers, prepare);
    ASSERT_TRUE(room.Host(0));
    Enter(0);
    while (joined < kNewcomer) BringIn();
    OnHost([] { GameplayNetworkingInstantiator::Instance->InstantiateScriptRPC(); });
  }
  void BringIn() {
    ASSERT_TRUE(room.Join(joined, room.Runner(0).SessionName()));
    Enter(joined);
  }

  /// Acts, and waits until the clients know.
  void OnHost(const std::function<void()>& action) {
    room.On(0, action);
    room.StepSeconds(0.5f);
  }
  void OnClients(const std::function<void()>& check) {
    for (int peer = 1; peer < joined; ++peer) {
      SCOPED_TRACE("client " + std::to_string(peer));
      room.On(peer, check);
    }
  }
  template <class Look>
  void ExpectSameEverywhere(Look look) {
    const auto host = room.On(0, look);
    OnClients([&] { EXPECT_EQ(look(), host); });
  }

  template <class T = SceneObject>
  static Ref<T> Named(std::string_view name) {
    const Ref<SceneObject> object = SceneManager::FindByName(name, true);
    return object ? object->FindBelow<T>(true) : nullptr;
  }
  template <class T>
  static int CountOf() {
    return SceneManager::FindAll<T>(true).Count();
  }
  static ProjectileMgrRPC& Relay() { return **ProjectileMgrRPC::Instance; }

  /// What all peers sent meanwhile, in bytes a second for each client: more than a client gets.
  double Traffic(float seconds, const std::function<void()>& play) {
    const uint64_t before = room.network.bytesSent;
    play();
    return static_cast<double>(room.network.bytesSent - before) / seconds / (joined - 1);
  }

  TestRoom room{kBadLine};
  int joined = 0;

 private:
  void Enter(int peer) {
    room.On(peer, [&] { SceneManager::Current().LoadText(_scene); });
    ++joined;
    room.StepSeconds(1);
  }

  std::string _scene;
};

}  // namespace gearlock
