// content ROOT host|assets: makes all files of the content host, or those of them that ship with the client, from the
// project's drawings and tables.
#include <fmt/format.h>

#include <iostream>

#include "tools/content/Animals.h"
#include "tools/content/Avatar.h"
#include "tools/content/Lists.h"
#include "tools/content/Portraits.h"
#include "tools/content/SampleWorld.h"
#include "tools/content/Skeletons.h"

using namespace Content;

// Fontconfig keeps some memory for each thread that draws text.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\n"; }

int main(int count, char** arguments) try {
  const std::string target = count == 3 ? arguments[2] : "";
  if (target != "host" && target != "assets") throw std::runtime_error("usage: content ROOT host|assets");
  const SampleWorld world(arguments[1]);
  const std::string assets = world.Path("assets");
  std::string faults;
  for (const auto& fault : world.UnknownCodes()) faults += fault + "\n";
  for (const auto& fault : FindErrors(world)) faults += fault + "\n";
  if (!faults.empty()) throw std::runtime_error(faults);

  IncrementalBuild build(target, "things"), shipped(target, "sprouts");
  const auto madeBy = [&](std::initializer_list<const char*> files) {
    std::vector<std::string> code;
    for (const char* const file : files) code.push_back(world.Path(fmt::format("tools/content/{}.cpp", file)));
    build.SetCode(code);
  };
  madeBy({"Drawing", "Bundles", "Furniture"});
  AddFurniture(build, world);
  madeBy({"Drawing", "Goods"});
  AddPlants(build, world);
  AddThumbnails(build, world);
  madeBy({"Drawing", "Bundles", "Others"});
  AddOthers(build, world);
  madeBy({"Drawing", "Bundles", "Cards"});
  AddCards(build, world);
  madeBy({"Drawing", "Bundles", "Views"});
  AddViews(build, world);
  AddSprouts(shipped, world);
  for (const auto& file : world.Unused([&](auto& file) { return build.Uses(file) || shipped.Uses(file); })) {
    faults += file + ": this drawing isn't used\n";
  }
  if (!faults.empty()) throw std::runtime_error(faults);
  if (target == "assets") {
    shipped.Run();
    MakeShippedAvatars(assets, target);
    return 0;
  }
  build.Run();
  MakeAvatars(assets, target);
  MakePortraits(world, target);
  MakeAnimals(assets, target);
  MakeSkeletons(assets, target);
  MakeLists(target);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "content: " << error.what() << '\n';
  return 1;
}
