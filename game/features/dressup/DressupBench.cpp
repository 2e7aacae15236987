// Measures trying on clothes: the time until a piece is visible, the longest frame, and memory.
#include <unistd.h>

#include <filesystem>

#include "engine/async/Task.h"
#include "engine/base/Files.h"
#include "engine/data/CompressedPicture.h"
#include "engine/data/KeyValueStore.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/features/dressup/DressupView.h"
#include "game/framework/MainPresenterMock.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;

/// Server without pictures of clothes.
struct Root final : MainPresenterMock {
  Halvo::ContentLoader* ContentLoader() override { return nullptr; }
};

class Mirror {
 public:
  using Frame = std::function<void()>;

  explicit Mirror(bool isDrawn = true) {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    KeyValueStore::Open(_folder + "/preferences.json");
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    if (isDrawn) Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
    AvatarCreator::SetLoader(&_sheets);
    MainPresenterMock::Answer = [](const std::shared_ptr<ServerRequestCommand>& command) {
      std::string list;
      for (int i = 0; i < 45; ++i)
        list += (i ? "," : "") + std::string(R"({"code":"cloth_foot_)") + std::to_string(i) + "\"}";
      command->OnExecute(
          command->ReadReply(*Json::Parse(R"({"page":1,"maxpage":9,"total":400,"list":[)" + list + "]}")));
    };
    Node::Create("eye").Add<Camera>().HalfHeight = 640;
    _root = Node::Create("root").Add<Root>();
    const auto self = std::make_shared<AvatarData>();
    self->Body = std::make_shared<BodyData>();
    self->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*self);
    self->Body->Item = {"cloth_other_top-stripes_standard",  "cloth_body_standard-overall_bg_1711",
                        "cloth_foot_standard-boots_kh_1711", "cloth_wig_curl-_-2010_hill",
                        "cloth_head_straw_pk_2010",          "cloth_other_standard-scarf_kh_1711"};
    _root->SetSelfAvatarData(self, true);
    Open(Step);
    for (int i = 0; i < 60; ++i) Step();
  }
  ~Mirror() {
    World::Close();
    AvatarCreator::SetLoader(nullptr);
    MainPresenterMock::Answer = {};
    Window::Close();
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  static void Step() { World::Step(FRAME); }
  void Open(const Frame& frame) {
    _root->PipeScene({ProjectScene::Dressup(), "IsOpen"}, true);
    while (!World::FindComponent<DressupView>() || !Preview().AvatarView()) frame();
  }
  void Close(const Frame& frame) {
    World::FindComponent<DressupView>()->CloseButton().OnClick(Pointer());
    while (World::FindComponent<DressupView>()) frame();
  }
  /// Taps a piece and waits until it is put on or taken off.
  void Choose(const Frame& frame) {
    const auto piece = std::make_shared<UserClothData>();
    piece->Code = "cloth_other_glasses-_-2010_hill";
    const AvatarView* const before = Preview().AvatarView();
    auto& list = World::FindComponent<DressupView>()->List();
    list.OnTouchedItem(piece);
    for (int i = 0; i < DOUBLE_TAP; ++i) frame();
    list.OnSelectedItem(piece);
    while (Preview().AvatarView() == before) frame();
    _wears = !_wears;
  }
  /// The same avatar without the screen around it, as a reference.
  void Compose() {
    const auto data = _root->GetSelfAvatarData()->Clone();
    if (_wears) data->Body->Item.push_back("cloth_other_glasses-_-2010_hill");
    Node& figure = AvatarView::Make();
    Node& stage = Node::Create("stage");
    bool isDone = false;
    Start(stage, [&]() -> Task<> {
      co_await UIAvatarView::Create(figure, data, SortingLayerDefine::BaseUI, stage, true, false);
      isDone = true;
    });
    while (!isDone) Step();
    stage.Destroy();
  }

 private:
  static constexpr int DOUBLE_TAP = 6;  // in frames
  static DressupPreviewView& Preview() { return World::FindComponent<DressupView>()->Preview(); }

  const std::string _folder = std::filesystem::temp_directory_path() / ("mirror" + std::to_string(getpid()));
  FolderAvatarLoader _sheets;
  WeakRef<Root> _root;
  bool _wears = false;
};

const Bench::Row CHANGE("dress-change", 1.3, [] {
  Mirror mirror;
  return Bench::Compare([&] { mirror.Choose(Mirror::Step); }, [&] { mirror.Compose(); });
});

const Bench::Row STALL("dress-stall", 1.5, [] {
  Mirror mirror;
  return Bench::MeasureLongestFrame([&](auto& frame) { mirror.Choose(frame); });
});

const Bench::Row OPEN("dress-open", 2, [] {
  Mirror mirror;
  return Bench::MeasureLongestFrame([&](auto& frame) {
    mirror.Close(Mirror::Step);
    mirror.Open(frame);
  });
});

// Nothing is drawn here, since memory of the graphics driver and the atlas varies by 100 MB.
const Bench::Row MEMORY("dress-memory", 1.05, [] {
  Mirror mirror(false);
  const auto after = [&](int changes) {
    for (int i = 0; i < changes; ++i) mirror.Choose(Mirror::Step);
    for (int i = 0; i < 30; ++i) Mirror::Step();
    CompressedPicture::Trim();
    return Bench::Memory();
  };
  CompressedPicture::Trim();  // frees what other measures have cached
  const double few = after(10);
  return Bench::Result{after(90), few};
});

}  // namespace
}  // namespace Halvo
