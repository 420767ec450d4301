/*
 * Checks the observable variables that hold the state of a run: a list of strings, a scene object,
 * a player and two kinds of projectile bank. Listeners append words to one shared string, so a
 * single comparison covers which notices came, how often and in what order. Reading that string
 * empties it, and each expectation therefore speaks only of what happened since the one before.
 * The tests of owned projectiles extend the fixture with two kinds, of which one upgrades into the
 * other.
 */
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/InputController.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct RunStateTest : testing::Test {
  // The exchange hands out the text and leaves an empty string behind.
  std::string Take() { return std::exchange(heard, {}); }
  Callback<void()> Hear(std::string word) {
    // The word is captured by value because the callback outlives this call.
    return [this, word] { heard += word + " "; };
  }

  TestGame game;
  std::string heard;
};

TEST_F(RunStateTest, AListOfStringsNotifiesOfChangesUntilItIsCleared) {
  const auto list = AssetStore::Create<StringsVariable>();
  list->OnChanged += Hear("changed");
  for (const char* value : {"b", "a", "b"}) list->Add(value);
  // Upper and lower case differ, so nothing is removed and nothing is heard. The three notices
  // come from the three additions.
  list->Remove("B");
  EXPECT_EQ(Take(), "changed changed changed ");

  // Of b, a, b the first match goes, which leaves a, b.
  list->Remove("b");
  EXPECT_EQ(list->Values, (List<std::string>{"a", "b"}));
  // Empty drops the values and keeps the listeners, so the next addition is still heard. Clear
  // further down drops both.
  list->Empty();
  list->Add("c");
  EXPECT_EQ(list->Values, List<std::string>{"c"});
  EXPECT_EQ(Take(), "changed changed changed ");

  list->Clear();
  list->Add("d");
  EXPECT_EQ(list->Values, List<std::string>{"d"});
  EXPECT_EQ(Take(), "");
}

TEST_F(RunStateTest, AnObjectVariableNotifiesOnceOfEachRealChange) {
  game.Load(R"([ { "name": "Crate" } ])");
  const Ref<SceneObject> crate = &game.Get<SceneObject>("Crate");
  const auto variable = AssetStore::Create<GameObjectVariable>();
  const Callback<void()> listener = Hear("changed");
  variable->SetOnValueChange(listener);
  // Giving the same listener twice must not make it heard twice.
  variable->SetOnValueChange(listener);
  variable->SetValue(crate);
  variable->SetValue(crate);
  EXPECT_EQ(Take(), "changed ");

  Destroy(crate);
  // The object held is already destroyed and so equals null, which makes this write no change.
  variable->SetValue(nullptr);
  EXPECT_EQ(Take(), "");
}

TEST_F(RunStateTest, APlayerNotifiesOfEveryWriteAndKeepsTheirFirstReader) {
  const auto player = AssetStore::Create<PlayerDataVariable>();
  player->SetId(3);
  // This first reading ties the variable to the input player of id 3, at index 2. The id changes
  // to 1 below, and the same input player is still returned.
  EXPECT_EQ(player->PlayerInput()->PlayerID(), 2);

  player->OnValueChange += Hear("changed");
  // These four calls bring two notices in all, although the character is set to an empty name.
  player->SetUsedCharacter("");
  player->SetPlayerColor(Color::White());
  player->SetUsingMixer(true);
  player->SetId(1);
  EXPECT_EQ(Take(), "changed changed ");
  EXPECT_EQ(player->PlayerInput()->PlayerID(), 2);
}

TEST_F(RunStateTest, AQueueOfLiveProjectilesNotifiesOfAllButClearing) {
  const auto queue = AssetStore::Create<ItemResInstanceDataBankVar>();
  queue->onValueChange += Hear("changed");
  const Ref<ItemResourceData> kind = AssetStore::Create<ItemResourceData>();
  const auto first = Make<ItemResourceInstanceData>(kind), second = Make<ItemResourceInstanceData>(kind);
  queue->CreateNew({first, second});
  // The queue is now first, second, first. Removing by value takes the earliest match and leaves
  // second, first; removing index 0 then leaves first. That makes four notices with CreateNew, and
  // Clear adds none.
  queue->AddNewProjectile(first);
  queue->RemoveProjectile(first);
  queue->RemoveAt(0);
  EXPECT_EQ(queue->Value(), List<Shared<ItemResourceInstanceData>>{first});
  queue->Clear();
  EXPECT_EQ(Take(), "changed changed changed changed ");
}

