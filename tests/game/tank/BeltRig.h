/*
 * A test fixture that starts one game, pins the settings that would otherwise vary with balance,
 * and builds belts and items from short texts. The constructor body sets the numbers, registers
 * two item definitions, loads the pool and starts counting relayed events. Tests then place belts,
 * put items on them, step the game and read the counters. Calling LayFloor is needed only where
 * items have to land.
 */
#pragma once
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "tests/support/TestFloor.h"

namespace gearlock {

/// Bare belts on a floor with cells of 3 and a speed of one cell a second, whatever the game's balance is.
struct BeltRig : testing::Test {
  BeltRig() {
    rules.gridSize = 3;
    rules.itemResourceFallDuration = 0.5f;
    rules.itemResTossHeight = 0;
    setting.currentConvBeltSpeed->SetValue(1);
    setting.convBeltDefaultSpeed = 1;
    setting.convBeltLowPowerSpeed = 0.1f;
    setting.convBeltDurabilityAfterWarning = 3;
    setting.convMaxPower = setting.convPowerChargeSpeed = 10;
    // With these multipliers at 1, the difficulty setting does not scale the speeds and times set
    // above.
    DifficultySettingData& difficulty = *DifficultySettingExtension::CurrentSetting();
    difficulty.MonsterMovementSpeedMultiplier = difficulty.ConveyorBeltSpeedMultiplier = 1;
    difficulty.IntraTankInteractionTimeMultiplier = 1;

    // Pebble names Boulder as its upgrade, so both are registered together. Each is loaded by
    // group and key, as in "Test/Pebble".
    AssetStore::Current().AddData("Test", R"({
      "Pebble": { "class": "ItemResourceData", "upgradableInto": "Test/Boulder", "TankSpriteName": "Trash" },
      "Boulder": { "class": "ItemResourceData", "_damage": { "_intStaticValue": 7 }, "TankSpriteName": "Trash" } })");
    game.Load(R"([ { "name": "Pool", "components": { "GlobalPool": {} } } ])");
    game.Step();
    // The lambda captures this and counts by name, so only events relayed after this point are
    // included, and those of all belts share one tally.
    GameEventRelayer::OnRelay() += [this](std::string name) { ++raised.GetOrAdd(name); };
  }

  /// For things that land: without a stage every cell is blocked.
  void LayFloor() {
    // The floor comes first because the scene text below refers to "Test/Floor" as a template.
    test_floor::AddFloor();
    game.Load(
        R"([ { "components": { "GameStageManager": {}, "ItemGridPositionManager": {} } }, { "template": "Test/Floor" } ])");
    game.Step(2);
  }

  // Takes one upper-case letter out of N, E, S and W; 'N' loads "Belts/North".
  static Ref<ConnectibleDirection> Side(char letter) {
    const Map<char, std::string> names{{'N', "North"}, {'E', "East"}, {'S', "South"}, {'W', "West"}};
    return LoadData<ConnectibleDirection>("Belts/" + names[letter]);
  }
  /// "WE" takes from the west and gives to the east; "-" stands for no side.
  static ConnectibleState Way(std::string_view sides) {
    // Reads exactly the first two characters, so the text must have at least two. "-E" leaves the
    // inward list empty and adds East to the outward one.
    ConnectibleState state;
    if (sides[0] != '-') state.inwardDirections.Add(Side(sides[0]));
    if (sides[1] != '-') state.outwardDirections.Add(Side(sides[1]));
    return state;
  }
  /// An inactive copy of a template, given by its path or as text.
  Ref<SceneObject> Prepare(std::string_view content, int x, int y) {
    // Text starting with a brace is first registered as a template under a new number, so the
    // first one becomes "Test/1". The assignment inside the call also updates path, which the load
    // below uses; content views the caller's characters and is not affected by it.
    std::string path(content);
    if (content.starts_with("{"))
      AssetStore::Current().AddTemplate(path = fmt::format("Test/{}", ++_templates), content);
    return Copy(AssetStore::Load<SceneObject>(path), {.position = Cell(x, y), .active = false});
  }
  SceneObject& Place(std::string_view content, int x, int y) {
    const Ref<SceneObject> object = Prepare(content, x, y);
    object->SetActive(true);
    return *object;
  }
  PipeAssembler& Belt(int x, int y, std::string_view sides, std::string_view content = kPlain) {
    const Ref<SceneObject> object = Prepare(content, x, y);
    // The sides are set while the copy is still inactive, so the belt already has them when it is
    // activated. The content must hold both a ConnectibleObject and a PipeAssembler, since both
    // are dereferenced here.
    object->Find<ConnectibleObject>()->connectibleState = Way(sides);
    object->SetActive(true);
    return *object->Find<PipeAssembler>();
  }

  static Shared<ItemResourceInstanceData> Pebble() {
    return Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("Test/Pebble"));
  }
  Ref<ItemResourceView> Item(Vector3 position) {
    const auto item = ItemResourceView::FetchPooledResourceItem(Pebble()->initialData);
    // The first callback raises usedUp, which lets a test tell how many of its items were used up.
    // The other two are left empty.
    item->GetData()->SetupEvent([this](Shared<ItemResourceInstanceData>) { ++usedUp; }, {}, {});
    item->SetPosition(position);
    return item;
  }
  Ref<ItemResourceView> ItemOn(PipeAssembler& belt, float offset) {
    // The item starts at the origin, is moved to its offset on the belt, and only then is handed
    // to the belt as its handler.
    const auto item = Item({});
    belt.SetItemPositionOnBelt(item, offset);
    item->AssignItemToHandler(&belt);
    return item;
  }
  // Looks up the tally kept by the constructor's handler under the channel's own name. It covers
  // the whole game, not a single belt.
  int Passes() const { return raised.Get(setting.convEventItemPass->Name()); }

  static constexpr const char* kPlain = R"({ "components": { "ConnectibleObject": {}, "PipeAssembler": {} } })";
  static constexpr const char* kFixed =
      R"({ "components": { "ConnectibleObject": {}, "PipeAssembler": { "isStaticConveyor": true } } })";
  static constexpr const char* kSource =
      R"({ "components": { "ConnectibleObject": { "isPowerSource": true }, "PipeAssembler": { "isStaticConveyor": true } } })";
  static constexpr const char* kConsumer =
      R"({ "components": { "ConnectibleObject": { "isPowerConsumer": true }, "PipeAssembler": { "isStaticConveyor": true } } })";

  Map<std::string, int> raised;  // by the channel's name
  int usedUp = 0;
  // Members are initialised in declaration order, so the game is built before the references below
  // are bound. On destruction the game goes before the counters above it, which its handlers write
  // to.
  TestGame game{WithContent()};
  GlobalConstant& rules = *GlobalConstant::instance();
  BeltSystemManagerSetting& setting = *BeltSystemManagerSetting::Instance();
  BattleEffectVariable& effects = *BattleEffectVariable::Get();

 private:
  int _templates = 0;
};

}  // namespace gearlock
