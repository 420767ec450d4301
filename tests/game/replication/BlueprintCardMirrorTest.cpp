#include <set>

#include "engine/animation/Animator.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/replication/mirrors/BlueprintItemViewNetwork.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileBlueprintView.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/game/replication/MirrorRoom.h"

namespace gearlock {
namespace {

struct BlueprintCardMirrorTest : MirrorRoom {
  void SetUp() override {
    Open(R"({ "template": "Gameplay/BlueprintController" }, { "template": "UI/Battle/Hud", "name": "Hud" })",
         [] { GlobalConstant::instance()->maxItemOnQueue = 3; });
    OnHost([] {
      const auto blueprints = SceneManager::FindFirst<ProjectileBlueprintController>();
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
  static List<Ref<ProjectileBlueprintItemView>> CardsOnScreen() {
    return Named("Hud")->FindAllBelow<ProjectileBlueprintItemView>();
  }

  /// Place, pictures and colours of each card.
  static std::multiset<std::string> Cards() {
    std::multiset<std::string> seen;
    for (const auto& card : CardsOnScreen()) {
      std::string look = fmt::format("{:.0f} {:.0f} outline {:.2f}", card->Position().x, card->Position().y,
                                     card->atlasPicker->GetImage()->OwnMaterial()->GetColor("_OutlineColor").r);
      for (const auto& image : card->GetObject().FindAllBelow<Image>()) {
        const Color tint = image->GetColor();
        look +=
            fmt::format(", {} {:.2f} {:.2f}", image->GetSprite() ? image->GetSprite()->Name() : "-", tint.g, tint.a);
      }
      seen.insert(look);
    }
    return seen;
  }
  /// Waits for a card of a client to play a state.
  Ref<ProjectileBlueprintItemView> AwaitState(const std::string& state, int layer = 0) {
    Ref<ProjectileBlueprintItemView> found;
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

  const Vector3 place = room.On(0, [] {
    const Vector3 middle = CardsOnScreen()[1]->Position();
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
  room.On(2, [] { SceneManager::FindFirst<BlueprintItemViewNetwork>()->RpcSetTriggerAnim("fail"); });
  EXPECT_FALSE(AwaitState("failing"));
  room.On(0, [] { CardsOnScreen()[0]->FailAnimation(); });
  EXPECT_TRUE(AwaitState("failing"));
}

}  // namespace
}  // namespace gearlock
