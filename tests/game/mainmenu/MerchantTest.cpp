// The real merchants' screens, on a host with a guest who watches.
#include "engine/audio/Audio.h"
#include "engine/ui/Button.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/AssetPath.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/MerchantServices.h"
#include "game/mainmenu/merchant/MerchantShelfViews.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/tanks/ModMerchantController.h"
#include "game/modifier/VariableModifiers.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"
#include "tests/support/Thumbs.h"

namespace gearlock {
namespace {

// Runs the merchants' screens in a room of two games, where device 0 is the host who buys and
// device 1 the guest who watches. A visit is opened on the host, keys are sent to one device, and
// the texts, sounds, coins and shots of both are compared. The small helpers read the registries
// of the game they run in, so in a room they must be called inside room.On. The host starts with
// 100 coins and five shots, and a callback counts the visits that have ended. The last two tests
// check prices on a single game without any screen.
void Own(std::initializer_list<const char*> ids) {
  List<Ref<ItemResourceData>> projectiles;
  for (const char* id : ids) projectiles.Add(ProjectileExtension::GetProjectile(id));
  VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew(projectiles);
}

int Owned() { return VariableGetter::GetCurrentCurrentProjectileBank()->Value().Count(); }
int Coins() { return MoneyRegulator().Current(); }
/// The texts of each offer: its price, "Sale" and "Sold".
std::vector<std::string> Shelf() {
  // One string per offer, in the order in which they are found. Comparing the lists of two devices
  // therefore checks number, order, prices and marks all at once.
  std::vector<std::string> offers;
  for (const auto& offer : SceneManager::FindAll<MerchantOfferView>()) {
    offers.emplace_back();
    for (const Ref<Label>& label : offer->GetObject().FindAllBelow<Label>()) offers.back() += label->GetText() + " ";
  }
  return offers;
}

// Puts the merchants' screens into two bare games, without the menu or a world around them, and
// joins them in one room.
struct MerchantTest : testing::Test {
  MerchantTest() {
    // The function runs in both games, so host and guest get the same objects and the same
    // unlocked shots. LongGone is in the list for a save that names an unknown shot.
    room.AddGames(2, [] {
      for (const char* name :
           {"Input/Prefab_Input_Manager", "Input/Events", "Scene/TransitionController", "UI/Global/Confirmation",
            "Modifier/Loader", "UI/Merchant/Merchants", "Audio/Sound", "Pools/GlobalPool", "UI/QueuePopUp/Notices"})
        Copy(AssetStore::Load<SceneObject>(name));
      SaveGameExtension::GetUnlockedProjectiles()->SetBothViews({"EmberShell", "LongGone"});
    });
    room.Join();
    // Wares, coins and shots are set on the host alone; what the guest shows of them has to come
    // over the session.
    room.On(0, [] {
      NPCData::Get("Tinker")->SellProjectiles = {ProjectileExtension::GetProjectile("IceSpike")};
      MoneyRegulator().SetMoney(100);
      Own({"EmberShell", "IceSpike", "ThornBall", "SparkCell", "EmberShell"});
    });
  }

  void Visit(const char* merchant) {
    // The callback runs when the merchant lets the crew go, so endedVisits tells a closed shelf
    // from a visit that is over.
    room.On(0, [&] { UIMerchantMainController::Instance->Open(merchant, [this] { ++endedVisits; }); });
    room.Step(45);
  }
  void Press(std::initializer_list<const char*> keys, int device = 0) {
    for (const char* key : keys) room.Press(device, KeyByName(key));
  }
  // Chooses what is selected, moves from the refusing answer to the agreeing one and presses it.
  void Confirm() { Press({"Return", "Right", "Return"}); }
  /// A finger is felt on both devices. On the right half of the guest's pause button it also hits the host's "<".
  void TapPauseButton(float share) {
    for (const char* step : {"touch", "lift"}) {
      room.On(1, [&] {
        const Ref<Rectangle> button = SceneManager::FindByName("Corner/Open")->Find<Rectangle>();
        // The point lies at a share of the width and at half the height: with a width of 200, a
        // share of 0.1 is 20 from the left edge. It is turned into screen coordinates because
        // touches are sent in those.
        const Rect area = button->LocalRect();
        Thumbs::Send(step, button->LocalToScreen({area.x + area.width * share, area.Center().y}), 0);
      });
      room.Step(30);
    }
  }
  bool Sees(int device, const char* text) {
    return room.On(device, [&] { return Shows(text); });
  }

