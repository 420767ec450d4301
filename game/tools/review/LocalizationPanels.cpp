/*
 * Builds the review panels for projectiles, modifiers, cutscenes and tanks. On start each panel
 * loads its things and makes one button for each, whose callback keeps that thing and passes it to
 * the panel's ShowData. The projectile and modifier panels wrap it in the models that the menu and
 * pause views expect, so that its texts appear as they do there. The cutscene panel plays the
 * scene itself, and the tank panel writes a name into labels.
 */
#include "engine/ui/Button.h"
#include "game/data/definitions/ModifierTierData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/research/ResearchItemListView.h"
#include "game/mainmenu/research/ResearchItemModel.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/tanks/TankSelectionItemModel.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/widgets/LektExtenstions.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/scenes/pause/PauseDetailModel.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/review/LocalizationSceneManager.h"

namespace gearlock {

// The panels of the text review: a button for each thing of a kind, which shows it in the game's own views.

namespace {

void AddItemButton(const Ref<Button>& original, const std::string& rawName, Color color, Callback<void()> onClick) {
  // A raw name such as "frost-name" gives the caption "frost". The image is used without a test,
  // so the button template must carry one.
  AddButton(original, Replace(rawName, "-name", ""), std::move(onClick))->Find<Image>()->SetColor(Lighten(color, 0.6f));
}

// Switches the view on before binding, so a view may start out hidden in the scene.
void Show(BaseView& view, Shared<IBaseModel> model) {
  view.SetActive(true);
  view.Bind(std::move(model));
}

}  // namespace

class LocalizationProjectileManager : public LocalizationMode {
  ENGINE_CLASS(LocalizationProjectileManager, LocalizationMode)

  void OnStart() override {
    // The callback copies the reference, because the loop variable is gone by the time of the
    // click. Hidden items get no button.
    for (const Ref<ItemResourceData>& item : AssetStore::LoadFolder<ItemResourceData>(path))
      if (!item->IsInfoHidden())
        AddItemButton(buttonTemplate, item->RawName(), item->GetColor(), {this, [this, item] { ShowData(item); }});
  }

  void ShowData(Ref<ItemResourceData> dataShown) {
    LogInfo(dataShown->Name());
    // This view takes the data itself rather than a model, so it does not go through Show and is
    // not switched on here.
    projectileDetailView->UpdateData(dataShown);
    // The research model needs an offer, so one is made up around a reward that bears the item's
    // name.
    const auto offer = Make<ShopItem>(TreasureReward(dataShown->Name(), ETrasureType::Projectile));
    Show(*projectileResearchView, Make<ResearchProjectileModel>(offer, dataShown));
    Show(*pauseDetailItemProjectileView, Make<PauseDetailProjectileModel>(dataShown));
  }

  std::string path = "TankBattle/ItemResourceData";
  Ref<Button> buttonTemplate;
  Ref<HeroAmmoDetailView> projectileDetailView;
  Ref<ResearchItemView> projectileResearchView;
  Ref<PauseDetailItemProjectileView> pauseDetailItemProjectileView;
};

DESCRIBE(LocalizationProjectileManager) {
  FIELDS(path, buttonTemplate, projectileDetailView, projectileResearchView, pauseDetailItemProjectileView);
  REQUIRED(buttonTemplate, projectileDetailView, projectileResearchView, pauseDetailItemProjectileView);
}

class LocalizationMODManager : public LocalizationMode {
  ENGINE_CLASS(LocalizationMODManager, LocalizationMode)

  void OnStart() override {
    // Buttons take the colour of the modifier's tier, so those of one tier look alike.
    for (const Ref<ModifierData>& item : AssetStore::LoadFolder<ModifierData>(path))
      if (!item->IsHidden())
        AddItemButton(buttonTemplate, item->RawName(), ModifierData::GetTierData(item->Tier()).TierColor,
                      {this, [this, item] { ShowData(item); }});
  }

  void ShowData(Ref<ModifierData> item) {
    LogInfo(item->Name());
    Show(*merchantView, Make<TankSelectionRelicModel>(item, false));
    Show(*researchMOD,
         Make<ResearchRelicModel>(Make<ShopItem>(TreasureReward(item->Name(), ETrasureType::Relic)), item));
    const auto owned = Make<PauseDetailRelicModel>(item);
    // Every type other than Mod counts as a machine, a newly added one included. The category has
    // to be set before Show binds the model.
    owned->Category = item->Type() == ModifierType::Mod ? EPauseItemCategory::Mod : EPauseItemCategory::Machine;
    Show(*pauseDetailItemRelicView, owned);
  }

  // Only a default: the path is among the described fields, so the panel's data can replace it.
  std::string path = DataPath("Variable/Modifiers/Type");
  Ref<Button> buttonTemplate;
  Ref<TankSelectionDetailItemView> merchantView;
  Ref<ResearchItemView> researchMOD;
  Ref<PauseDetailItemRelicView> pauseDetailItemRelicView;
};

DESCRIBE(LocalizationMODManager) {
  FIELDS(path, buttonTemplate, merchantView, researchMOD, pauseDetailItemRelicView);
  REQUIRED(buttonTemplate, merchantView, researchMOD, pauseDetailItemRelicView);
}

class LocalizationCutsceneManager : public LocalizationMode {
  ENGINE_CLASS(LocalizationCutsceneManager, LocalizationMode)

  void OnStart() override {
    for (const Ref<CutsceneData>& item : AssetStore::LoadFolder<CutsceneData>(path))
      AddButton(buttonTemplate, item->Name(), {this, [this, item] { ShowData(item); }});
  }

  void ShowData(Ref<CutsceneData> item) {
    // Clears the stage before the cutscene starts. The callback given to Play brings the same
    // objects back.
    ShowObjects(false);
    CutscenePlayer::Play(item, {this, [this] {
                                  ShowObjects(true);
                                  UIConfirmationController::ForceClose();
                                }});
  }

  void ShowObjects(bool isShown) {
    // The list is not a required field; if it is empty, nothing is hidden and the cutscene plays
    // with the panel as it stands.
    for (const Ref<SceneObject>& object : deactivatedObjectOnPlay) object->SetActive(isShown);
  }

  std::string path = "Cutscenes";
  Ref<Button> buttonTemplate;
  List<Ref<SceneObject>> deactivatedObjectOnPlay;
};

DESCRIBE(LocalizationCutsceneManager) {
  FIELDS(path, buttonTemplate, deactivatedObjectOnPlay);
  REQUIRED(buttonTemplate);
}

class LocalizationTankManager : public LocalizationMode {
  ENGINE_CLASS(LocalizationTankManager, LocalizationMode)

  void OnStart() override {
    // The id is copied into the callback, and the tank is looked up again at each click.
    for (const std::string& id : TankVariableDatabase::instance()->GetIDList())
      AddButton(buttonTemplate, id, {this, [this, id] { ShowData(id); }});
  }

  void ShowData(const std::string& id) {
    const std::string name = TankVariableDatabase::instance()->Get(id)->GetName();
    // Puts the same name into every label, so that one click shows it in all the places where it
    // has to fit.
    for (const Ref<Label>& label : texts) LektExtenstions::DuplicatedSetText(label, name);
  }

  Ref<Button> buttonTemplate;
  List<Ref<Label>> texts;
};

DESCRIBE(LocalizationTankManager) {
  FIELDS(buttonTemplate, texts);
  REQUIRED(buttonTemplate);
}

}  // namespace gearlock
