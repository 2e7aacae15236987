// Scenes call each other's methods by name. A presenter publishes its methods: it adds them to a MethodTable, which
// finds them by name. Checks that each called name is published, and takes as many arguments as the call has. Of
// overloaded methods and of calls with a list, several numbers of arguments are possible.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

constexpr size_t ANY = size_t(-1);  // unknown number of arguments

struct Publisher {
  std::map<std::string, std::set<size_t>> names;  // possible numbers of arguments, by name
  std::set<std::string> bases;
  std::string folder;
  bool hasParts = false;  // other classes in the folder publish methods for this one, as in topic->Publish(calls)
};

/// All calls by name in the game, and all names that its classes publish.
struct Sources {
  struct Call {
    std::string scene, name;
    size_t with;
    std::string file;
    auto operator<=>(const Call&) const = default;
  };
  std::set<Call> called;
  std::map<std::string, Publisher> publishers;

  /// Headers must be read first, since they declare the methods' parameters.
  void Read(const std::string& file, const std::string& text) {
    ReadCalls(file, text);
    ReadParts(file, text);
    ReadMethods(file, text);
    for (size_t at = 0; (at = text.find("(MethodTable&", at)) != text.npos; ++at) {
      const std::string function = WordBefore(text, at);  // Publish, or a part of it such as PublishWindows
      if (function.starts_with("Publish")) ReadPublisher(file, text, at - function.size());
    }
  }

