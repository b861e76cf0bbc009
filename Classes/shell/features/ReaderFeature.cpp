#include "books/DataEngine.h"
#include "core/SerialQueue.h"
#include "kit/Routes.h"
#include "reader/NRBookController.h"
#include "shell/features/Features.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Toast.h"

namespace {

class ReaderFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().openBook = [](ViewController& from, const QString& bookId) {
            NavigationController& stack = *from.navigationController();
            // From the reader to the book's details, and there to "read" again.
            for (const auto& screen : stack.screens()) {
                const auto* open = dynamic_cast<NRBookController*>(screen.get());
                if (open && open->bookInfo().bookId() == bookId)
                    return stack.popTo(open);
            }
            // A novel of thousands of chapters has a catalog that takes a while to read. Held by the answer, the book
            // is found open by its screen.
            static auto* const queue = new SerialQueue("opened books");
            queue->run(
                from, [bookId] { return DataEngine::sharedInstance().openBook(bookId); },
                [&from, bookId](const std::shared_ptr<OpenBook>&) { show(from, bookId); });
        };
    }

private:
    static void show(ViewController& from, const QString& bookId)
    {
        // A second tap finds the reader of the first in front.
        if (!from.isActive())
            return;
        if (auto reader = NRBookController::forBook(bookId))
            from.navigationController()->push(std::move(reader));
        else
            Toast::show("这本书打不开，请重新下载", Toast::kLasting);
    }
};

} // namespace

std::unique_ptr<Feature> makeReaderFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<ReaderFeature>(app);
}
