#pragma once
#include "engine/data/JsonSerialization.h"
#include "game/core/names/TipsType.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A tip for the loading screen.
struct TipsData {
  std::string Icon, Title, Text;
  std::optional<int64_t> Start, End;  // period in which the tip is valid, in milliseconds since 1970

  bool IsShowable() const;
  void Describe(auto& field) {
    field("icon", Icon);
    field("title", Title);
    field("text", Text);
    field("start", Start);
    field("end", End);
  }
};

/// Shows tips on the loading screen, one at a time. Beginners get those for their step of the story, other players a
/// random choice plus current bonuses.
class TipsView final : public BaseUIComponent {
 public:
  Callback<bool()> IsSquirrelAbundance, IsFishingAbundance;
  Callback<std::string()> MultipleTimeTargetCode;

  /// Returns false if there are no tips for this type.
  bool ShowTipsIfNeeded(TipsType tipsType);
  void OnTapped();

  /// Returns the keys of the chosen tips in order.
  const std::vector<std::string>& ShowList() const { return _showList; }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleObject, _titleText, _titleIcon, _discriptionText);
  }

 private:
  /// Tips for beginners from step `From` of a story on, or for all its steps if `From` is empty.
  struct Block {
    std::optional<int> From;
    std::string Tips;  // keys, separated by spaces
    void Describe(auto& field) {
      field("from", From);
      field("tips", Tips);
    }
  };
  struct Texts {
    OrderedMap<TipsData> Tips;
    OrderedMap<std::string> Groups;
    OrderedMap<std::vector<Block>> Beginners;  // tips for beginners by story
    void Describe(auto& field) {
      field("tips", Tips);
      field("groups", Groups);
      field("beginners", Beginners);
    }
  };

  void Choose(TipsType tipsType, const std::vector<Block>* story, int step);
  void Append(std::string_view keys);
  void Insert(size_t below, std::string tip);
  void AddNormal(size_t count);
  void AddGroup(std::string_view name);
  void AddBonus();
  void AddSmile();
  void UpdateTips();

  WeakRef<BaseUIComponent> _titleObject;
  WeakRef<YRText> _titleText, _discriptionText;
  WeakRef<YRImage> _titleIcon;
  Texts _texts;
  std::vector<std::string> _showList;
  size_t _tipsNo = 0;
};

}  // namespace Halvo
