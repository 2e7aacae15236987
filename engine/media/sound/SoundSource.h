#pragma once
#include "engine/media/sound/Clip.h"
#include "engine/scene/Node.h"

namespace Engine {

class ComponentRegistry;

/// One play of a clip. It lasts as long on the game's clock whether anybody hears it or not.
class Voice;

/// Plays one clip, and any number of short ones over it.
class SoundSource : public Component {
 public:
  float Volume = 1;   // heard at once, also while it plays
  bool Loop = false;  // counts from the next start

  /// Another clip stops the source.
  void SetClip(ClipRef clip);
  const ClipRef& Clip() const { return _clip; }
  /// From the beginning, or on from where it was paused.
  void Play();
  void Pause();
  /// Also cuts the clips that play once.
  void Stop();
  bool Playing() const;
  /// Over all others. Its own volume is multiplied with that of the source.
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
  std::vector<std::shared_ptr<Voice>> _voices;  // that one too
};

/// Lets layouts name sound sources, and resources be clips.
void RegisterSoundTypes(ComponentRegistry& kinds);

}  // namespace Engine
