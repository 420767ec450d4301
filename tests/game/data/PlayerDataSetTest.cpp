/*
 * Checks the set of players who have joined: how joining and quitting reach the input seats, and
 * whose buttons and axes its queries hear. Players come from the content by ids that start at 1,
 * while input seats are counted from 0. The input tests create a virtual gamepad, seat two
 * players, and step the game after a change on the pad so that the input is read.
 */
#include "engine/input/Input.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/ui/InputModule.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct PlayerDataSetTest : testing::Test {
  /// Two players join; the second holds the gamepad.
  void SeatTwo() {
    for (int id : {1, 2}) players->Add(VariableGetter::GetPlayerData(id));
    game.Load(R"([ { "name": "Events", "components": { "InputModule": {} } } ])");
    game.Step();
    // A joystick must already be there to be handed over, so a test creates its VirtualGamepad
    // before it calls SeatTwo.
    Seat(2).AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  }
  // Player 2, for example, sits at index 1.
  static InputPlayer& Seat(int id) { return *Input::Current().GetPlayer(id - 1); }

  // Members are built in order of declaration, so the game is up before the set is created as an
  // asset.
  TestGame game{WithContent()};
  Ref<PlayerDataSet> players = AssetStore::Create<PlayerDataSet>();
};

TEST_F(PlayerDataSetTest, JoiningAndQuittingSetThePlayingFlagAndAlwaysNotify) {
  std::string heard;
  players->OnPlayerJoin += [&](Ref<PlayerDataVariable> player) { heard += fmt::format("+{}", player->id()); };
  players->OnPlayerQuit += [&](Ref<PlayerDataVariable> player) { heard += fmt::format("-{}", player->id()); };
  // Player 2 joins twice and is announced twice, but counts once.
  for (int id : {1, 2, 3, 2}) players->Add(VariableGetter::GetPlayerData(id));
  // Player 4 never joined, and the quitting is announced all the same.
  players->Remove(VariableGetter::GetPlayerData(4));
  EXPECT_EQ(players->ActivePlayerCount(), 3);
  EXPECT_TRUE(players->IsExist(3) && Seat(3).IsPlaying());
  EXPECT_FALSE(players->IsExist(4) || Seat(4).IsPlaying());

  players->Remove(VariableGetter::GetPlayerData(2));
  EXPECT_FALSE(Seat(2).IsPlaying());
  // This flag is raised behind the set's back. Clean lowers it too, without a notice for player 4,
  // and lets the members quit from the last to the first: 3, then 1.
  Seat(4).SetPlaying(true);
  players->Clean();
  EXPECT_EQ(heard, "+1+2+3+2-4-2-3-1");
  for (int id = 1; id <= 4; ++id) EXPECT_FALSE(Seat(id).IsPlaying()) << id;
}

TEST_F(PlayerDataSetTest, AnybodysButtonCountsUnlessOnlyOneIsHeardOrAControllerIsMissing) {
  VirtualGamepad pad;
  SeatTwo();
  EXPECT_FALSE(players->IsAnyButtonDown(InputButtons::Pause));
  pad.SetButton("start", true);
  game.Step();
  EXPECT_TRUE(players->IsAnyButtonDown(InputButtons::Pause));
  EXPECT_TRUE(players->IsAnyButtonDown(Input::Current().Setup().ActionId("Pause")));
  // After one more step the button is still held but no longer newly down.
  game.Step();
  EXPECT_FALSE(players->IsAnyButtonDown(InputButtons::Pause));
  EXPECT_TRUE(players->IsAnyButtonPressed(InputButtons::Pause));

  PauseExtension::GetIsControllerDisconnectedVariable()->SetValue(true);
  EXPECT_FALSE(players->IsAnyButtonPressed(InputButtons::Pause));
  PauseExtension::GetIsControllerDisconnectedVariable()->SetValue(false);

  // Now only the first player is heard, and the pad belongs to the second. Once player 1 leaves,
  // player 2 becomes the first.
  game.Get<InputModule>("Events").SetReadsAllPlayers(false);
  EXPECT_FALSE(players->IsAnyButtonPressed(InputButtons::Pause));
  players->Remove(VariableGetter::GetPlayerData(1));
  EXPECT_TRUE(players->IsAnyButtonPressed(InputButtons::Pause)) << "the first of those who are left";
}

TEST_F(PlayerDataSetTest, AnAxisRangeIncludesBothEnds) {
  VirtualGamepad pad;
  SeatTwo();
  pad.SetButton("dpright", true);
  game.Step();
  // The pad's right direction gives exactly 1, which is the upper end of this range and the lower
  // end of the next. The third range stops at 0.9 and misses it.
  EXPECT_TRUE(players->GetAxisValue(InputButtons::Horizontal, {0.5f, 1}));
  EXPECT_TRUE(players->GetAxisValue(Input::Current().Setup().ActionId("Horizontal"), {1, 2}));
  EXPECT_FALSE(players->GetAxisValue(InputButtons::Horizontal, {0.3f, 0.9f}));
}

}  // namespace

}  // namespace gearlock
