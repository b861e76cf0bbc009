#pragma once

#include "readermodel/NRBookInfo.h"

/// What the overlay and the contents ask of the reading screen. They keep none of it.
class NRBookControllerInfoSource {
public:
    virtual ~NRBookControllerInfoSource() = default;

    /// Null while no book is open.
    virtual NRBookInfo* infoSourceForBookInfo() = 0;
    virtual const Column& infoSourceForBookColumn() = 0;
    virtual bool infoSourceForIsPreview() = 0;
    /// Some section is being loaded or measured.
    virtual bool infoSourceForIsLoading() = 0;
    /// The section on show is.
    virtual bool infoSourceForIsVisiableLoading() = 0;
    virtual int infoSourceForCurrentPageIndex() = 0;
    /// The combined section that holds the current page; null while there is none.
    virtual const Section* infoSourceForCurrentSection() = 0;
    /// A jump has left a page.
    virtual bool infoSourceCanJumpBack() = 0;
};
