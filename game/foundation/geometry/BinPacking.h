#pragma once
#include <memory>
#include <string>

namespace TobuKit {

struct TextureFrame {
  std::string Name;
  int Width, Height;
  int OffsetX = -1, OffsetY = -1;  // until it has its place
};

/// Places frames side by side in a layout that grows with them.
class BinPacking {
 public:
  BinPacking(int width, int height);
  /// Sets the frame's offsets. One that is larger than the layout both ways gets no place.
  void Resolve(TextureFrame& frame);

 private:
  struct Node {
    int X, Y, Width, Height;
    bool Used = false;
    std::unique_ptr<Node> Down = {}, Right = {};  // the room that is left around what was placed here

    Node* Find(int width, int height);
  };
  bool Grow(int width, int height);

  std::unique_ptr<Node> _root;
};

}  // namespace TobuKit
