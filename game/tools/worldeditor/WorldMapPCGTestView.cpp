/*
 * Generates a map for one biome and draws its lane graph with sprites, labels and lines. Generate
 * runs at start and on each click, replaces the data and calls UpdateVisual, which destroys the
 * old drawing and walks the columns and lanes to draw nodes and their outgoing connections.
 * Colours show a node's type or activity, or else a danger value blended between two colours.
 */
#include "engine/render/LineRenderer.h"
#include "engine/ui/Button.h"
#include "game/tools/ToolWidgets.h"
#include "game/worldmap/generation/WorldMapPCGData.h"
#include "game/worldmap/generation/WorldMapPCGenerator.h"

namespace gearlock {

/// Draws the lane graph of a generated section.
class WorldMapPCGTestView : public Component {
  ENGINE_CLASS(WorldMapPCGTestView, Component)

  using Node = WorldMapPCGNode;

  void OnStart() override {
    generateButton->onClick += {this, &Self::Generate};
    Generate();
  }

  void Generate() {
    generator->SetBiome(_biome);
    currentData = generator->GenerateMap(8, 3);
    UpdateVisual();
  }

  void UpdateVisual() {
    // The loops below only add objects, so the previous graph has to go first.
    DestroyObjects(activeNodes);
    DestroyObjects(activeConnections);
    for (int column = 0; column < currentData->width; ++column) {
      for (int lane = 0; lane < currentData->laneCount; ++lane) {
        const Node& node = currentData->Node(column, lane);
        DrawNode(node);
        // A connection is drawn from the node that lists it, so each entry gives one line.
        for (const Node* next : node.connectedTo) DrawConnection(node, *next);
      }
    }
  }

  Vector3 PlaceOf(const Node& node, float z) const {
    // Grid steps become distances: with a spacing of (2, 1.5), a node at xPos 3, yPos 2 lands at
    // (6, 3).
    return {distanceBetweenNode.x * node.xPos, distanceBetweenNode.y * node.yPos, z};
  }

  void DrawNode(const Node& node) {
    // The copy is made active explicitly, so the template itself can stay hidden.
    const auto sprite = Copy(nodeTemplate, {.parent = &GetObject(), .position = PlaceOf(node, 0), .active = true});
    activeNodes.Add(sprite)->SetColor(ColorOf(node));
    const Ref<WorldLabel> label = sprite->FindBelow<WorldLabel>(true);
    label->SetText(fmt::format("[{}]\nC: {} | X: {} | B: {}\nE: {}-{} | {}-{} | {}\nMec: {}\nSave: {}",
                               NameOf(node.nodeType), node.lastChoiseDistance, node.commitmentValue,
                               node.closestBranchDistance, node.enemyAccumulationMin, node.enemyAccumulationMax,
                               node.possibleEnemyMin, node.possibleEnemyMax, node.enemyInBranch, node.possibleMechMax,
                               node.distanceFromSaveLane));
    label->SetColor(Color::White().WithAlpha(node.isActive ? 1 : 0.3f));
  }

  Color ColorOf(const Node& node) const {
    using enum WorldMapPCGNodeType;
    // Comes before the type checks, so an inactive merchant or relic looks inactive too.
    if (!node.isActive) return nodeInactiveColor;
    if (node.nodeType == mechanic) return nodeMechanicColor;
    if (node.nodeType == merchant) return nodeMerchantColor;
    if (node.nodeType == relic) return nodeRelicColor;
    if (List{enemyWeak, enemyStrong, boss}.Contains(node.nodeType)) return nodeEnemyColor;
    // A minimum of 2 enemies, a last choice distance of 1 and a commitment of 1 add up to 5, which
    // is halfway to the danger colour. At 10 that colour is reached.
    const float danger = node.possibleEnemyMin * 1.5f + node.lastChoiseDistance + node.commitmentValue;
    return Lerp(nodeActiveColor, nodeDangerColor, danger * 0.1f);
  }

  void DrawConnection(const Node& from, const Node& to) {
    const auto line = activeConnections.Add(Copy(connectionTemplate, {.parent = &GetObject(), .active = true}));
    // Lines get z 1 and nodes z 0, which keeps them in different planes.
    line->SetPoints({PlaceOf(from, 1), PlaceOf(to, 1)});
    // The worse end counts: distances of 2 and 4 give 0.6 of the way from yellow to the danger
    // colour. The result is unused when both ends are on the save route.
    const float danger = std::max(from.distanceFromSaveLane, to.distanceFromSaveLane) * 0.15f;
    const bool isSafe = from.isSaveRoute && to.isSaveRoute;
    // The alpha is forced to 1, so a line is opaque whatever alpha the configured colours have.
    line->SetColor((isSafe ? nodeMechanicColor : Lerp(Color::Yellow(), connectionDangeColor, danger)).WithAlpha(1));
  }

  Ref<Button> generateButton;
  Ref<WorldMapPCGenerator> generator;
  std::string _biome = "forest";
  Ref<SpriteRenderer> nodeTemplate;  // with a label below it
  Color nodeActiveColor, nodeInactiveColor, nodeDangerColor, nodeRelicColor, nodeMerchantColor, nodeMechanicColor,
      nodeEnemyColor, connectionDangeColor;
  Ref<LineRenderer> connectionTemplate;
  Vector2 distanceBetweenNode;

  Shared<WorldMapPCGData> currentData;
  // These lists hold the copies, never the templates, so that UpdateVisual can destroy them.
  List<Ref<SpriteRenderer>> activeNodes;
  List<Ref<LineRenderer>> activeConnections;
};

DESCRIBE(WorldMapPCGTestView) {
  FIELDS(generateButton, generator, _biome, nodeTemplate, nodeActiveColor, nodeInactiveColor, nodeDangerColor,
         nodeRelicColor, nodeMerchantColor, nodeMechanicColor, nodeEnemyColor, connectionDangeColor, connectionTemplate,
         distanceBetweenNode);
  REQUIRED(generateButton, generator, nodeTemplate, connectionTemplate);
}

}  // namespace gearlock
