#include <gtest/gtest.h>

#include <set>

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Physics.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/VirtualCamera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/camera/CameraManager.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/combo/VFXComboController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/hud/TankDamageNumber.h"
#include "game/battle/hud/TankDamageNumberManager.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/TankBattleExtension.h"
#include "game/stage/TankHull.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct BattleScreen : testing::Test {
  TankDamageNumberManager& LoadTwoNumbers() {
    game.Load(R"([ { "name": "Numbers", "components": {
      "TankDamageNumberManager": { "poolCount": 2, "template_": "template:Battle/DamageNumber" } } } ])");
    game.StepSeconds(1);
    return game.Get<TankDamageNumberManager>("Numbers");
  }

  TestGame game{WithContent()};
};

TEST_F(BattleScreen, TheBarShowsArmourBeyondHealthAndSurvivesAnEmptyTank) {
  game.Load(R"([ { "template": "UI/Battle/TankHealth", "name": "Bar" } ])");
  const struct {
    int health, armor, maximum;
    float healthFill, armorFill, total;
  } cases[] = {{30, 20, 40, 0.6f, 1, 50}, {10, 10, 40, 0.25f, 0.5f, 40}, {0, 0, 0, 0, 0, 0}};
  for (const auto& each : cases) {
    TankBattleExtension::GetAllyCurrentHealth()->SetValue(each.health);
    TankBattleExtension::GetAllyTankArmor()->SetValue(each.armor);
    TankBattleExtension::GetAllyMaxHealth()->SetValue(each.maximum);
    game.StepSeconds(3);
    EXPECT_FLOAT_EQ(game.Get<Image>("Health").FillAmount(), each.healthFill);
    EXPECT_FLOAT_EQ(game.Get<Image>("Lost").FillAmount(), each.healthFill);
    EXPECT_FLOAT_EQ(game.Get<Image>("Armor").FillAmount(), each.armorFill);
    EXPECT_FLOAT_EQ(game.Get<Rectangle>("Bar").Width(), each.total / 180 * 332 + 128);
  }
  TankBattleExtension::GetAllyMaxHealth()->SetValue(900);
  EXPECT_LT(game.Get<Rectangle>("Bar").Width(), 400) << "it would run under the recipe cards";
}

TEST_F(BattleScreen, QuickDamageNumbersKeepApartAndAReusedOneLivesItsFullTime) {
  TankDamageNumberManager& manager = LoadTwoNumbers();
  const auto numbers = manager.GetObject().FindAllBelow<TankDamageNumber>(true);
  manager.GetDamangedNormal(3);
  manager.GetDamagedWeakness(8);
  EXPECT_FLOAT_EQ(std::abs(numbers[0]->Position().x - numbers[1]->Position().x), 0.28f);
  game.StepSeconds(1);
  manager.GetDamageBurn(1);
  game.StepSeconds(1);
  EXPECT_EQ(numbers[0]->text->GetText(), "1");
  EXPECT_TRUE(numbers[0]->bgBurnDamage->IsActiveAndEnabled());
  EXPECT_FALSE(numbers[0]->bgNormalDamage->IsActiveAndEnabled());
  EXPECT_FALSE(numbers[1]->IsActiveAndEnabled());
}

TEST_F(BattleScreen, AComboClimbsItsLevelsAndBreaksLaterWithABonus) {
  BattleEffectVariable::Get()->AddEffect("Test", "Combo Bonus Time Percentage", 0.5);
  ComboExtension::GetComboCountVariable()->SetValue(9);  // the last battle's
  game.Load(R"([ { "template": "UI/Battle/Combo", "components": { "VFXComboController": {
    "model": { "comboRequirements": [2, 5], "delayCurve": [[0, 2], [10, 2]] } } } } ])");
  const auto shows = [&](const char* name) { return game.Get<SceneObject>(name).IsActiveInHierarchy(); };
  for (int count = 1; count <= 5; ++count) {
    VFXComboController::Instance->ComboAdded();
    game.StepSeconds(3.2f);
    EXPECT_EQ(shows("Counter"), count >= 2);
    EXPECT_EQ(shows("Level1"), count >= 5);
    EXPECT_EQ(shows("Bonus"), count >= 5);
  }
  game.StepSeconds(0.2f);  // past 2 × 1.665
  EXPECT_EQ(ComboExtension::GetComboCountVariable()->Value(), 0);
  EXPECT_FALSE(shows("Counter"));
}