struct OwnedProjectilesTest : RunStateTest {
  using Kinds = List<Ref<ItemResourceData>>;

  OwnedProjectilesTest() {
    AssetStore& store = AssetStore::Current();
    // Shell has a next step and Bomb has none, which gives the tests a kind that can be upgraded
    // and one that cannot.
    store.AddData(
        "", R"({ "Shell": { "class": "ItemResourceData", "upgradableInto": "Bomb" }, "Bomb": "ItemResourceData" })");
    // The effect and the pop-up event have to be in the store before they are asked for by their
    // getters.
    store.AddData("Game/Variable/Tank Battle", R"({ "Variable_Active_Battle_Effect": "BattleEffectVariable" })");
    store.AddData("Game/EventTrigger/PopUpQueue", R"({ "PopUp_Upgrade_Request": "GameEventItemRes" })");
    shell = AssetStore::Load<ItemResourceData>("Shell");
    bomb = AssetStore::Load<ItemResourceData>("Bomb");

    auto hearKind = [this](std::string word) {
      return [this, word](Ref<ItemResourceData> kind) { heard += word + ":" + kind->Name() + " "; };
    };
    bank->OnAdd += hearKind("add");
    bank->OnRemove += hearKind("remove");
    bank->OnUpgraded += hearKind("upgrade");
    bank->OnChange += Hear("change");
    QueuePopUpExtension::GetPopUpUpgradeEvent()->RegisterOnRaise(hearKind("pop-up"));
  }

  Ref<ItemResDataBankVar> bank = AssetStore::Create<ItemResDataBankVar>();
  Ref<ItemResourceData> shell, bomb;
};

TEST_F(OwnedProjectilesTest, NewOnesAreUpgradedWhileTheEffectHolds) {
  bank->AddNewProjectile(shell);
  EXPECT_EQ(Take(), "add:Shell change ");

  BattleEffectVariable::Get()->AddEffectBool("test", "Projectile Always Upgrade", true);
  bank->AddNewProjectile(shell);
  // The shell goes in as a bomb straight away. The pop-up comes first, and the bank reports an
  // addition, not an upgrade.
  EXPECT_EQ(Take(), "pop-up:Bomb add:Bomb change ");
  bank->AddNewProjectile(bomb);
  // A bomb cannot go further, so it is added as it is and without a pop-up.
  EXPECT_EQ(Take(), "add:Bomb change ");
  EXPECT_EQ(bank->Value(), (Kinds{shell, bomb, bomb}));
}

TEST_F(OwnedProjectilesTest, AnUpgradeReplacesTheFirstOfItsKindOrDoesNothing) {
  // Nothing is held yet, so there is nothing to replace. The bomb below is held but has no next
  // step. CreateNew is silent as well.
  bank->UpgradeProjectile(shell);
  bank->CreateNew({bomb, shell, shell});
  bank->UpgradeProjectile(bomb);
  EXPECT_EQ(Take(), "");

  // Index 1 holds the first shell, and its place in the list is kept: bomb, shell, shell becomes
  // bomb, bomb, shell. Here the pop-up follows the bank's own notices.
  bank->UpgradeProjectile(bank->Value()[1]);
  EXPECT_EQ(Take(), "upgrade:Bomb change pop-up:Bomb ");
  EXPECT_EQ(bank->Value(), (Kinds{bomb, bomb, shell}));
}

TEST_F(OwnedProjectilesTest, RemovingTakesOneAndAlwaysNotifies) {
  bank->CreateNew({shell, shell});
  bank->RemoveProjectile(shell);
  // No bomb is held, yet its removal is announced like a real one.
  bank->RemoveProjectile(bomb);
  EXPECT_EQ(Take(), "remove:Shell change remove:Bomb change ");
  EXPECT_EQ(bank->Value(), Kinds{shell});
}

}  // namespace

}  // namespace gearlock
