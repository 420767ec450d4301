/*
 * Drives the two halves of the treasure screen, the bank's count and the parade of gained rewards.
 * AnimateUnlockTreasure copies the model's ObtainedReward and goes through it one by one;
 * ShowReward picks a method by type, which fills the shared gain view and banner and starts the
 * animation. Every such method has to end in its callback, because the routine waits for it before
 * the next reward. Init comes before either animation, since both read the model.
 */
#include "game/rewards/treasure/UITreasureView.h"

#include "engine/animation/Animator.h"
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
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/gains/GenericObjectGainView.h"
#include "game/rewards/gains/UIPieceProgressView.h"
#include "game/rewards/treasure/UITreasureProgressionView.h"

namespace gearlock {

namespace {

const Color kGold{1, 235 / 255.0f, 4 / 255.0f, 1};

/// The databases name things by text ids.
std::string Localised(const std::string& name) { return GameTextManager::GetTextOr(name, name); }

// The events are given by position, so their order here decides which step raises which.
GainStepEvents MapSteps() {
  using Steps = ResultScreenExtension;
  return {Steps::GetMapPieceSceneStartEvent(), Steps::GetMapPieceStartEvent(), Steps::GetMapPieceInEvent(),
          Steps::GetMapCompleteStartEvent(),   Steps::GetMapCompleteInEvent(), Steps::GetMapPieceSceneEndEvent()};
}

// Compares types alone and does not check that the piece belongs to the whole. It relies on a list
// in which a completed map or engine comes right after its last piece.
bool Completes(const TreasureReward& piece, const TreasureReward& whole) {
  return (piece.Type() == ETrasureType::MapPiece && whole.Type() == ETrasureType::Biome) ||
         (piece.Type() == ETrasureType::EnginePiece && whole.Type() == ETrasureType::Engine);
}

}  // namespace

DESCRIBE(UITreasureView) {
  FIELDS(_progressionView, _completeRewardImage, _targetText, _containerTargetPiece, _genericObjectGainView,
         _pieceProgressView, _treasureAnimator, _treasureAnimationName, _treasureOpeningDelay,
         _treasureOpeningAnimationTime);
  REQUIRED(_progressionView, _completeRewardImage, _targetText, _containerTargetPiece, _genericObjectGainView,
           _pieceProgressView, _treasureAnimator);
}

void UITreasureView::Init(Shared<UITreasureModel> model) {
  // The progression view holds a model of its own, and without one its Animate would finish at
  // once.
  _progressionView->Bind(model);
  Bind(model);
}

void UITreasureView::Activate() {
  // Everything left from the last show is turned off before the screen itself appears. ShowRewards
  // opens the screen again after the bank's count, so this also clears the way for the chest.
  _progressionView->Deactivate();
  _genericObjectGainView->Deactivate();
  _containerTargetPiece->SetActive(false);
  _treasureAnimator->SetActive(false);
  BaseView::Activate();
}

void UITreasureView::ResetTreasure() {
  _genericObjectGainView->Hide();
  _containerTargetPiece->SetActive(false);
}

void UITreasureView::AnimateProgression(Callback<void()> onFinished, bool cut) {
  _genericObjectGainView->Deactivate();
  _progressionView->Activate();
  // The progression view goes off before the caller hears of the end, so the next show does not
  // start on top of it.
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
  // A copy, because the routine lasts many frames and the model's list can be replaced by another
  // draw meanwhile. Without a model it is empty, and the callback still comes.
  const List<TreasureReward> rewards = Model() ? Model()->ObtainedReward : List<TreasureReward>();
  if (showChest && Model()) co_await IEAnimateShowTreasure();
  for (int i = 0; i < rewards.Count(); ++i) {
    const TreasureReward reward = rewards[i];
    // A piece and the whole it completes share one show, and the index skips the whole below. A
    // map piece, its biome and a relic make two shows: the piece with the biome's name, then the
    // relic. The bound is tested first, as the last reward has no successor.
    const bool completes = i + 1 < rewards.Count() && Completes(reward, rewards[i + 1]);
    const Completion shown;
    ResetTreasure();
    ShowReward(reward, completes ? rewards[++i].Name() : "", shown.Report());
    // An unknown id or a type without a show reports at once, and then there is nothing to
    // confirm.
    if (!shown.IsDone()) UIStaticFunction::OnButtonConfirm();
    co_await shown;
  }
  // Takes back what IEAnimateShowTreasure has set, so that the next chest can be opened by setting
  // it again.
  _treasureAnimator->SetBool(_treasureAnimationName, false);
  onFinished();
}

Routine UITreasureView::IEAnimateShowTreasure() {
  // The chest is seen for the delay before it opens, and the second wait lets the opening play out
  // before the first reward covers it.
  _treasureAnimator->SetActive(true);
  co_await Seconds(_treasureOpeningDelay);
  _treasureAnimator->SetBool(_treasureAnimationName, true);
  co_await Seconds(_treasureOpeningAnimationTime);
}

void UITreasureView::ShowReward(const TreasureReward& reward, const std::string& completedId,
                                Callback<void()> onFinished) {
  switch (reward.Type()) {
    case ETrasureType::Projectile:
      return ShowProjectile(reward.Name(), onFinished);
    case ETrasureType::Relic:
      return ShowRelic(reward.Name(), onFinished);
    case ETrasureType::MapPattern:
      return ShowLandmark(reward.Name(), onFinished);
    case ETrasureType::Biome:
      return ShowMap(reward.Name(), onFinished);
    case ETrasureType::MapPiece:
      return ShowMapPiece(reward.Name(), completedId, onFinished);
    case ETrasureType::EnginePiece:
      return ShowEnginePiece(reward.Name(), completedId, onFinished);
    // Types that have no show are passed over, but the callback still has to come or the parade
    // would stop here.
    default:
      return onFinished();
  }
}

void UITreasureView::ShowProjectile(const std::string& id, Callback<void()> onFinished) {
  const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(id);
  // An id that the database does not know is skipped without a show.
  if (!projectile) return onFinished();
  ShowWhole(projectile->TankSpriteName, "Atlas_Bullet_Inside", projectile->GetName(), onFinished);
}

void UITreasureView::ShowRelic(const std::string& id, Callback<void()> onFinished) {
  const Ref<ModifierData> relic = ModifierExtension::GetModifier(id);
  ShowWhole(relic->iconName, "Atlas_Modifier", relic->ModifierName(), onFinished);
}

void UITreasureView::ShowLandmark(const std::string& id, Callback<void()> onFinished) {
  // The id serves twice, as the sprite's name and as the end of the text's key: "tower" would look
  // up "landmark-tower".
  ShowWhole(id, "Atlas_Landmark", GameTextManager::GetText("landmark-" + id), onFinished);
}

/// What is no part of anything.
void UITreasureView::ShowWhole(const std::string& sprite, const std::string& atlas, const std::string& name,
                               Callback<void()> onFinished) {
  _genericObjectGainView->SetCenterImage(sprite, atlas);
  // The empty steps are passed on purpose of the shared gain view, which may have been given the
  // map's events by the reward before.
  PrepareBanner(name, kGold, name, {});
  _genericObjectGainView->ShowGainAnimation(Color::White(), onFinished);
}

void UITreasureView::ShowMap(const std::string& id, Callback<void()> onFinished) {
  const BiomeData* biome = MapPieceDatabase::Get()->GetMapData(id);
  if (!biome) return onFinished();
  // The sprite is named after the id, as for a map completed by its last piece: "desert" gives
  // "Map_desert".
  _genericObjectGainView->SetCenterImage("Map_" + id, "Atlas_Reward");
  PrepareBanner(Localised(biome->BiomeName), kGold, Localised(biome->BiomeName), MapSteps());
  _genericObjectGainView->ShowGainAnimation(Color::White(), onFinished);
}

void UITreasureView::ShowMapPiece(const std::string& id, const std::string& completedId, Callback<void()> onFinished) {
  const BiomeData* biome = nullptr;
  const MapPieceData* piece = nullptr;
  MapPieceDatabase::Get()->GetMapPieceData(id, biome, piece);
  // The lookup fills both pointers, and a piece that stays null means an unknown id. The biome is
  // not touched before this test.
  if (!piece) return onFinished();
  const Ref<BiomeVariable> landscape = BiomeVariable::GetBiome(biome->BiomeID);
  // A biome without a variable of its own falls back to gold.
  const Color color = landscape ? landscape->BiomeColor : kGold;
  _genericObjectGainView->SetCenterImage("Sprite_Map_Piece", "Atlas_Reward");
  // Changed just for a completing piece; otherwise the old sprite stays, and ShowPiece is told
  // that nothing was completed.
  if (!completedId.empty()) _completeRewardImage->ChangeSprite("Map_" + completedId);
  PrepareBanner(Localised(biome->BiomeName), color, Localised(piece->PieceName), MapSteps());
  // The count comes from the save, so the piece has to be unlocked before it is shown, or the
  // progress would leave it out.
  ShowPiece(UITreasureModel::GetUnlockedMapPiece(*biome), biome->MapPieces.Count(), Localised(biome->BiomeName), color,
            !completedId.empty(), onFinished);
}

void UITreasureView::ShowEnginePiece(const std::string& id, const std::string& completedId,
                                     Callback<void()> onFinished) {
  const EngineData* engine = nullptr;
  const EnginePartData* part = nullptr;
  EngineDatabase::Get()->GetEnginePieceData(id, engine, part);
  if (!part) return onFinished();
  // Works like ShowMapPiece, but all engines share one piece sprite and one sprite for the
  // complete engine, and no step events are raised.
  _genericObjectGainView->SetCenterImage("Sprite_Engine-Piece", "Atlas_Reward");
  if (!completedId.empty()) _completeRewardImage->ChangeSprite("Sprite_Engine-Complete");
  PrepareBanner(Localised(engine->Name()), kGold, Localised(part->PartName), {});
  ShowPiece(UITreasureModel::GetUnlockedEnginePiece(*engine), engine->Parts.Count(), Localised(engine->Name()),
            Color::White(), !completedId.empty(), onFinished);
}

void UITreasureView::PrepareBanner(const std::string& target, Color tint, const std::string& name,
                                   const GainStepEvents& steps) {
  _containerTargetPiece->SetActive(true);
  _targetText->SetText(target);
  // The tint goes to the image found from the text's parent, not to the text, so the label has to
  // stay below an object with an image.
  _targetText->GetObject().Parent()->Find<Image>()->SetColor(tint);
  _genericObjectGainView->SetUpperText(name);
  _genericObjectGainView->SetBottomText(name);
  _genericObjectGainView->SetupEvent(steps);
}

/// The new piece is the last of those that are owned.
void UITreasureView::ShowPiece(int owned, int total, const std::string& whole, Color glow, bool isComplete,
                               Callback<void()> onFinished) {
  // With 3 of 5 pieces owned, the bar is set to 3 of 5 and the new piece gets index 2, counted
  // from zero.
  _pieceProgressView->SetMaxFill(total);
  _pieceProgressView->SetFill(owned);
  // The flag is captured by value, since the gain view may ask for it after this method has
  // returned.
  _genericObjectGainView->ShowPartGainAnimation(
      owned - 1, whole, glow, [isComplete] { return isComplete; }, onFinished);
}

}  // namespace gearlock
