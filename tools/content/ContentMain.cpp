// content ASSETS HOST CLIENT: makes what the content host serves, and what of it ships with the client.
#include <iostream>

#include "tools/content/Animals.h"
#include "tools/content/Avatar.h"
#include "tools/content/Skeletons.h"

int main(int count, char** arguments) try {
  if (count != 4) throw std::runtime_error("usage: content ASSETS HOST CLIENT");
  Content::MakeAvatars(arguments[1], arguments[2], arguments[3]);
  Content::MakeAnimals(arguments[1], arguments[2]);
  Content::MakeSkeletons(arguments[1], arguments[2]);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "content: " << error.what() << '\n';
  return 1;
}
