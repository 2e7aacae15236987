#pragma once
#include <memory>
#include <string>

namespace TobuKit {

struct TextureFrame {
  std::string Name;
  int Width, Height;
  int OffsetX = -1, OffsetY = -1;  // -1 until placed
};

/// Packs rectangles into an area that grows as needed.
class BinPacking {
 public:
  BinPacking(int width, int height);
  /// Sets the frame's offsets. They stay -1 if the frame is both wider and higher than the present area.
  void Resolve(TextureFrame& frame);

 private:
  struct Node {
    int X, Y, Width, Height;
    bool Used = false;
    std::unique_ptr<Node> Down = {}, Right = {};  // free areas below and beside the frame placed here

    Node* Find(int width, int height);
  };
  bool Grow(int width, int height);

  std::unique_ptr<Node> _root;
};

}  // namespace TobuKit
