/*
 * Runs a room of games that holds a projectile blueprint controller and a battle HUD, and checks
 * that clients show the host's cards, queues and card animations. `SetUp` stocks the blueprints
 * and fills the queue on the host. The tests then recycle scrap there and compare what the peers
 * see, twice with a peer that joins later. `Recycle` and `Recipe` work on whichever game is
 * current, so they must run inside `OnHost` or `room.On`.
 */
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/replication/mirrors/BlueprintItemViewNetwork.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileBlueprintView.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/game/replication/MirrorRoom.h"
#include "tests/game/replication/Sights.h"

namespace gearlock {
namespace {

struct BlueprintCardMirrorTest : MirrorRoom {
  void SetUp() override {
    Open(R"({ "template": "Gameplay/BlueprintController" }, { "template": "UI/Battle/Hud", "name": "Hud" })",
         [] { GlobalConstant::instance()->maxItemOnQueue = 3; });
    OnHost([] {
      const auto blueprints = SceneManager::FindFirst<ProjectileBlueprintController>();
      // Four blueprints go into the stock while the queue takes three, so one is left to replace a
      // card that is used up.
      for (const std::string name : {"EmberShell", "IceSpike", "ThornBall", "SparkCell"})
        blueprints->AddItemToStock(
            Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("Game/Projectiles/" + name)));
      blueprints->SetFillItem();
    });
    room.StepSeconds(1);
  }

  static void Recycle(int type) {
    AssetStore::Load<ScrapColorQueue>("Game/Variable/Tank Battle/ProjectileScrapSet_OnQueue")->AddItem({type});
  }
  static List<int> Recipe(int card) {
    return ProjectileBlueprintController::blueprintOnQueueSet()->Items()[card]->recipe;
  }
  /// Waits for a card of a client to play a state.
  Ref<ProjectileBlueprintItemView> AwaitState(const std::string& state, int layer = 0) {
    Ref<ProjectileBlueprintItemView> found;
    // Looks at peer 1 alone, after each step, for up to a second. The result is null if no card
    // got there, so a test that expects no animation watches for the whole second.
    room.StepUntil(
        [&] {
          for (const auto& card : room.On(1, CardsOnScreen))
            if (card->Animator()->StateName(layer) == state) found = card;
          return static_cast<bool>(found);
        },
        1);
    return found;
  }
};

TEST_F(BlueprintCardMirrorTest, EveryPeerSeesTheHostsCardsFillAndBeReplaced) {
  ASSERT_EQ(room.On(0, Cards).size(), 3);
  ExpectSameEverywhere(Cards);
  const auto idle = room.On(0, Cards);

  room.On(0, [] { Recycle(Recipe(1)[0]); });
  EXPECT_TRUE(AwaitState("filled", 1));
  BringIn();
  EXPECT_NE(room.On(0, Cards), idle);
  ExpectSameEverywhere(Cards);

  room.network.conditions.loss = 0;  // a message that comes twice as late finds the cards in their places
  const Vector3 place = room.On(0, [] {
    const Vector3 middle = CardsOnScreen()[1]->Position();
    // The first piece of this recipe went in above, so this one completes the middle card. Its
    // position is read before, while the card is still in the strip.
    Recycle(Recipe(1)[1]);
    return middle;
  });
  const auto consumed = AwaitState("consumed");
  ASSERT_TRUE(consumed);
  room.Step(10);
  EXPECT_LT(Distance(consumed->Position(), place), 0.5f);  // although the host's card has left the strip
  EXPECT_TRUE(AwaitState("moving"));
  room.StepSeconds(2);
  EXPECT_EQ(room.On(0, Cards).size(), 3);
  ExpectSameEverywhere(Cards);
}

TEST_F(BlueprintCardMirrorTest, OnlyTheHostsTriggersPlay) {
  // Called on a client, this must not reach the cards of peer 1. The same trigger from the host
  // then shows that the silence was no accident.
  room.On(2, [] { SceneManager::FindFirst<BlueprintItemViewNetwork>()->RpcSetTriggerAnim("fail"); });
  EXPECT_FALSE(AwaitState("failing"));
  room.On(0, [] { CardsOnScreen()[0]->FailAnimation(); });
  EXPECT_TRUE(AwaitState("failing"));
}

TEST_F(BlueprintCardMirrorTest, EveryPeerKnowsTheHostsQueuesANewcomerToo) {
  // The rounds complete cards 0, 1, 2, 0 and 1, so each place in the queue is refilled at least
  // once.
  for (int made = 0; made < 5; ++made) {
    OnHost([&] {
      for (const int type : Recipe(made % 3)) Recycle(type);
    });
    ExpectSameEverywhere(Queues);
  }
  OnHost([] { Recycle(Recipe(0)[0]); });
  BringIn();
  EXPECT_NE(room.On(0, Queues).find("scrap"), std::string::npos);
  ExpectSameEverywhere(Queues);
}

TEST_F(BlueprintCardMirrorTest, ABlueprintThatTheHostNamesEntersAQueueWithRoomOnly) {
  const auto count = [] { return ProjectileBlueprintController::blueprintOnQueueSet()->Items().Count(); };
  // Peer 1 alone gets room for two more. If the client's call or the unknown id counted as well,
  // it would end with five cards instead of 3 + 1 = 4.
  room.On(1, [] { GlobalConstant::instance()->maxItemOnQueue = 5; });
  room.On(2, [] { GameplayPlayerCharacterRPC::instance->RPCSetBlueprintDataToClient("IceSpike"); });
  OnHost([] {
    for (const char* id : {"../Nothing", "IceSpike"})
      GameplayPlayerCharacterRPC::instance->RPCSetBlueprintDataToClient(id);
  });
  for (int peer = 0; peer < kNewcomer; ++peer) EXPECT_EQ(room.On(peer, count), peer == 1 ? 4 : 3);
}

}  // namespace
}  // namespace gearlock
