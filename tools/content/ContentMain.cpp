// content ROOT HOST CLIENT: makes what the content host serves, and what of it ships with the client, out of the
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

// Texts are drawn on several threads, for each of which it keeps something.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\n"; }

int main(int count, char** arguments) try {
  if (count != 4) throw std::runtime_error("usage: content ROOT HOST CLIENT");
  const World world(arguments[1]);
  const std::string assets = world.Path("assets"), host = arguments[2], client = arguments[3];
  std::string faults;
  for (const auto& fault : world.UnknownCodes()) faults += fault + "\n";
  for (const auto& fault : FaultsOf(world)) faults += fault + "\n";
  if (!faults.empty()) throw std::runtime_error(faults);

  Works works(host, "things"), shipped(client, "sprouts");
  const auto madeBy = [&](std::initializer_list<const char*> files) {
    std::vector<std::string> code;
    for (const char* const file : files) code.push_back(world.Path(fmt::format("tools/content/{}.cpp", file)));
    works.MadeBy(code);
  };
  madeBy({"Drawing", "Bundles", "Furniture"});
  AddFurniture(works, world);
  madeBy({"Drawing", "Goods"});
  AddPlants(works, world);
  AddThumbnails(works, world);
  madeBy({"Drawing", "Bundles", "Others"});
  AddOthers(works, world);
  madeBy({"Drawing", "Bundles", "Cards"});
  AddCards(works, world);
  madeBy({"Drawing", "Bundles", "Views"});
  AddViews(works, world);
  AddSprouts(shipped, world);
  for (const auto& file : world.Unused([&](auto& file) { return works.Uses(file) || shipped.Uses(file); })) {
    faults += file + ": nothing is made of this drawing\n";
  }
  if (!faults.empty()) throw std::runtime_error(faults);
  works.Run();
  shipped.Run();

  MakeAvatars(assets, host, client);
  MakePortraits(world, host);
  MakeAnimals(assets, host);
  MakeSkeletons(assets, host);
  MakeLists(host);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "content: " << error.what() << '\n';
  return 1;
}
