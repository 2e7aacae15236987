// Measures a book with 200 recipes, and opening it.
#include "game/features/ideabook/IdeaBookView.h"
#include "game/ui/toolkit/RefreshBench.h"

namespace Halvo {
namespace {

class Kitchen : public BenchmarkScene {
 public:
  Kitchen() : BenchmarkScene("CookingBook") {
    Answers[Recipes.Command] = Recipes.ToJson(0, Recipes.Page);
    BenchmarkScene::Open();
  }
  void Open() {
    Call("OpenIdeaBook",
         IdeaBookOpenData{
             .Id = 7, .FurnitureCode = "furniture_kitchen_a", .FurnitureCoord = {4, 5, 0}, .Type = "production"});
  }

  const PagedReply Recipes{"recipe.list", 200, 20, [](int i) {
                             return R"({"code":"cooking_)" + std::to_string(i) +
                                    R"(","name":"あつい スープ","quantity":2,"questTaskCount":1,"materials":[
      {"code":"material_turnip","name":"かぶ","value":3,"quantity":7},{"code":"material_salt","name":"しお","value":2,"quantity":9}]})";
                           }};
};

const Bench::Row REFRESH("recipes-refresh", 2, [] {
  Kitchen kitchen;
  const auto open = [&] { kitchen.Open(); };
  return CompareRefresh<RecipeListData>(
      kitchen, kitchen.Recipes, open, [] { World::FindComponent<IdeaBookView>()->Recipes.OnNearEnd(); }, open);
});

const Bench::Row STALL("book-stall", 2, [] {
  Kitchen kitchen;
  kitchen.Open();
  kitchen.RunFrames(40);
  return Bench::MeasureLongestFrame([&](auto& frame) {
    kitchen.Call("CheckOpenToClose");
    kitchen.Call("ResetIdeaBookRepetition");
    for (int i = 0; i < 20; ++i) frame();
    kitchen.Open();
    for (int i = 0; i < 40; ++i) frame();
  });
});

}  // namespace
}  // namespace Halvo
