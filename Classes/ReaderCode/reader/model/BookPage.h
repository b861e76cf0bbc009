#pragma once

#include "ui/view/Theme.h"

#include <QRectF>

/// Where a page of a book stands on the screen, in points. Its style sheet is handed the same sizes.
struct BookPage {
    static constexpr double kTop = 13;
    /// The line below the page, with the title and the page number.
    static constexpr double kFooter = 42;

    static constexpr double kWidth = Metric::screenWidth;
    static constexpr double kHeight = Metric::screenHeight - kTop - kFooter;
    static constexpr QRectF kFrame{0, kTop, kWidth, kHeight};
};
