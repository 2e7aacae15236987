#pragma once
#include <set>

#include "game/core/services/MetaTexture.h"

namespace Halvo {

/// All parts that lie on one layer of an avatar, in the order in which they came.
class LayerTexture {
 public:
  /// The later ones lie over the earlier ones.
  using Parts = std::vector<const TextureInformation*>;

  TextureCoordinate First;  // the first part that came, where the sheet has it
  std::string Label;        // if this is a frame: of its animation
  int32_t FrameNum = 0;     // and its number there
  bool HasSitFlag = false;  // some are for sitting
  bool HasFrontReverseLayer = false, HasBackReverseLayer = false;
  bool HasRemoveHandsItems = false;  // some go away while the hands hold a tool

  void AddBaseLayerList(TextureInformation part) { Add(_base, std::move(part)); }
  void AddFrontLayerList(TextureInformation part) { Add(_front, std::move(part)); }
  void AddBackLayerList(TextureInformation part) { Add(_back, std::move(part)); }
  void AddTimelineLayerList(const std::string& label, int32_t frame, TextureInformation part);

  // Those for one look: sitting or standing, seen from the other hand, without what a tool takes away.
  Parts GetBaseLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_base, isSit, isReverse, removeHandsItems);
  }
  Parts GetFrontLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_front, isSit, isReverse, removeHandsItems);
  }
  Parts GetBackLayerList(bool isSit, bool isReverse, bool removeHandsItems) const {
    return Select(_back, isSit, isReverse, removeHandsItems);
  }

  /// Animations by label, each with its frames by number.
  using Frames = OrderedMap<LayerTexture, int32_t>;
  const OrderedMap<Frames>& Timeline() const { return _frameDic; }

 private:
  struct List {
    std::vector<TextureInformation> parts;
    std::set<std::string, std::less<>> sits;  // sheet and name of the standing parts that sitting ones replace
  };
  void Add(List& list, TextureInformation part);
  static Parts Select(const List& list, bool isSit, bool isReverse, bool removeHandsItems);

  List _base, _front, _back;
  OrderedMap<Frames> _frameDic;
};

}  // namespace Halvo