TEST_F(BattleScreen, TheAlarmLastsWhileHealthIsLow) {
  game.Load(R"([ { "template": "Gameplay/BlueprintController" }, { "template": "UI/Battle/Hud" } ])");
  TankBattleExtension::GetAllyMaxHealth()->SetValue(100);
  for (const auto& [health, isOn] : {std::pair{50, false}, {20, true}, {10, true}, {50, false}}) {
    TankBattleExtension::GetAllyCurrentHealth()->SetValue(health);
    game.Step(2);
    EXPECT_EQ(game.Get<SceneObject>("Low health/Glow").IsActiveSelf(), isOn) << health;
  }
}

TEST_F(BattleScreen, TheHullWallsInAFloorOfAnySize) {
  game.Load(R"([ { "template": "Floor/Hull", "components": { "TankHull": { "cells": [5, 9] } } } ])");
  game.Step(2);
  EXPECT_NEAR(Physics::RayCast({1, 1, 26}, Vector3::Right()).point.x, 15, 0.05f);
  EXPECT_NEAR(Physics::RayCast({14, 1, 1}, Vector3::Forward()).point.z, 27, 0.05f);
  EXPECT_TRUE(Physics::RayCast({14, 1, 26}, -Vector3::Up()));
  // Further back the dashboard would hide a hero's head; nearer, the last row could not be entered.
  const float farthest = NavMesh::SamplePosition({7, 0, 27}, 5).position.z;
  EXPECT_GT(farthest, 25);
  EXPECT_LT(farthest, 25.6f);
}

TEST_F(BattleScreen, WhatIsHeldUpInTheTopRowShowsOverTheDashboardInItsPlace) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  for (const Vector2Int size : {Vector2Int(1280, 720), {1024, 768}, {2400, 1080}}) {
    RenderSystem::Current().SetResolution(size.x, size.y, false);
    game.StepSeconds(1);
    const Camera &floor = *Camera::Main(), &topRow = game.Get<Camera>("Top row");
    const Vector3 farEdge = TankHull::Current->Position() + Vector3(9, 0, TankHull::Current->FloorSize().y);
    const Vector3 held = topRow.WorldToScreenPoint(farEdge + Vector3(0, 5, -1.5f));
    EXPECT_LT(Distance(held.XY(), floor.WorldToScreenPoint(farEdge + Vector3(0, 5, -1.5f)).XY()), 1);
    EXPECT_TRUE(topRow.PixelRect().Contains(held.XY()));
    EXPECT_TRUE(topRow.near < held.z && held.z < topRow.far);
    EXPECT_GT(topRow.WorldToScreenPoint(farEdge + Vector3(0, 0, 3)).z, topRow.far) << "the land beyond stays hidden";
  }
}

TEST_F(BattleScreen, TheCameraReturnsToItsTargetBeforeItReports) {
  game.Load(R"([ { "template": "Camera/GameplayCamera" } ])");
  game.Step(2);
  auto& cameras = game.Get<CameraManager>("Cameras");
  cameras.SwitchToStationary();
  game.Get<SceneObject>("Focus").SetPosition({50, 0, 0});
  std::optional<Vector3> reportedAt;
  cameras.RestoreCameraState(true, [&] { reportedAt = game.Get<SceneObject>("Main camera").Position(); });
  game.Step(3);
  EXPECT_FALSE(reportedAt);
  game.Step(5);
  EXPECT_LT(Distance(reportedAt.value(), cameras.GetWorldPositionOnScreenCenter({50, 0, 0})), 0.01f);
  EXPECT_EQ(game.Get<CameraFollow>("Follow").damping, Vector3::One());

  // Heroes who run from room to room keep one return going until the next.
  for (int trip = 0; trip < 2; ++trip) {
    cameras.RestoreCameraState(true);
    game.Step(2);
  }
  game.Step(10);
  cameras.ToggleLensrig(false);
  EXPECT_FALSE(game.Get<SceneObject>("Follow").IsActiveSelf()) << "the view can still be held";
}

}  // namespace
}  // namespace gearlock
