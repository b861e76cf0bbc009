#pragma once

#include "core/Setting.h"
#include "ui/lists/ScrollView.h"

class ImageView;
class Label;
class Spinner;

/// What a pull past the end of a list uncovers. The list's delegate passes on its scrolling and the end of its drags.
class RefreshTableHeaderView : public View {
public:
    enum class Direction { LoadMore, Refresh, Sync, LoginPrompt };
    enum class State { Normal, Ready, Loading };

    /// The user default with the time of the last refresh, which the Refresh kind shows.
    static inline const Setting<QDateTime> lastRefresh{"RefreshTableView_LastRefresh"};

    /// Becomes part of `list`: 35 high under its content for LoadMore, else 65 high above it.
    RefreshTableHeaderView(ScrollView* list, Direction direction);

    /// A pull was let go far enough, or a key goes on down from the end of the list. The view is loading by now, and
    /// holds the list open until it is told to finish.
    std::function<void()> onTriggerRefresh;
    /// While this answers true, pulls trigger nothing.
    std::function<bool()> isDataSourceLoading;

    Direction direction() const { return direction_; }
    /// Between the kinds that stand above the list.
    void setDirection(Direction direction);
    State state() const { return state_; }

    void refreshScrollViewDidScroll();
    void refreshScrollViewDidEndDragging();
    /// Shows the loading look and holds the list open, as a pull would, without calling back.
    void beginLoading();
    void refreshScrollViewDataSourceDidFinishedLoading();

    bool keyPressed(const QKeyEvent& key) override;

protected:
    void layoutSubviews() override;

private:
    void trigger();
    void setState(State state);
    void followContent();
    void holdListOpen(bool open);
    bool isPulledFarEnough() const;
    bool isBusy() const;

    ScrollView* list_;
    Direction direction_;
    State state_ = State::Normal;
    ImageView* arrow_;
    Spinner* ring_;
    Label* status_;
    Label* lastUpdated_;
};
