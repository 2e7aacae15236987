#pragma once
#include "engine/render/Renderer.h"
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/avatar/timeline/TimelineActionPlayer.h"
#include "game/core/services/SpriteData.h"

namespace Halvo {

using SpriteList = DataList<SpriteData>;

/// An avatar, or an animal, as it is seen from one side: a rig of nodes with a layer on each.
///
/// An avatar has four, and shows one. Layers are found by name ("f_body"); their sprites are shared with the view of
/// the other hand.
class AvatarBaseView : public Component {
 public:
  using Config = std::shared_ptr<const IAvatarConfiguration>;

  /// The direction is "left" or "right".
  void Initialize(Config config, std::string direction);
  virtual void SetSprite(const SpriteList& spriteList);
  void UpdateSprite(std::string_view code, const std::shared_ptr<SpriteData>& data);
  /// The node that shows a layer. Null if there is none.
  Node* GetRenderer(std::string_view key) const;
  Node* GetBodyParts(std::string_view key) const { return GetRenderer(key); }

  // ---- how it moves
  /// Takes the pose of a frame, if there is one of that number; parts that it does not name stay as they are. A view
  /// that nobody sees does so when it is shown.
  void UpdatePartsPosition(const std::shared_ptr<const TimelineActionData>& action, size_t number);
  void UpdateOptionPartsPosition(const ITimelineActionInformation& action);
  virtual void Sit() {}
  virtual void Stand() {}
  virtual void ApplyMien(std::string_view) {}
  static std::string_view GetMienKey(size_t number);
  /// Another action begins, whether the one before has ended or not.
  virtual void BeginAction() {}
  virtual void EndAction(const std::string& code);
  virtual void Clean() {}
  virtual void UpdateAspect(const std::string&) {}

  // ---- tools in its hand
  void SetOptionItem(const std::string& code, const std::shared_ptr<OptionSpriteData>& item);
  void UnsetOptionItem();
  void ActiveOptionItem();
  void SetWorkingParts();
  void SetOrdinaryParts();

  void ShowShadow() { ShowLayer("f_shadow", true); }
  void HideShadow() { ShowLayer("f_shadow", false); }

  void OnWake() override;
  void OnEnable() override { CatchUp(); }

 protected:
  using Layers = OrderedMap<WeakRef<Node>>;
  using Variants = OrderedMap<std::shared_ptr<SpriteData>>;

  /// Makes the nodes of the rig, and fills the table of layers.
  virtual void SetupSpriteRenderer(const std::vector<AvatarLayerPosition>& list);
  virtual bool ContainsMienLayerKey(std::string_view) const { return false; }
  virtual bool ContainsMienSubLayerKey(std::string_view) const { return false; }
  virtual void SetSubLayer(const std::shared_ptr<SpriteData>&) {}
  void ShowLayer(std::string_view key, bool on);
  void ShowVariants(const Variants& variants);
  void SetPoseLayers(std::initializer_list<const char*> layers);

  Config _config;
  std::string _direction;
  std::string_view _directionPrefix = "f";
  Layers _dic;
  Variants _sitDic, _standDic;  // of the layers that differ

 private:
  /// A node that an action moves, with what it shows.
  struct Piece {
    WeakRef<Node> node;
    std::vector<WeakRef<SpriteRenderer>> renderers;
  };
  /// A part of the rig: such a node, and what follows it.
  struct Part {
    std::vector<Piece> pieces;
    bool leans = false;  // its renderers have been told of a skew
    void Place(const TimelineActionFrame& frame, size_t number);
  };
  void SortLayers();
  void CollectParts();
  const std::vector<TimelineActionFrame>& Frames() const;
  void CatchUp();
  Node* Top(std::string_view name) const;

  std::vector<Part> _parts;
  std::shared_ptr<const TimelineActionData> _action;
  size_t _frame = 0;
  bool _isLate = false;                          // nobody saw that frame
  Variants _workingPartsDic, _ordinaryPartsDic;  // of the layers that a tool changes
  std::shared_ptr<OptionSpriteData> _currentOption;
  float _textureScale = 3;
};

}  // namespace Halvo
