#pragma once

#include "translate/LanguagePair.h"

/// A text and what became of it. Whatever shows, stores or speaks a translation takes text and pair from here: the
/// input box and the chosen pair may have changed since.
struct Translation {
    enum class Status {
        Complete,
        /// The learner stopped it: `text` is the sentences that were finished.
        Stopped,
        Failed,
    };

    QString source;
    LanguagePair pair = LanguagePair::at(0);
    /// Empty when it failed.
    QString text;
    Status status = Status::Complete;

    /// The language in which `text` is read aloud.
    QString audioLanguage() const;
};
