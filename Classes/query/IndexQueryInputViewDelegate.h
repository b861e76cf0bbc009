#pragma once

#include <QString>

/// What the search bars report.
class IndexQueryInputViewDelegate {
public:
    virtual ~IndexQueryInputViewDelegate() = default;

    /// The prompt of an idle bar was pressed.
    virtual void queryWordTapped() {}
    virtual void btnCameraTapped() {}

    virtual void textBeginToInput(const QString& text) {}
    virtual void textDidChange(const QString& text) {}
    /// Return, with a text that is not blank and not trimmed.
    virtual void invokeQuery(const QString& text) {}
    virtual void invokeCancel() {}
    virtual void invokeLanguageSelection() {}
};