  TestRoom room;
  int endedVisits = 0;
};

TEST_F(MerchantTest, NoTapOfAGuestGoesThroughTheStall) {
  room.On(1, [] { Copy(AssetStore::Load<SceneObject>("UI/Pause/Pause")); });
  // First without a stall, to show that the tap really hits the button. Otherwise the checks that
  // nothing opens would prove nothing.
  TapPauseButton(0.1f);
  EXPECT_TRUE(Sees(1, "Leave the crew?"));
  Press({"Escape"}, 1);
  Visit("Tinker");
  // The guest has no way back of its own, because the host decides when to leave.
  const auto hasBack = [&](int device) { return room.On(device, [] { return !!SceneManager::FindByName("Back"); }); };
  for (const bool isAtShelf : {false, true}) {
    if (isAtShelf) Press({"Return"});
    EXPECT_EQ(Sees(1, "Shots aboard"), isAtShelf);
    EXPECT_TRUE(hasBack(0) && !hasBack(1));
    TapPauseButton(0.1f);
    EXPECT_FALSE(Sees(1, "Leave the crew?"));
  }
  // This part of the button lies over the host's "<", so the first tap leaves the shelf and the
  // second asks whether to drive on.
  TapPauseButton(0.9f);
  EXPECT_FALSE(Sees(0, "Shots aboard"));
  TapPauseButton(0.9f);
  EXPECT_TRUE(Sees(0, "Drive on?"));
}

TEST_F(MerchantTest, AGuestWatchesAPurchaseAndCanDoNothing) {
  Visit("Tinker");
  Press({"Return", "Right"});
  Confirm();
  const int coins = room.On(0, Coins);
  EXPECT_LT(coins, 100);
  // Lets the sounds of the purchase die away. The next press is followed by just 5 steps, so that
  // its own sound is still playing when it is checked.
  room.StepSeconds(1);
  room.Press(0, KeyByName("Return"), 5);
  EXPECT_EQ(room.On(0, Owned), 6) << "bought once";
  EXPECT_TRUE(room.On(0, [] { return Audio::Current().IsPlaying("UI Error"); }));
  EXPECT_FALSE(room.On(0, [] { return Audio::Current().IsPlaying("UI Confirm"); })) << "yes and no at once";
  ASSERT_EQ(room.On(0, Shelf).size(), 8u);
  EXPECT_EQ(room.On(1, Shelf), room.On(0, Shelf)) << "of several that look alike the same one is sold";
  EXPECT_TRUE(Sees(1, "x 3"));

  Press({"Escape", "Return"});
  // The guest presses the same keys as a buyer would; its shelf must stay equal to the host's.
  Press({"Return", "Escape"}, 1);
  EXPECT_EQ(room.On(1, Shelf), room.On(0, Shelf));
  EXPECT_TRUE(Sees(1, "Sold"));

  Press({"Escape", "Escape", "Right", "Return"});
  EXPECT_EQ(endedVisits, 1);
  EXPECT_FALSE(Sees(1, "Tinker"));
}

TEST_F(MerchantTest, UpgradesDiscardsAndLiftsACurse) {
  room.On(0, [] {
    // Exactly the sum of the three prices, read before anything changes, so the purse must end at
    // 0 if each service takes its price once.
    MoneyRegulator().SetMoney(UIMerchantUpradeModel().ItemOnSell[1].Price + UIMerchantDiscardModel().Price +
                              UIMerchantRemoveCurseModel().Price);
  });
  // Raised in both games separately, so that the guest has the curse too and its removal there can
  // be checked.
  for (int device : {0, 1}) room.On(device, [] { VariableGetter::GetAddModifierTrigger()->Raise("Tinder"); });
  Visit("Tinker");
  Press({"Down", "Return", "Right"});
  EXPECT_TRUE(Sees(1, "Glacier"));
  Confirm();
  EXPECT_EQ(room.On(0, [] { return VariableGetter::GetCurrentCurrentProjectileBank()->Value()[1]->GetID(); }),
            "Glacier");
  EXPECT_TRUE(room.On(1, [] { return Audio::Current().IsPlaying("Unlock"); }));

  // Five shots less one leaves four, and at four the merchant refuses to take another.
  Press({"Escape", "Down", "Return"});
  Confirm();
  EXPECT_EQ(room.On(0, Owned), 4);
  EXPECT_TRUE(Sees(1, "You need all the shots"));
  EXPECT_FALSE(Sees(1, "Durability")) << "nothing is chosen any more";

  Press({"Escape", "Down", "Return"});
  room.Step(20);
  Confirm();
  EXPECT_TRUE(Sees(0, "No curse"));
  EXPECT_FALSE(room.On(1, [] { return VariableGetter::GetAllyActiveModifier()->IsModifierActive("Tinder"); }));
  EXPECT_EQ(room.On(0, Coins), 0) << "each takes its price, and nobody needs more than that";
  Press({"Escape", "Escape", "Right", "Return"});
  EXPECT_EQ(endedVisits, 1);
}

TEST_F(MerchantTest, WhoCannotPayHearsOnlyTheRefusal) {
  room.On(0, [] {
    MoneyRegulator().SetMoney(0);
    VariableGetter::GetAddModifierTrigger()->Raise("Tinder");
  });
  Visit("Tinker");
  // The names follow the order of the buttons, since Down at the end of a round leads to the next
  // service. They serve just for the messages.
  for (const char* service : {"Buy", "Upgrade", "Discard", "RemoveCurse"}) {
    Press({"Return"});
    room.StepSeconds(1);
    room.Press(0, KeyByName("Return"), 5);
    room.On(0, [&] {
      EXPECT_TRUE(Audio::Current().IsPlaying("UI Error")) << service;
      EXPECT_FALSE(Audio::Current().IsPlaying("UI Confirm")) << service;
    });
    room.Step(30);
    // Closes the refusal, leaves the service and moves on to the next one.
    Press({"Return", "Escape", "Down"});
  }
}

TEST_F(MerchantTest, NobodyLeavesAStallForGoodBySlippingOnAKey) {
  Visit("Tinker");
  Press({"Escape"});
  EXPECT_TRUE(Sees(0, "Drive on?"));
  EXPECT_EQ(endedVisits, 0);
}

TEST_F(MerchantTest, NoStallSellsCoinsForCoins) {
  room.On(0, [] {
    SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Windfall", "Grease"});
    // Asks the model without opening a screen. Both relics are unlocked, so Windfall is missing
    // because it is held back and not because it is unknown.
    const UIMerchantRelicModel shelf(*NPCData::Get("Farthing"), 0);
    const auto isSold = [&](const char* id) {
      return shelf.ItemOnSell.Any([&](const Shared<MerchantOffer>& offer) { return offer->ID == id; });
    };
    EXPECT_TRUE(isSold("Grease"));
    EXPECT_FALSE(isSold("Windfall"));
    EXPECT_EQ(ModMerchantModel(9).ShownItems, List{RelicDatabase::FindModifier("Grease")})
        << "nor does the one at home";
  });
}

TEST_F(MerchantTest, ARelicIsOfferedUntilTheCrewHasIt) {
  const auto hasPlating = [] { return VariableGetter::GetAllyActiveModifier()->IsModifierActive("Plating"); };
  room.On(0, [] { SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Plating", "LongGone"}); });
  Visit("Farthing");
  Press({"Down", "Return"});
  // Counted before the purchase. During the visit both devices keep showing the same shelf; at the
  // next visit the relic that the crew now has is gone, which makes one offer fewer.
  const size_t offers = room.On(0, Shelf).size();
  Confirm();
  EXPECT_TRUE(room.On(0, hasPlating));
  EXPECT_TRUE(room.On(1, hasPlating));
  EXPECT_EQ(room.On(1, Shelf), room.On(0, Shelf));
  Press({"Escape", "Escape", "Right", "Return"});
  Visit("Farthing");
  Press({"Down", "Return"});
  EXPECT_EQ(room.On(1, Shelf).size(), offers - 1);
}

TEST_F(MerchantTest, ACouponCountsAtTheStallThatSellsIt) {
  const auto sales = [] {
    return std::ranges::count_if(Shelf(),
                                 [](const std::string& offer) { return offer.find("Sale") != std::string::npos; });
  };
  room.On(0, [] {
    SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Coupon"});
    NPCData::Get("Farthing")->SellModifier = {RelicDatabase::FindModifier("Coupon")};
  });
  Visit("Farthing");
  Press({"Return"});
  // One offer is on sale at any rate, so after buying the coupon there must be more than one at
  // the same stall, without a new visit.
  EXPECT_EQ(room.On(0, sales), 1);
  Press({"Escape", "Down", "Return"});
  Confirm();
  Press({"Escape", "Up", "Return"});
  EXPECT_GT(room.On(0, sales), 1);
  EXPECT_EQ(room.On(1, Shelf), room.On(0, Shelf));
}

TEST_F(MerchantTest, AMechanicHelpsOnceAndOnlyForMoneyThatIsThere) {
  const auto health = [] { return TankData::GetTankHealth(false)->Value(); };
  room.On(0, [] {
    TankData::GetTankMaxHealth(false)->SetValue(100);
    // Health goes from 10 to 40 by the first service, while 5 coins are too few for the second.
    TankData::GetTankHealth(false)->SetValue(10);
    MoneyRegulator().SetMoney(5);
  });
  Visit("Wrench");
  Press({"Down", "Return"});
  EXPECT_TRUE(Sees(0, "enough coins"));
  Press({"Return", "Up"});
  Confirm();
  room.Step(5);
  EXPECT_FALSE(Sees(1, "Wrench")) << "while the host reads what it was worth";
  Confirm();
  EXPECT_EQ(room.On(0, health), 40);
  EXPECT_EQ(endedVisits, 1);
  EXPECT_FALSE(Sees(1, "Wrench"));

  room.On(0, [] {
    // One point is missing, and the repair would give more than that. The result must stop at the
    // maximum of 100, and the full price is still taken.
    TankData::GetTankHealth(false)->SetValue(99);
    MoneyRegulator().SetMoney(GlobalConstant::instance()->HealPrice);
  });
  Visit("Wrench");
  Press({"Down"});
  Confirm();
  EXPECT_EQ(room.On(0, health), 100) << "never more than whole";
  EXPECT_EQ(room.On(0, Coins), 0);
  // Gives the visit before time to end before the next one opens. With full health the repair must
  // then be turned down.
  room.StepSeconds(1);
  Visit("Wrench");
  Press({"Down", "Return"});
  EXPECT_TRUE(Sees(0, "hasn't a scratch"));
}

TEST_F(MerchantTest, FuseUpgradesOneShotAndCloses) {
  Visit("Fuse");
  EXPECT_TRUE(Sees(1, "Fuse"));
  Confirm();
  room.Step(120);
  for (int device : {0, 1}) EXPECT_FALSE(Sees(device, "Fuse")) << device;
  EXPECT_EQ(endedVisits, 1);
  room.On(0, [] {
    // A shot that has upgradableFrom set is the result of an upgrade. Exactly one such shot among
    // an unchanged five means that it took the place of another.
    const auto isUpgraded = [](const Ref<ItemResourceData>& shot) { return static_cast<bool>(shot->upgradableFrom); };
    EXPECT_EQ(std::ranges::count_if(VariableGetter::GetCurrentCurrentProjectileBank()->Value(), isUpgraded), 1);
    EXPECT_EQ(Owned(), 5);
  });
}

TEST_F(MerchantTest, AGreetingIsOfferedOnlyWhileItsRuleHolds) {
  room.On(0, [] {
    const auto greetings = [](const char* name) { return NPCData::Get(name)->GetAllValidOpeningDialogueID().Count(); };
    // One greeting each that holds without a condition. Every change below then adds or removes
    // one for a single merchant.
    EXPECT_EQ(greetings("Tinker") + greetings("Wrench") + greetings("Fuse"), 3);
    const auto travel = [](const std::string& name) {
      VariableGetter::GetCurrentMission()->SetMissionData(AssetStore::Load<MissionSingle>("Missions/" + name)->Mission);
    };
    travel("Mission_DukesToll");
    EXPECT_EQ(greetings("Tinker"), 2);
    travel("Mission_SeedVault");
    EXPECT_EQ(greetings("Wrench"), 2);
    VariableGetter::GetCurrentBiomeID()->SetValue("desert");
    EXPECT_EQ(greetings("Wrench"), 1) << "she speaks of a job in the woods";
    LoadData<StringsVariable>("Variable/Gamestate/Variable_State_PlaytroughDefeatedTanks")->Values = {"Hive", "Sleet"};
    EXPECT_EQ(greetings("Fuse"), 2);
  });
}

TEST_F(MerchantTest, EachHitchhikerPaysHisFare) {
  room.On(0, [] { Copy(AssetStore::Load<SceneObject>("Story/CutscenePlayer")); });
  // The same scene plays twice, and both times 30 coins are added: 100 to 130, then 130 to 160.
  for (const int coins : {130, 160}) {
    room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Hitchhiker"), {}); });
    room.Step(30);
    Press({"Escape", "Left", "Return"});
    room.Step(90);
    EXPECT_EQ(room.On(0, Coins), coins);
    // Ends the scene, so that the second round starts it afresh.
    room.On(0, [] { CutscenePlayer::instance->StopCutsceneFromRPC(); });
  }
}

TEST_F(MerchantTest, AnEmptyBankAndAStrangerHoldNobodyUp) {
  Visit("Nobody");
  // Nobody of that name exists, so the visit must end at once, or whoever waits for the callback
  // would wait for good.
  EXPECT_EQ(endedVisits, 1);
  room.On(0, [] { Own({}); });
  Visit("Tinker");
  Press({"Down", "Return", "Right", "Return"});
  EXPECT_TRUE(Sees(0, "Nothing to improve"));
  Press({"Escape", "Escape", "Right", "Return"});
  EXPECT_EQ(endedVisits, 2);
}

TEST(MerchantPrices, TheLastUpgradesCostMost) {
  TestGame game(WithContent());
  const int cost = ProjectileExtension::GetProjectile("EmberShell")->GetProjectileUpgradePrice();
  Own({"EmberShell", "EmberShell"});
  // Two shots that can be improved make it 15 cheaper than the base price, one among three Trash
  // makes it 33 dearer: the fewer are left, the more each costs.
  EXPECT_EQ(UIMerchantUpradeModel().ItemOnSell[0].Price, cost - 15);
  Own({"EmberShell", "Trash", "Trash", "Trash"});
  EXPECT_EQ(UIMerchantUpradeModel().ItemOnSell[0].Price, cost + 33);
}

TEST(MerchantPrices, OnlyShotsThatThePlayersKnowAreSoldAndCheaperInASale) {
  TestGame game(WithContent());
  SaveGameExtension::GetUnlockedProjectiles()->SetBothViews({"EmberShell", "IceSpike", "Snowball"});
  MoneyRegulator().SetMoney(1000);
  UIMerchantBuyModel shelf(*NPCData::Get("Tinker"), 0);
  const auto isCheaper = [](const Shared<MerchantOffer>& offer) { return offer->FinalPrice < offer->Price; };
  // Opening a shelf sets the discount again. Nine times in a row must still leave a single offer
  // on sale, not one more each time.
  for (int look = 0; look < 9; ++look) shelf.SetDiscount();
  EXPECT_EQ(std::ranges::count_if(shelf.ItemOnSell, isCheaper), 1) << "however often it is opened";

  BattleEffectVariable::Get()->AddEffectBool("relic", "Merchant Always Discount", true);
  shelf.SetDiscount();
  // With the effect on, every visible offer is cheaper and can be bought with the 1000 coins.
  // Hidden ones keep their price, and Buy must leave them unsold.
  for (const auto& offer : shelf.ItemOnSell) {
    shelf.Buy(offer);
    EXPECT_EQ(isCheaper(offer), !offer->Hidden) << offer->ID;
    EXPECT_EQ(offer->Sold, !offer->Hidden) << offer->ID;
  }
}

}  // namespace
}  // namespace gearlock
