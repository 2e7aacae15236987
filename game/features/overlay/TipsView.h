#pragma once
#include "engine/data/JsonSerialization.h"
#include "game/core/names/TipsType.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// One hint for players who wait.
struct TipsData {
  std::string Icon, Title, Text;
  std::optional<int64_t> Start, End;  // when it may be shown, in milliseconds since 1970

  bool IsShowable() const;
  void Describe(auto& field) {
    field("icon", Icon);
    field("title", Title);
    field("text", Text);
    field("start", Start);
    field("end", End);
  }
};

/// Hints while something loads, one at a time. Beginners see those that fit their place in the story, all others a few
/// at random, with what is going on just now.
class TipsView final : public BaseUIComponent {
 public:
  Callback<bool()> IsSquirrelAbundance, IsFishingAbundance;
  Callback<std::string()> MultipleTimeTargetCode;

  /// False if there are none for this.
  bool ShowTipsIfNeeded(TipsType tipsType);
  void OnTapped();

  /// The keys of those that are shown now, in their order.
  const std::vector<std::string>& ShowList() const { return _showList; }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleObject, _titleText, _titleIcon, _discriptionText);
  }

 private:
  /// What a beginner sees from a step of the story on. Without one always.
  struct Block {
    std::optional<int> From;
    std::string Tips;  // keys, like all lists of tips
    void Describe(auto& field) {
      field("from", From);
      field("tips", Tips);
    }
  };
  struct Texts {
    OrderedMap<TipsData> Tips;
    OrderedMap<std::string> Groups;
    OrderedMap<std::vector<Block>> Beginners;  // by story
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
