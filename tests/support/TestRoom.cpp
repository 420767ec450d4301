/*
 * Brings several games into one room through their matchmakers: each attempt is started inside its
 * own game, and Await then steps all games together until it has ended or 15 s have passed.
 */
#include "tests/support/TestRoom.h"

using namespace gearlock;

void TestRoom::AddGames(int count, const std::function<void()>& prepare) {
  const auto prepareWithMatchmaker = [&] {
    if (prepare) prepare();
    if (!Matchmaker::Instance) Copy(AssetStore::Load<SceneObject>("Session/Matchmaker"));
  };
  // Count() is taken before the new games exist, so a second call goes on with fresh seeds: three
  // games get 2, 3 and 4, the next one 5.
  TestSession::AddGames(count, prepareWithMatchmaker, WithContent(static_cast<uint64_t>(Count()) + 1));
  Step();
}

Matchmaker& TestRoom::Keeper(int game) {
  return *On(game, [] { return Matchmaker::Instance.Get(); });
}

void TestRoom::Join() {
  for (int game = 0; game < Count(); game++)
    if (!(game == 0 ? Host(0) : Join(game, Keeper(0).RoomCode())))
      throw std::runtime_error("game " + std::to_string(game) + " could not join");
  Step(30);
}

bool TestRoom::Host(int game, bool isPublic) {
  On(game, [&] { Keeper(game).TryCreateRoom(isPublic); });
  return Await(game);
}

bool TestRoom::Join(int game, const std::string& code) {
  On(game, [&] {
    Keeper(game).SetRoomCode(code);
    Keeper(game).TryConnectShared(code.empty(), false, true);
  });
  return Await(game);
}

bool TestRoom::Await(int game) {
  StepUntil([&] { return !Keeper(game).IsCreatingRoom(); }, 15);
  return Keeper(game).IsRoomCreated();
}
