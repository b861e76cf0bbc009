#include "camera/recognition/Recogniser.h"

#include "core/LateLibrary.h"
#include "core/Paths.h"

#include <tesseract/capi.h>

namespace {

/// Tesseract reads nothing smaller.
constexpr int kSmallestSide = 10;
constexpr int kResolution = 300;

/// The functions of Tesseract's C interface, under their own names.
struct TesseractLibrary : LateLibrary {
    TesseractLibrary() : LateLibrary("tesseract", TESSERACT_MAJOR_VERSION) {}

#define IMPORT(name) const decltype(&::name) name = resolve<decltype(&::name)>(#name)
    IMPORT(TessBaseAPICreate);
    IMPORT(TessBaseAPIDelete);
    IMPORT(TessBaseAPIInit2);
    IMPORT(TessBaseAPISetVariable);
    IMPORT(TessBaseAPISetPageSegMode);
    IMPORT(TessBaseAPISetImage);
    IMPORT(TessBaseAPISetSourceResolution);
    IMPORT(TessBaseAPIRecognize);
    IMPORT(TessBaseAPIGetIterator);
    IMPORT(TessResultIteratorDelete);
    IMPORT(TessResultIteratorNext);
    IMPORT(TessResultIteratorGetUTF8Text);
    IMPORT(TessResultIteratorConfidence);
    IMPORT(TessResultIteratorGetPageIteratorConst);
    IMPORT(TessPageIteratorBoundingBox);
    IMPORT(TessDeleteText);
#undef IMPORT

    /// OpenMP's, if Tesseract was built with it.
    void (*const setParallelLevels)(int) =
        reinterpret_cast<void (*)(int)>(library.resolve("omp_set_max_active_levels"));
};

/// Tesseract knows where a word begins, but now and then lets its box run on over the rest of the line.
void endAtNeighbours(QList<Recogniser::Word>& words)
{
    for (qsizetype index = 0; index + 1 < words.size(); ++index) {
        QRect& box = words[index].box;
        if (const QRect& next = words[index + 1].box; box.intersects(next) && next.left() > box.left())
            box.setRight(next.left() - 1);
    }
}

/// Tesseract's words end at blanks only. Those inside one, as in "thing—or", get their share of its box. A single
/// hyphen at the end stays, since it makes a word the half of one.
QList<Recogniser::Word> lettersOf(Recogniser::Word printed)
{
    static const QRegularExpression letters(R"([\p{L}\d](?:[^—–/]*[\p{L}\d])?(?:-(?!-))?)");
    const QString text = printed.text.replace(u'’', u'\'');
    const auto edge = [&](qsizetype index) { return printed.box.left() + printed.box.width() * index / text.size(); };
    QList<Recogniser::Word> words;
    for (const QRegularExpressionMatch& match : letters.globalMatch(text)) {
        QRect box = printed.box;
        box.setLeft(edge(match.capturedStart()));
        box.setRight(edge(match.capturedEnd()) - 1);
        words.append({match.captured(), box, printed.confidence});
    }
    return words;
}

class Tesseract : public Recogniser, private TesseractLibrary {
public:
    ~Tesseract() override
    {
        if (engine_)
            TessBaseAPIDelete(engine_);
    }

    bool start()
    {
        if (!complete) {
            qWarning() << "Cannot load Tesseract:" << library.errorString();
            return false;
        }
        engine_ = TessBaseAPICreate();
        if (TessBaseAPIInit2(engine_, QFile::encodeName(Paths::resources("tessdata")), "eng", tesseract::OEM_LSTM_ONLY))
            return false;
        // Even the band of one line holds pieces of its neighbours when the page is askew.
        TessBaseAPISetPageSegMode(engine_, tesseract::PSM_SINGLE_BLOCK);
        TessBaseAPISetVariable(engine_, "debug_file", "/dev/null");
        // It would read every doubtful line a second time, as a negative.
        TessBaseAPISetVariable(engine_, "tessedit_do_invert", "0");
        return true;
    }

    QList<Word> read(const QImage& picture) override
    {
        if (picture.width() < kSmallestSide || picture.height() < kSmallestSide)
            return {};
        // On a busy machine its threads wait for each other a hundred times longer than one alone works.
        if (setParallelLevels)
            setParallelLevels(0);
        const QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
        TessBaseAPISetImage(engine_, grey.constBits(), grey.width(), grey.height(), 1, grey.bytesPerLine());
        TessBaseAPISetSourceResolution(engine_, kResolution);
        if (TessBaseAPIRecognize(engine_, nullptr) != 0)
            return {};

        QList<Word> printed;
        const std::unique_ptr<TessResultIterator, void (*)(TessResultIterator*)> cursor(TessBaseAPIGetIterator(engine_),
                                                                                        TessResultIteratorDelete);
        for (bool more = cursor != nullptr; more; more = TessResultIteratorNext(cursor.get(), tesseract::RIL_WORD))
            printed.append(wordAt(cursor.get()));
        endAtNeighbours(printed);
        QList<Word> words;
        for (const Word& word : printed)
            words += lettersOf(word);
        return words;
    }

private:
    Word wordAt(const TessResultIterator* cursor) const
    {
        const std::unique_ptr<const char, void (*)(const char*)> text(
            TessResultIteratorGetUTF8Text(cursor, tesseract::RIL_WORD), TessDeleteText);
        int left = 0, top = 0, right = 0, bottom = 0;
        TessPageIteratorBoundingBox(TessResultIteratorGetPageIteratorConst(cursor), tesseract::RIL_WORD, &left, &top,
                                    &right, &bottom);
        return {QString::fromUtf8(text.get()), QRect(left, top, right - left, bottom - top),
                TessResultIteratorConfidence(cursor, tesseract::RIL_WORD) / 100.0};
    }

    TessBaseAPI* engine_ = nullptr;
};

} // namespace

std::unique_ptr<Recogniser> Recogniser::load()
{
    auto tesseract = std::make_unique<Tesseract>();
    return tesseract->start() ? std::move(tesseract) : nullptr;
}
