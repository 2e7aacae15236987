/*
 * Packs frames with a binary tree of areas, in which a used node passes its remaining space to two
 * children. Resolve searches the tree for a free node that is large enough, and if there is none,
 * Grow puts a larger root above the present one. Places given out earlier stay valid, since the
 * old root keeps its position.
 */
#include "game/foundation/geometry/BinPacking.h"

namespace TobuKit {

BinPacking::BinPacking(int width, int height) : _root(new Node{0, 0, width, height}) {}

BinPacking::Node* BinPacking::Node::Find(int width, int height) {
  if (!Used) return Width >= width && Height >= height ? this : nullptr;
  if (Node* node = Right->Find(width, height)) return node;
  return Down->Find(width, height);
}

void BinPacking::Resolve(TextureFrame& frame) {
  const int width = frame.Width, height = frame.Height;
  Node* node = _root->Find(width, height);
  if (!node) {
    if (!Grow(width, height)) return;
    // Succeeds after growth, because the added area has the frame's size in one direction and at
    // least that in the other.
    node = _root->Find(width, height);
  }
  node->Used = true;
  // Used nodes need both children, as Find follows them unchecked. Down gets the full width and
  // Right only the frame's height, so they don't overlap: a 5x5 frame in 10x5 leaves 10x0 and 5x5.
  node->Down.reset(new Node{node->X, node->Y + height, node->Width, node->Height - height});
  node->Right.reset(new Node{node->X + width, node->Y, node->Width - width, height});
  frame.OffsetX = node->X;
  frame.OffsetY = node->Y;
}

/// Extends the area to the right or downwards, so that it stays roughly square.
bool BinPacking::Grow(int width, int height) {
  const int w = _root->Width, h = _root->Height;
  const bool canRight = height <= h, canDown = width <= w;
  if (!canRight && !canDown) return false;
  // With both directions possible, 4x4 grows right for a 4x4 frame, as 4 < 8. The resulting 8x4
  // grows down for the next, as 8 < 8 fails.
  const bool toRight = canRight && (h >= w + width || !canDown || w < h + height);
  auto root = toRight ? std::make_unique<Node>(Node{0, 0, w + width, h, true})
                      : std::make_unique<Node>(Node{0, 0, w, h + height, true});
  (toRight ? root->Right : root->Down).reset(toRight ? new Node{w, 0, width, h} : new Node{0, h, w, height});
  (toRight ? root->Down : root->Right) = std::move(_root);
  _root = std::move(root);
  return true;
}

}  // namespace TobuKit
