#pragma once
// Commands for questions and answers, and for the manual.
#include "game/core/records/ResponseData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct FaqItemData : ResponseData {
  std::string Question, Answer, Description, Img;

  void Describe(auto& field) { FIELDS(field, Question, Answer, Description, Img); }
};
struct FaqCategoryData : ResponseData {
  std::string Code, Name, Type;
  DataList<FaqItemData> List;

  void Describe(auto& field) { FIELDS(field, Code, Name, Type, List); }
};
struct FaqListData : ResponseData {
  DataList<FaqCategoryData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct FaqListCommand : Command<"faq.list", FaqListData> {
  std::optional<std::string> Type;  // "qa" or "manual"

  void Describe(auto& field) { FIELDS(field, Type); }
};

/// Returns a single category. No screen uses it.
struct FaqListFaqCategoryData : ResponseData {
  DataList<FaqItemData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct FaqListFaqCategoryCommand : Command<"faq.listFaqCategory", FaqListFaqCategoryData> {
  std::optional<std::string> Type;

  void Describe(auto& field) { FIELDS(field, Type); }
};

}  // namespace Halvo
