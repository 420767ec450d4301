#include "game/rewards/treasure/UITreasureView.h"

#include "engine/animation/Animator.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/Completion.h"
#include "game/data/definitions/BiomeVariable.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ResultScreenExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/gains/GenericObjectGainView.h"
#include "game/rewards/gains/UIPieceProgressView.h"
#include "game/rewards/treasure/TreasureCards.h"
#include "game/rewards/treasure/UITreasureProgressionView.h"

namespace gearlock {

namespace {

const Color kGold{242 / 255.0f, 193 / 255.0f, 78 / 255.0f, 1};  // the palette's brass

/// The databases name things by text ids.
std::string Localised(const std::string& name) { return GameTextManager::GetTextOr(name, name); }

GainStepEvents MapSteps() {
  using Steps = ResultScreenExtension;
  return {Steps::GetMapPieceSceneStartEvent(), Steps::GetMapPieceStartEvent(), Steps::GetMapPieceInEvent(),
          Steps::GetMapCompleteStartEvent(),   Steps::GetMapCompleteInEvent(), Steps::GetMapPieceSceneEndEvent()};
}

bool Completes(const TreasureReward& piece, const TreasureReward& whole) {
  return (piece.Type() == ETrasureType::MapPiece && whole.Type() == ETrasureType::Biome) ||
         (piece.Type() == ETrasureType::EnginePiece && whole.Type() == ETrasureType::Engine);
}

std::string UseOfMap(const BiomeData& biome) {
  return FormatPattern(GameTextManager::GetText("treasure-map-use"), Localised(biome.BiomeName));
}
std::string UseOfEngine(const EngineData& engine) {
  return FormatPattern(GameTextManager::GetText("treasure-engine-use"), Localised(engine.Name()));
}

/// None for what is unknown or has no card.
std::optional<TreasureLook> LookOf(const TreasureReward& reward) {
  const std::string& id = reward.Name();
  switch (reward.Type()) {
    case ETrasureType::Projectile:
      if (const Ref<ItemResourceData> shot = VariableGetter::GetProjectileDatabase()->Get(id))
        return TreasureLook{"treasure-shot", "Atlas_Bullet_Inside", shot->TankSpriteName, shot->GetName(),
                            shot->GetDescription()};
      return {};
    case ETrasureType::Relic:
      if (const Ref<ModifierData> relic = ModifierExtension::GetModifier(id))
        return TreasureLook{"treasure-relic", "Atlas_Modifier", relic->iconName, relic->ModifierName(),
                            relic->ModifierDescription()};
      return {};
    case ETrasureType::MapPattern: {
      std::string name = GameTextManager::GetText("landmark-" + id);  // as in the middle of a sentence
      if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
      return TreasureLook{"treasure-landmark", "Atlas_Landmark", id, name,
                          GameTextManager::GetText("treasure-landmark-use")};
    }
    case ETrasureType::MapPiece: {
      const BiomeData* biome = nullptr;
      const MapPieceData* piece = nullptr;
      MapPieceDatabase::Get()->GetMapPieceData(id, biome, piece);
      if (!piece) return {};
      return TreasureLook{"treasure-map-piece",        "Atlas_Reward",   "Sprite_Map_Piece",
                          Localised(piece->PieceName), UseOfMap(*biome), UITreasureModel::GetUnlockedMapPiece(*biome),
                          biome->MapPieces.Count()};
    }
    case ETrasureType::EnginePiece: {
      const EngineData* engine = nullptr;
      const EnginePartData* part = nullptr;
      EngineDatabase::Get()->GetEnginePieceData(id, engine, part);
      if (!part) return {};
      return TreasureLook{"treasure-engine-part", "Atlas_Reward",
                          "Sprite_Engine-Piece",  Localised(part->PartName),
                          UseOfEngine(*engine),   UITreasureModel::GetUnlockedEnginePiece(*engine),
                          engine->Parts.Count()};
    }
    default:
      return {};
  }
}

/// Those from `next` on up to one that makes something whole, which stands alone. Moves `next` there.
List<TreasureLook> SmallOnes(const List<TreasureReward>& rewards, int& next) {
  List<TreasureLook> looks;
  for (; next < rewards.Count(); ++next) {
    const bool isWhole = rewards[next].Type() == ETrasureType::Biome ||
                         (next + 1 < rewards.Count() && Completes(rewards[next], rewards[next + 1]));
    if (isWhole) break;
    if (const auto look = LookOf(rewards[next])) looks.Add(*look);
  }
  return looks;
}

/// As few as can be, and equally full. Pieces, which wait for more of their kind, come before what is new from now on.
List<List<TreasureLook>> PagesOf(List<TreasureLook> looks) {
  std::ranges::stable_partition(looks, [](const TreasureLook& look) { return look.total > 0; });
  const int pages = (looks.Count() + TreasureCards::kMost - 1) / TreasureCards::kMost;
  List<List<TreasureLook>> filled;
  for (int i = 0; i < looks.Count(); ++i) {
    if (i * pages / looks.Count() == filled.Count()) filled.Add({});
    filled.Last().Add(looks[i]);
  }
  return filled;
}

}  // namespace

DESCRIBE(UITreasureView) {
  FIELDS(_progressionView, _completeRewardImage, _targetText, _containerTargetPiece, _genericObjectGainView,
         _pieceProgressView, _cards, _treasureAnimator, _treasureAnimationName, _treasureOpeningDelay,
         _treasureOpeningAnimationTime);
  REQUIRED(_progressionView, _completeRewardImage, _targetText, _containerTargetPiece, _genericObjectGainView,
           _pieceProgressView, _cards, _treasureAnimator);
}

void UITreasureView::Init(Shared<UITreasureModel> model) {
  _progressionView->Bind(model);
  Bind(model);
}

void UITreasureView::Activate() {
  _progressionView->Deactivate();
  _genericObjectGainView->Deactivate();
  _containerTargetPiece->SetActive(false);
  _treasureAnimator->SetActive(false);
  _cards->SetActive(false);
  BaseView::Activate();
}

void UITreasureView::ResetTreasure() {
  _genericObjectGainView->Hide();
  _containerTargetPiece->SetActive(false);
}

void UITreasureView::AnimateProgression(Callback<void()> onFinished, bool cut) {
  _genericObjectGainView->Deactivate();
  _progressionView->Activate();
  _progressionView->Animate({this,
                             [this, onFinished] {
                               _progressionView->Deactivate();
                               onFinished();
                             }},
                            cut);
}

void UITreasureView::AnimateUnlockTreasure(Callback<void()> onFinished, bool showChestTreasure) {
  ResetTreasure();
  _genericObjectGainView->Activate();
  StartRoutine(IEShowTreasureUnlock(onFinished, showChestTreasure));
}

Routine UITreasureView::IEShowTreasureUnlock(Callback<void()> onFinished, bool showChest) {
  const List<TreasureReward> rewards = Model() ? Model()->ObtainedReward : List<TreasureReward>();
  if (showChest && Model()) co_await IEAnimateShowTreasure();
  _treasureAnimator->SetActive(false);
  for (int i = 0; i < rewards.Count(); ++i) {
    int next = i;
    const List<TreasureLook> together = SmallOnes(rewards, next);
    ResetTreasure();
    if (together.Count() > 1 || (!together.IsEmpty() && rewards[i].Type() == ETrasureType::Relic)) {
      for (const List<TreasureLook>& page : PagesOf(together)) co_await _cards->Show(page);
      i = next - 1;
      continue;
    }
    const TreasureReward reward = rewards[i];
    const bool completes = i + 1 < rewards.Count() && Completes(reward, rewards[i + 1]);
    const Completion shown;
    ShowReward(reward, completes ? rewards[++i].Name() : "", shown.Report());
    if (!shown.IsDone()) UIStaticFunction::OnButtonConfirm();
    co_await shown;
  }
  onFinished();
}

Routine UITreasureView::IEAnimateShowTreasure() {
  _treasureAnimator->SetActive(true);
  const float opens = Time::Now() + _treasureOpeningDelay;
  co_await Until(MenuInput::SecondsOrPress(_treasureOpeningDelay));
  if (Time::Now() < opens) co_return;  // one press is enough for the whole chest
  _treasureAnimator->SetBool(_treasureAnimationName, true);
  co_await Until(MenuInput::SecondsOrPress(_treasureOpeningAnimationTime));
}

void UITreasureView::ShowReward(const TreasureReward& reward, const std::string& completedId,
                                Callback<void()> onFinished) {
  switch (reward.Type()) {
    case ETrasureType::Projectile:
      return ShowProjectile(reward.Name(), onFinished);
    case ETrasureType::MapPattern:
      return ShowLandmark(reward.Name(), onFinished);
    case ETrasureType::Biome:
      return ShowMap(reward.Name(), onFinished);
    case ETrasureType::MapPiece:
      return ShowMapPiece(reward.Name(), completedId, onFinished);
    case ETrasureType::EnginePiece:
      return ShowEnginePiece(reward.Name(), completedId, onFinished);
    default:
      return onFinished();
  }
}

void UITreasureView::ShowProjectile(const std::string& id, Callback<void()> onFinished) {
  const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(id);
  if (!projectile) return onFinished();
  _genericObjectGainView->SetCenterImage(projectile->TankSpriteName, "Atlas_Bullet_Inside");
  PrepareBanner("treasure-shot", "", kGold, projectile->GetName(), {});
  _genericObjectGainView->ShowGainAnimation(Color::White(), onFinished);
}

void UITreasureView::ShowLandmark(const std::string& id, Callback<void()> onFinished) {
  _genericObjectGainView->SetCenterImage(id, "Atlas_Landmark");
  const std::string name = GameTextManager::GetText("landmark-" + id);
  PrepareBanner("treasure-landmark", "", kGold, FormatPattern(GameTextManager::GetText("treasure-landmark-desc"), name),
                {});
  _genericObjectGainView->ShowGainAnimation(Color::White(), onFinished);
}

void UITreasureView::ShowMap(const std::string& id, Callback<void()> onFinished) {
  const BiomeData* biome = MapPieceDatabase::Get()->GetMapData(id);
  if (!biome) return onFinished();
  _genericObjectGainView->SetCenterImage("Map_" + id, "Atlas_Reward");
  PrepareBanner("treasure-map", "", kGold, Localised(biome->BiomeName), MapSteps());
  _genericObjectGainView->ShowGainAnimation(Color::White(), onFinished);
}

void UITreasureView::ShowMapPiece(const std::string& id, const std::string& completedId, Callback<void()> onFinished) {
  const BiomeData* biome = nullptr;
  const MapPieceData* piece = nullptr;
  MapPieceDatabase::Get()->GetMapPieceData(id, biome, piece);
  if (!piece) return onFinished();
  const Ref<BiomeVariable> landscape = BiomeVariable::GetBiome(biome->BiomeID);
  const Color color = landscape ? landscape->BiomeColor : kGold;
  _genericObjectGainView->SetCenterImage("Sprite_Map_Piece", "Atlas_Reward");
  if (!completedId.empty()) _completeRewardImage->ChangeSprite("Map_" + completedId);
  PrepareBanner("treasure-map-piece", UseOfMap(*biome), color, Localised(piece->PieceName), MapSteps());
  ShowPiece(UITreasureModel::GetUnlockedMapPiece(*biome), biome->MapPieces.Count(), Localised(biome->BiomeName), color,
            !completedId.empty(), onFinished);
}

void UITreasureView::ShowEnginePiece(const std::string& id, const std::string& completedId,
                                     Callback<void()> onFinished) {
  const EngineData* engine = nullptr;
  const EnginePartData* part = nullptr;
  EngineDatabase::Get()->GetEnginePieceData(id, engine, part);
  if (!part) return onFinished();
  _genericObjectGainView->SetCenterImage("Sprite_Engine-Piece", "Atlas_Reward");
  if (!completedId.empty()) _completeRewardImage->ChangeSprite("Sprite_Engine-Complete");
  PrepareBanner("treasure-engine-part", UseOfEngine(*engine), kGold, Localised(part->PartName), {});
  ShowPiece(UITreasureModel::GetUnlockedEnginePiece(*engine), engine->Parts.Count(), Localised(engine->Name()),
            Color::White(), !completedId.empty(), onFinished);
}

/// What it is, what it is good for, and its name.
void UITreasureView::PrepareBanner(const char* kindId, const std::string& use, Color tint, const std::string& name,
                                   const GainStepEvents& steps) {
  _containerTargetPiece->SetActive(!use.empty());
  _targetText->SetText(use);
  _targetText->GetObject().Parent()->Find<Image>()->SetColor(tint);
  _genericObjectGainView->SetUpperText(GameTextManager::GetText(kindId));
  _genericObjectGainView->SetBottomText(name);
  _genericObjectGainView->SetupEvent(steps);
}

/// The new piece is the last of those that are owned.
void UITreasureView::ShowPiece(int owned, int total, const std::string& whole, Color glow, bool isComplete,
                               Callback<void()> onFinished) {
  owned = std::max(owned, 1);  // a guest who watches may have none
  _pieceProgressView->SetMaxFill(total);
  _pieceProgressView->SetFill(owned);
  _genericObjectGainView->ShowPartGainAnimation(
      owned - 1, whole, glow, [isComplete] { return isComplete; }, onFinished);
}

}  // namespace gearlock
