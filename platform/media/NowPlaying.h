#pragma once

#include <QString>

#include <chrono>
#include <functional>
#include <memory>

/// While it lives, the desktop shows what is playing and its media keys lead here (MPRIS). Without a session bus it
/// does nothing. Main thread only; of several, the newest holds.
class NowPlaying {
public:
    struct State {
        QString title;
        QString album;
        bool isPlaying = false;
        std::chrono::milliseconds duration{};
        bool hasPrevious = false;
        bool hasNext = false;

        bool operator==(const State&) const = default;
    };

    /// What the desktop may ask for. None of these may delete the NowPlaying.
    class Remote {
    public:
        virtual ~Remote() = default;
        virtual void play() = 0;
        virtual void pause() = 0;
        virtual void previous() = 0;
        virtual void next() = 0;
        virtual void seek(std::chrono::milliseconds position) = 0;
        virtual std::chrono::milliseconds position() const = 0;
    };

    NowPlaying(Remote& remote, const State& state);
    ~NowPlaying();

    void update(const State& state);
    /// The position has jumped. The desktop follows steady playing by itself.
    void didSeek();

private:
    class Service;
    std::unique_ptr<Service> service_;
};
