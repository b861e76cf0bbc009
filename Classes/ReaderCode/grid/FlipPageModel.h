#pragma once

/// How the pages of a GridView turn.
enum class FlipPageModel {
    FlatFlip = 0,       ///< a pan swings half of the page about the middle
    BookCurl = 1,       ///< a pan curls the page from a corner
    Swipes = 2,         ///< a swipe slides to the next page
    Paging = 3,         ///< scrolling, a page at a time
    FreeScrolling = 4,  ///< scrolling without pages
    ReportedSwipes = 5, ///< swipes go to the delegate, and nothing else happens
    EagerSwipes = 6,    ///< like Swipes, without waiting for the former slide; any other number means this too
};

/// The turn is drawn from pictures of the pages, over a grid that has already jumped.
constexpr bool isDrawnTurn(FlipPageModel model)
{
    return model == FlipPageModel::FlatFlip || model == FlipPageModel::BookCurl;
}

/// What is played over a reload.
enum class PageAnimation {
    None,
    FlipDown,
    FlipDownBouncing,
    FlipUp,
    FlipBackward,
    FlipForward,
    CurlBackward,
    CurlForward,
};
