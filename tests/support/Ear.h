#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/audio/Audio.h"
#include "platform/resources/Resources.h"

/// Records the sounds that begin from now on, with their volume at that moment.
class Ear {
public:
    Ear() { platform::Audio::Current().SetOutput(std::make_unique<Output>(*this)); }
    ~Ear() { platform::Audio::Current().SetOutput(nullptr); }

    /// How often the clip with this path has begun.
    int Count(std::string_view path) const {
        return static_cast<int>(std::ranges::count(begun, ClipOf(path), &Begun::clip));
    }
    float Loudest(std::string_view path) const {
        float loudest = 0;
        for (auto clip = ClipOf(path); auto& each : begun) {
            if (each.clip == clip) loudest = std::max(loudest, each.loudness);
        }
        return loudest;
    }
    void Forget() { begun.clear(); }

private:
    struct Begun {
        std::shared_ptr<platform::Clip> clip;
        float loudness;
    };
    struct Output : platform::AudioOutput {
        explicit Output(Ear& ear) : ear(ear) {}
        void Update(std::span<platform::Sound* const> playing, const platform::Listener& listener) override {
            std::map<platform::Sound*, uint64_t> now;
            for (auto sound : playing) {
                now[sound] = sound->Beginning();
                auto before = known.find(sound);
                if (before == known.end() || before->second != sound->Beginning())
                    ear.begun.push_back({sound->clip, sound->LoudnessFor(listener)});
            }
            known = std::move(now);
        }
        Ear& ear;
        std::map<platform::Sound*, uint64_t> known;
    };
    static std::shared_ptr<platform::Clip> ClipOf(std::string_view path) {
        return platform::Resources::Current().LoadClip(path);
    }

    std::vector<Begun> begun;
};
