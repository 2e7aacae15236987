#pragma once
#include <set>

#include "game/core/services/MetaTexture.h"

namespace Halvo {

/// All parts of one layer of an avatar, in the order in which they were added.
class LayerTexture {
 public:
  /// ordered from back to front
  using Parts = std::vector<const TextureInformation*>;

  TextureCoordinate First;  // the first part that was added, as described in its sheet
  std::string Label;        // for an animation frame: name of the animation
  int32_t FrameNum = 0;     // for an animation frame: number of the frame
  bool HasSitFlag = false;  // whether some parts are only for sitting
  bool HasFrontReverseLayer = false, HasBackReverseLayer = false;
  bool HasRemoveHandsItems = false;  // whether some parts are hidden while the hands hold a tool

  void AddBaseLayerList(TextureInformation part) { Add(_base, std::move(part)); }
  void AddFrontLayerList(TextureInformation part) { Add(_front, std::move(part)); }
  void AddBackLayerList(TextureInformation part) { Add(_back, std::move(part)); }
  void AddTimelineLayerList(const std::string& label, int32_t frame, TextureInformation part);

  // Return the parts for one variant: sitting or standing, mirrored for the other hand, without parts that a tool
  // hides.
  Parts GetBaseLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_base, isSit, isReverse, removeHandsItems);
  }
  Parts GetFrontLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_front, isSit, isReverse, removeHandsItems);
  }
  Parts GetBackLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_back, isSit, isReverse, removeHandsItems);
  }

  /// Animation frames by label and frame number.
  using Frames = OrderedMap<LayerTexture, int32_t>;
  const OrderedMap<Frames>& Timeline() const { return _frameDic; }

 private:
  struct List {
    std::vector<TextureInformation> parts;
    std::set<std::string, std::less<>> sits;  // sheet and name of parts that have a sitting version
  };
  void Add(List& list, TextureInformation part);
  static Parts Select(const List& list, bool isSit, bool isReverse, bool removeHandsItems);

  List _base, _front, _back;
  OrderedMap<Frames> _frameDic;
};

}  // namespace Halvo
