#pragma once
#include "engine/media/sound/Clip.h"
#include "engine/scene/Node.h"

namespace Engine {

class ComponentRegistry;

/// A clip that is playing. It takes the same time of the game's clock whether it can be heard or not.
class Voice;

/// Plays one clip, and any number of short ones at the same time.
class SoundSource : public Component {
 public:
  float Volume = 1;   // changes take effect while a clip plays, too
  bool Loop = false;  // used by the next Play()

  /// Sets the clip. If it differs from the current one, stops playing.
  void SetClip(ClipRef clip);
  const ClipRef& Clip() const { return _clip; }
  /// Starts the clip, or continues it after Pause().
  void Play();
  void Pause();
  /// Stops all sounds, including those of PlayOnce().
  void Stop();
  bool Playing() const;
  /// Plays a clip once, in addition to all others. `volume` is multiplied with the source's `Volume`.
  void PlayOnce(ClipRef clip, float volume = 1);

  void OnPause(bool paused) override;
  void Describe(auto& field) {
    field("clip", _clip, Optional);
    field("volume", Volume);
    field("loop", Loop);
  }

 private:
  std::shared_ptr<Voice> Start(const ClipRef& clip, float volume, bool loop);

  ClipRef _clip;
  std::shared_ptr<Voice> _main;
  std::vector<std::shared_ptr<Voice>> _voices;  // including `_main`
};

/// Registers sound sources for layouts, and clips as a kind of asset.
void RegisterSoundTypes(ComponentRegistry& kinds);

}  // namespace Engine
