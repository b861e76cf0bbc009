#pragma once

#include <QImage>

#include <memory>

/// Reads printed English. Used by one thread at a time, and never by the main one.
class Recogniser {
public:
    struct Word {
        QString text;
        QRect box;
        /// From 0 to 1.
        double confidence = 0;
    };

    /// Loads Tesseract and its language data from the app's resources, which takes some tenths of a second. Null when
    /// either is missing.
    static std::unique_ptr<Recogniser> load();

    virtual ~Recogniser() = default;

    /// The words in a picture of dark print on light ground, without the punctuation around them, but for a hyphen at
    /// the end.
    virtual QList<Word> read(const QImage& picture) = 0;
};
