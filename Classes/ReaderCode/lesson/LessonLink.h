#pragma once

#include <QString>

/// What a link in a lesson's page asks for, unless it is a command.
struct LessonLink {
    enum class Kind {
        None,
        SpeakBritish,
        SpeakAmerican,
        Back,
        /// A word's page, which only interrupts the reading.
        Query,
        /// The same, ending it.
        Dictionary,
        Feedback,
        Web,
        /// Another file of the lesson.
        File,
    };

    static LessonLink parse(const QString& text);

    Kind kind = Kind::None;
    /// The word, the address, or the path as the page has written it.
    QString value;
    /// What follows the path: "?query#fragment", or a part of that.
    QString rest;

    bool operator==(const LessonLink&) const = default;
};
