#pragma once
#include "engine/render/Renderer.h"
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/avatar/timeline/TimelineActionPlayer.h"
#include "game/core/services/SpriteData.h"

namespace Halvo {

using SpriteList = DataList<SpriteData>;

/// One view of an avatar or farm animal: a rig of nodes, each of which shows a layer.
///
/// Each avatar has four views and shows one of them. Layers are identified by names like "f_body". The left and right
/// view of a side share their sprites.
class AvatarBaseView : public Component {
 public:
  using Config = std::shared_ptr<const IAvatarConfiguration>;

  /// `direction`: "left" or "right".
  void Initialize(Config config, std::string direction);
  virtual void SetSprite(const SpriteList& spriteList);
  void UpdateSprite(std::string_view code, const std::shared_ptr<SpriteData>& data);
  /// Returns the node that shows this layer, or null.
  Node* GetRenderer(std::string_view key) const;
  Node* GetBodyParts(std::string_view key) const { return GetRenderer(key); }

  // ---- Poses
  /// Applies a frame of an action. Ignores unknown frame numbers and keeps parts that the frame doesn't move. An
  /// invisible view catches up when it is shown.
  void UpdatePartsPosition(const std::shared_ptr<const TimelineActionData>& action, size_t number);
  void UpdateOptionPartsPosition(const ITimelineActionInformation& action);
  virtual void Sit() {}
  virtual void Stand() {}
  virtual void ApplyMien(std::string_view) {}
  static std::string_view GetMienKey(size_t number);
  /// Called when an action starts, even if the former one was cancelled.
  virtual void BeginAction() {}
  virtual void EndAction(const std::string& code);
  virtual void Clean() {}
  virtual void UpdateAspect(const std::string&) {}

  // ---- Tools in the hands
  void SetOptionItem(const std::string& code, const std::shared_ptr<OptionSpriteData>& item);
  void UnsetOptionItem();
  void ActiveOptionItem();
  void SetWorkingParts();
  void SetOrdinaryParts();

  void ShowShadow() { ShowLayer("f_shadow", true); }
  void HideShadow() { ShowLayer("f_shadow", false); }

  void OnWake() override;
  void OnEnable() override { ApplyMissedFrames(); }

 protected:
  using Layers = OrderedMap<WeakRef<Node>>;
  using Variants = OrderedMap<std::shared_ptr<SpriteData>>;

  /// Creates the nodes of the rig and fills `_dic`.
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
  Variants _sitDic, _standDic;  // layers that differ between sitting and standing

 private:
  /// A node that actions move, with its renderers.
  struct Piece {
    WeakRef<Node> node;
    std::vector<WeakRef<SpriteRenderer>> renderers;
  };
  /// One moving part of the rig: a node and all that follow it.
  struct Part {
    std::vector<Piece> pieces;
    bool isSkewed = false;  // whether an action has skewed the part
    void Place(const TimelineActionFrame& frame, size_t number);
  };
  void SortLayers();
  void CollectParts();
  const std::vector<TimelineActionFrame>& Frames() const;
  void ApplyMissedFrames();
  Node* FindTopLevelNode(std::string_view name) const;

  std::vector<Part> _parts;
  std::shared_ptr<const TimelineActionData> _action;
  size_t _frame = 0;
  bool _isPoseOutdated = false;                  // whether the current frame was set while the view was invisible
  Variants _workingPartsDic, _ordinaryPartsDic;  // layers that differ while a tool is held
  std::shared_ptr<OptionSpriteData> _currentOption;
  float _textureScale = 3;
};

}  // namespace Halvo
