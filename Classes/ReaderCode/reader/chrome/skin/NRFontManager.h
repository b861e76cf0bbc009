#pragma once

#include "ui/view/Theme.h"

#include <optional>

/// The typeface that the reader's texts are set in. Main thread only.
class NRFontManager {
public:
    static inline const QString kReaderFace = QStringLiteral("ReaderSans");
    static inline const QString kSystemFace = QStringLiteral("Helvetica");

    static NRFontManager& sharedManager();

    /// As it is stored.
    QString currentFontDesc() const;
    /// `style` in that face: the reader's own is the serif of the table of type, the system's its sans. Nothing for a
    /// face that views cannot draw.
    static std::optional<TextStyle> fontWithFace(const QString& desc, TextStyle style);
    /// `style` in the current face, or as it is.
    TextStyle inCurrentFace(TextStyle style) const;

private:
    /// A stored face that is neither of the two gives way to the system's.
    NRFontManager();
};
