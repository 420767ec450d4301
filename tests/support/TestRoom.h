#pragma once
#include "game/session/matchmaking/Matchmaker.h"
#include "tests/support/TestSession.h"

/// Games with the real content and its matchmaker, which meet in a private room. The first is the host's, and the game
/// with index n is player n + 1.
///
///   TestRoom room;
///   room.AddGames(3, [] { engine::AssetStore::Current().AddTemplate(…); });
///   room.Join();
///   room.On(1, [&] { gearlock::Matchmaker::Instance->BroadcastSelectedData(1); });
class TestRoom : public TestSession {
 public:
  using TestSession::TestSession;

  /// Each gets a matchmaker after `prepare`, unless that has brought one.
  void AddGames(int count, const std::function<void()>& prepare = {});
  /// The first game creates the room, then the others join by its code, one after the other.
  void Join();
  // These return when the attempt has ended, and tell whether it worked.
  bool Host(int game, bool isPublic = false);
  bool Join(int game, const std::string& code);
  /// Until a game's attempt to host or to join has ended.
  bool Await(int game);

  gearlock::Matchmaker& Keeper(int game);
  engine::NetworkRunner& Runner(int game) { return *Keeper(game).Runner(); }
  bool HasRunner(int game) { return static_cast<bool>(Keeper(game).Runner()); }
};
