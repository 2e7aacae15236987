// Scenes call each other by name. Here all names that the code calls meet those that the presenters publish.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

struct Publisher {
  std::set<std::string> names, bases;
  std::string folder;
  bool hasParts = false;  // others in the folder publish for it: topic->Publish(calls)
};

/// Of the whole game: what is called, as scene and name, and what classes publish.
struct Sources {
  std::map<std::pair<std::string, std::string>, std::string> called;  // with the file that does
  std::map<std::string, Publisher> publishers;

  void Read(const std::string& file, const std::string& text) {
    ReadCalls(file, text);
    ReadParts(file, text);
    for (size_t at = 0; (at = text.find("(Calls&", at)) != text.npos; ++at) {
      const std::string function = WordBefore(text, at);  // Publish, or a part of it, such as PublishWindows
      if (function.starts_with("Publish")) ReadPublisher(file, text, at - function.size());
    }
  }

  bool Publishes(const std::string& type, const std::string& name) const {
    const auto found = publishers.find(type);
    if (found == publishers.end()) return false;
    const Publisher& it = found->second;
    return it.names.contains(name) ||
           std::ranges::any_of(it.bases, [&](auto& base) { return Publishes(base, name); }) ||
           (it.hasParts && std::ranges::any_of(publishers, [&](auto& other) {
              return other.second.folder == it.folder && other.second.names.contains(name);
            }));
  }

 private:
  static std::string WordAt(const std::string& text, size_t start) {
    size_t end = start;
    while (end < text.size() && (std::isalnum(text[end]) || text[end] == '_')) ++end;
    return text.substr(start, end - start);
  }
  static std::string WordBefore(const std::string& text, size_t end) {
    size_t start = end;
    while (start > 0 && (std::isalnum(text[start - 1]) || text[start - 1] == '_')) --start;
    return text.substr(start, end - start);
  }

  /// Parts from other folders are fields of the presenter.
  void ReadParts(const std::string& file, const std::string& text) {
    const std::string type = std::filesystem::path(file).stem();
    if (!type.ends_with("Presenter") || !file.ends_with(".h")) return;
    for (size_t at = 0; (at = text.find(" Ref<", at)) != text.npos;) {
      publishers[type].bases.insert(WordAt(text, at += 5));
    }
  }

  /// ProjectScene::Quest(), "OnOpen" or ProjectScene::Parse("Quest"), "OnOpen"
  void ReadCalls(const std::string& file, std::string text) {
    constexpr std::string_view SCENE = "ProjectScene::", PARSE = "Parse(\"";
    std::erase_if(text, [](char c) { return std::isspace(c); });
    for (size_t at = 0; (at = text.find(SCENE, at)) != text.npos;) {
      at += SCENE.size();
      const bool isParsed = text.compare(at, PARSE.size(), PARSE) == 0;
      if (isParsed) at += PARSE.size();
      const std::string scene = WordAt(text, at), then = isParsed ? "\"),\"" : "(),\"";
      if (text.compare(at + scene.size(), then.size(), then) != 0) continue;
      called.emplace(std::pair(scene, WordAt(text, at + scene.size() + then.size())), file);
    }
  }

  void ReadPublisher(const std::string& file, const std::string& text, size_t at) {
    const size_t open = text.find_first_of("{;", at);
    if (open == text.npos || text[open] == ';') return;  // only declared here
    const bool outside = text.compare(at - 2, 2, "::") == 0;
    const size_t type = std::max(text.rfind("class ", at) + 1, text.rfind("struct ", at) + 1);
    auto& [names, bases, folder, hasParts] =
        publishers[outside ? WordBefore(text, at - 2) : WordAt(text, text.find(' ', type) + 1)];
    size_t end = open + 1;
    for (int depth = 1; end < text.size() && depth > 0; ++end)
      depth += text[end] == '{' ? 1 : text[end] == '}' ? -1 : 0;
    const std::string body = text.substr(open, end - open);
    folder = std::filesystem::path(file).parent_path();
    for (const char* part : {"->Publish(", ".Publish("}) hasParts |= body.find(part) != body.npos;
    for (size_t i = 0; (i = body.find('"', i)) != body.npos;) names.insert(WordAt(body, ++i));  // also those of a list
    for (size_t i = 0; (i = body.find("::Publish(", i)) != body.npos; ++i) bases.insert(WordBefore(body, i));
  }
};

TEST(Calls, ReachWhatPresentersPublish) {
  Sources sources;
  for (auto& entry : std::filesystem::recursive_directory_iterator("game")) {
    const std::string path = entry.path().string(), end = entry.path().extension().string();
    if ((end != ".h" && end != ".cpp") || path.ends_with("Test.cpp") || path.ends_with("Bench.cpp")) continue;
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    sources.Read(path, text.str());
  }
  ASSERT_TRUE(sources.Publishes("BasePresenter", "LockLocalScreen"));
  ASSERT_FALSE(sources.called.empty());
  for (auto& [call, file] : sources.called) {
    const std::string presenter = call.first + "Presenter";
    if (!sources.publishers.contains(presenter)) continue;  // the scene is still to be written
    EXPECT_TRUE(sources.Publishes(presenter, call.second))
        << file << " calls " << call.second << ", which no " << presenter << " publishes";
  }
}

TEST(Calls, AMissingNameIsFound) {
  Sources sources;
  sources.Read("a",
               "void QuestPresenter::Publish(Calls& calls) {\n  BasePresenter::Publish(calls);\n"
               "  calls.Add(\"OnOpen\", [this] { Open(); });\n  calls.Add(\"OnClose\", *this, &X::Y);\n}\n"
               "struct BasePresenter : C {\n  void Publish(Calls& calls) override { calls.Add(\"IsOpen\", 1); }\n};\n"
               "Pipe(ProjectScene::Quest(),\n     \"OnOpen\", 1);\nPipe(ProjectScene::Parse(\"Bag\"), \"Fill\");");
  EXPECT_TRUE(sources.called.size() == 2 && sources.called.contains({"Quest", "OnOpen"}) &&
              sources.called.contains({"Bag", "Fill"}));
  for (const char* name : {"OnOpen", "OnClose", "IsOpen"})
    EXPECT_TRUE(sources.Publishes("QuestPresenter", name)) << name;
  EXPECT_FALSE(sources.Publishes("QuestPresenter", "Onopen") || sources.Publishes("AreaPresenter", "OnOpen"));
}

}  // namespace
