#pragma once
#include <string>
#include <vector>

namespace QNKit {

/// File format for the list of sound effects, in groups, and music.
struct SoundDefine {
  struct SE {
    std::string Name, FileName;

    void Describe(auto& field) {
      field("name", Name);
      field("fileName", FileName);
    }
  };
  struct SEGroup {
    std::string GroupName;
    std::vector<SE> Se;

    void Describe(auto& field) {
      field("groupName", GroupName);
      field("se", Se);
    }
  };
  struct BGM {
    std::string Name, FileName;
    float LoopSTime = 0, LoopETime = 0;  // start and end of the loop in seconds

    void Describe(auto& field) {
      field("name", Name);
      field("fileName", FileName);
      field("loopSTime", LoopSTime);
      field("loopETime", LoopETime);
    }
  };

  std::vector<SEGroup> SeGroup;
  std::vector<BGM> Bgm;

  void Describe(auto& field) {
    field("seGroup", SeGroup);
    field("bgm", Bgm);
  }
};

}  // namespace QNKit