  bool Publishes(const std::string& type, const std::string& name, size_t with = ANY) const {
    const auto found = publishers.find(type);
    if (found == publishers.end()) return false;
    const Publisher& it = found->second;
    const auto has = [&](const Publisher& one) {
      const auto forms = one.names.find(name);
      return forms != one.names.end() && (with == ANY || forms->second.contains(with) || forms->second.contains(ANY));
    };
    return has(it) || std::ranges::any_of(it.bases, [&](auto& base) { return Publishes(base, name, with); }) ||
           (it.hasParts && std::ranges::any_of(publishers, [&](auto& other) {
              return other.second.folder == it.folder && has(other.second);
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

  /// Finds the classes that publish methods for a presenter: its base class, and the classes of its fields.
  void ReadParts(const std::string& file, const std::string& text) {
    constexpr std::string_view BASE = " : public ";
    for (size_t at = 0; (at = text.find("Presenter final", at)) != text.npos; ++at) {
      const size_t end = text.find(' ', at), base = text.find(BASE, at);
      if (base < text.find('{', at)) publishers[WordBefore(text, end)].bases.insert(WordAt(text, base + BASE.size()));
    }
    const std::string type = std::filesystem::path(file).stem();
    if (!type.ends_with("Presenter") || !file.ends_with(".h")) return;
    for (size_t at = 0; (at = text.find(" WeakRef<", at)) != text.npos;) {
      publishers[type].bases.insert(WordAt(text, at += 9));
    }
  }

  /// Counts the arguments between the bracket at `open` and its end, and returns that position, too.
  static std::pair<size_t, size_t> CountArguments(const std::string& text, size_t open, bool isDeclared = false) {
    const std::string_view opens = isDeclared ? "({[<" : "({[", closes = isDeclared ? ")}]>" : ")}]";
    size_t count = 0, end = open + 1;
    bool isQuoted = false, isEmpty = true;
    for (int depth = 1; end < text.size(); ++end) {
      const char c = text[end];
      if (c == '"' && text[end - 1] != '\\') isQuoted = !isQuoted;
      if (isQuoted) continue;
      depth += int(opens.find(c) != opens.npos) - int(closes.find(c) != closes.npos);
      if (depth == 0) break;
      isEmpty &= bool(std::isspace(c));
      count += c == ',' && depth == 1;
    }
    return {isEmpty ? 0 : count + 1, end};
  }

  /// Stores the numbers of parameters by "Class::Method".
  void ReadMethods(const std::string& file, const std::string& text) {
    if (!file.ends_with(".h")) return;
    for (size_t at = 0; (at = text.find('(', at)) != text.npos; ++at) {
      const std::string name = WordBefore(text, at);
      const size_t type = std::max(text.rfind("\nclass ", at) + 1, text.rfind("\nstruct ", at) + 1);
      if (name.empty() || type == 0) continue;
      _parameters[WordAt(text, text.find(' ', type) + 1) + "::" + name].insert(CountArguments(text, at, true).first);
    }
  }

  /// Finds calls such as ProjectScene::Quest(), "OnOpen", 3 or ProjectScene::Parse("Quest"), "OnOpen". Also finds calls
  /// through a variable, as after `auto& hud = ProjectScene::GlobalUI()`, or a function that returns the scene.
  void ReadCalls(const std::string& file, std::string text) {
    std::erase_if(text, [](char c) { return std::isspace(c); });
    // Scenes by the text that names them in calls. A variable names its scene from its definition on.
    std::map<std::string, std::map<size_t, std::string>> scenes;
    constexpr std::string_view SCENE = "ProjectScene::", PARSE = "Parse(\"";
    for (size_t at = 0; (at = text.find(SCENE, at)) != text.npos;) {
      const size_t start = at;
      at += SCENE.size();
      const bool isParsed = text.compare(at, PARSE.size(), PARSE) == 0;
      if (isParsed) at += PARSE.size();
      const std::string scene = WordAt(text, at),
                        written = text.substr(start, at + scene.size() - start) + (isParsed ? "\")" : "()");
      if (text.compare(start, written.size(), written) != 0) continue;  // the name of a type
      scenes[written][0] = scene;
      if (text[start - 1] == '=' && text[start - 2] != '=') scenes[WordBefore(text, start - 1)][start] = scene;
      for (const std::string_view function : {"(){return", "()const{return"}) {
        if (start > function.size() && text.compare(start - function.size(), function.size(), function) == 0) {
          scenes[WordBefore(text, start - function.size()) + "()"][0] = scene;
        }
      }
    }
    for (auto& [written, places] : scenes) {
      const std::string call = written + ",\"";
      for (size_t at = 0; (at = text.find(call, at)) != text.npos;) {
        const char before = text[at - 1];
        const std::string by = WordBefore(text, at - 1);
        at += call.size();
        if (before != '(' && before != '{') continue;
        const auto later = places.upper_bound(at);
        if (later == places.begin()) continue;
        called.insert({std::prev(later)->second, WordAt(text, at), CountGiven(text, at - call.size() - 1, by), file});
      }
    }
  }

  /// Counts the arguments after scene and name, for the functions of SceneCalls.
  static size_t CountGiven(const std::string& text, size_t open, const std::string& by) {
    const size_t count = CountArguments(text, open).first;
    const bool isKnown =
        by == "Pipe" || by == "PipeWakeIfNotRunning" || by == "Reciprocate" || by == "OpenBehindLoading";
    const size_t name = text.find(",\"", open), list = text.find("\",{", open);
    if (list == text.find('"', name + 2)) return ANY;  // the arguments are a list
    return isKnown ? count - 2 : by == "Ask" ? count - 3 : ANY;
  }

  void ReadPublisher(const std::string& file, const std::string& text, size_t at) {
    const size_t open = text.find_first_of("{;", at);
    if (open == text.npos || text[open] == ';') return;  // a declaration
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
    for (size_t i = 0; (i = body.find('"', i)) != body.npos;) {  // includes names in a list
      const std::string name = WordAt(body, ++i);
      names[name].merge(TakenBy(body, i + name.size()));
    }
    for (size_t i = 0; (i = body.find("::Publish(", i)) != body.npos; ++i) bases.insert(WordBefore(body, i));
  }

  /// Returns the possible numbers of parameters of the lambda or method after a published name.
  std::set<size_t> TakenBy(const std::string& body, size_t at) const {
    const size_t end = body.find_first_of("[;&", at);
    if (end == body.npos || body[end] == ';') return {ANY};
    if (body[end] == '[') {
      const size_t open = CountArguments(body, end).second + 1;
      if (body[open] != '(') return {body[open] == ' ' || body[open] == '{' ? 0 : ANY};
      return {CountArguments(body, open, true).first};
    }
    const std::string type = WordAt(body, end + 1), method = WordAt(body, end + 1 + type.size() + 2);
    const auto found = _parameters.find(type + "::" + method);
    return found == _parameters.end() ? std::set{ANY} : found->second;
  }

  std::map<std::string, std::set<size_t>> _parameters;
};

std::string ReadAll(const std::string& path) {
  std::stringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

TEST(Calls, HavePublishers) {
  Sources sources;
  for (const char* const kind : {".h", ".cpp"}) {
    for (auto& entry : std::filesystem::recursive_directory_iterator("game")) {
      const std::string path = entry.path().string();
      if (entry.path().extension() != kind || path.ends_with("Test.cpp") || path.ends_with("Bench.cpp")) continue;
      sources.Read(path, ReadAll(path));
    }
  }
  ASSERT_TRUE(sources.Publishes("BasePresenter", "LockLocalScreen"));
  ASSERT_FALSE(sources.called.empty());
  for (auto& call : sources.called) {
    const std::string presenter = call.scene + "Presenter";
    EXPECT_TRUE(sources.Publishes(presenter, call.name))
        << call.file << " calls " << call.name << ", which no " << presenter << " publishes";
    if (!sources.Publishes(presenter, call.name)) continue;
    EXPECT_TRUE(sources.Publishes(presenter, call.name, call.with))
        << call.file << " calls " << call.name << " of " << presenter << " with " << call.with << " arguments";
  }
}

TEST(Calls, WrongNamesAndNumbersAreFound) {
  Sources sources;
  sources.Read("a.h", "\nclass Bag {\n  void Put(const std::map<int, int>& what, int where = 0);\n};\n");
  sources.Read(
      "a.cpp",
      "void QuestPresenter::Publish(MethodTable& calls) {\n  BasePresenter::Publish(calls);\n"
      "  calls.Add(\"OnOpen\", [this](int a, int b) { Open(); });\n  calls.Add(\"OnClose\", *this, &Bag::Put);\n}\n"
      "struct BasePresenter : C {\n  void Publish(MethodTable& calls) override { calls.Add(\"IsOpen\", [] {}); }\n};\n"
      "Pipe(ProjectScene::Quest(),\n     \"OnOpen\", f(1, 2));\nPipe(ProjectScene::Parse(\"Bag\"), \"Fill\");"
      "auto& quest = ProjectScene::Quest();\nif (Ask(quest, \"IsOpen\", false)) return;");
  EXPECT_EQ(sources.called,
            (std::set<Sources::Call>{
                {"Quest", "OnOpen", 1, "a.cpp"}, {"Bag", "Fill", 0, "a.cpp"}, {"Quest", "IsOpen", 0, "a.cpp"}}));
  const std::tuple<const char*, size_t, bool> methods[]{{"OnOpen", 2, true},  {"OnOpen", 1, false},
                                                        {"OnClose", 2, true}, {"OnClose", 0, false},
                                                        {"IsOpen", 0, true},  {"Onopen", 2, false}};
  for (auto& [name, with, isThere] : methods)
    EXPECT_EQ(sources.Publishes("QuestPresenter", name, with), isThere) << name;
  EXPECT_FALSE(sources.Publishes("AreaPresenter", "OnOpen"));
}

}  // namespace
