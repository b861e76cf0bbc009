#pragma once

#include "core/Lifetime.h"

class KemlinOCRViewController;
class Recogniser;
class ViewController;

/// The way to the camera screen. It costs nothing until it is first taken; then the recogniser is loaded, and the
/// screen is made and kept.
class CameraLookup {
public:
    /// Pushes the screen onto the stack of `from`, or says why it cannot.
    void open(ViewController& from);

private:
    void openCamera(ViewController& from);
    void didLoad(std::shared_ptr<Recogniser> recogniser, ViewController* from);
    void push(ViewController& from);

    std::shared_ptr<KemlinOCRViewController> ocrViewController_;
    bool loading_ = false;
    Lifetime lifetime_;
};
