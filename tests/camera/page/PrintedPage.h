#pragma once

#include <QImage>

/// What a webcam sees of a page of running text that is held so that one word lies under the camera screen's aim.
struct PrintedPage {
    static constexpr QSize kFrame{1280, 720};
    /// Where the word box is in such a frame.
    static constexpr QRect kWordBox{466, 107, 349, 76};

    /// The words of a story, with their punctuation.
    static QStringList story();
    static PrintedPage aimedAt(const QString& wordOfTheStory);

    QStringList words = story();
    qsizetype aimed = 0;
    /// From the word's middle to the aim, as shares of its width and of the type's size.
    QPointF miss;
    QString family = "DejaVu Serif";
    int pixelSize = 26;
    QColor ink{45, 42, 40};
    QColor paper{226, 222, 212};
    double degreesAskew = 0;
    /// Standard deviations, in pixels and in grey levels.
    double blur = 0;
    double noise = 0;
    /// How much light a shadow takes away whose edge runs through the aimed word.
    double shadow = 0;

    QImage photograph() const;
};
