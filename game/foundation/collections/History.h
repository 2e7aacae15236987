#pragma once
#include <deque>
#include <stdexcept>
#include <vector>

namespace TobuKit {

/// Undo and redo lists.
template <class T> class History {
 public:
  /// `maxHistory`: maximum number of entries to undo; 0 for no limit.
  explicit History(int maxHistory = 0) : _maxHistory(maxHistory) {}

  void Add(T entry) {
    _redo.clear();
    while (_maxHistory > 0 && UndoCount() >= _maxHistory) _undo.pop_front();
    _undo.push_back(std::move(entry));
  }
  T Undo() { return Move(_undo, _redo); }
  T Redo() { return Move(_redo, _undo); }
  void Clear() {
    _undo.clear();
    _redo.clear();
  }

  bool CanUndo() const { return !_undo.empty(); }
  bool CanRedo() const { return !_redo.empty(); }
  int UndoCount() const { return int(_undo.size()); }
  int RedoCount() const { return int(_redo.size()); }
  int MaxHistory() const { return _maxHistory; }

 private:
  static T Move(std::deque<T>& from, std::deque<T>& to) {
    if (from.empty()) throw std::logic_error("The history has no such entry");
    to.push_back(std::move(from.back()));
    from.pop_back();
    return to.back();
  }

  int _maxHistory;
  std::deque<T> _undo, _redo;
};

}  // namespace TobuKit
