// The reader's hands in the page of a section. It runs in a world of its own, where timers never fire.
//
// The section is a row of pages. Rectangles are [x, y, width, height], with x counted from the left edge of the first
// page; the points that come in are on the page being shown. A place in the text is a count of characters.
window.section = (() => {
    const highlightPrefix = 'rsok:highlight;'
    // The search in the library leaves out the same elements, or its hits would be numbered differently.
    const unsearched = 'script, style, svg, math, rp, [hidden]'
    const longestFootnote = 2000
    // A background whose red, green and blue are all this high is pale.
    const palest = 216
    // Brighter text cannot be read on any paper.
    const faintest = 190
    const highestMargin = 80
    // Known once the page has been measured.
    let pageWidth

    // ---- Measuring

    const origin = () => document.body.getBoundingClientRect().left

    function rectsOf(thing, left = origin()) {
        return Array.from(thing.getClientRects(), rect => [rect.left - left, rect.top, rect.width, rect.height])
    }

    const pageAt = x => Math.max(0, Math.floor(x / pageWidth))

    function textNodes() {
        const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
        const nodes = []
        while (walker.nextNode()) nodes.push(walker.currentNode)
        return nodes
    }

    // An element that is not drawn counts where the next one that is drawn stands.
    function pageOf(element) {
        const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_ELEMENT)
        for (walker.currentNode = element ?? document.body; element; element = walker.nextNode()) {
            const [rect] = rectsOf(element)
            if (rect) return pageAt(rect[0] + 1)
        }
        return 0
    }

    const quoted = text => `"${CSS.escape(text)}"`
    const elementOf = id => document.querySelector(`[roskid~=${quoted(id)}]`) ?? document.getElementById(id)

    function lastFilledPage() {
        const left = origin()
        for (const node of contents().reverse()) {
            const last = rectsOf(rangeOf(node), left).pop()
            if (last) return pageAt(last[0])
        }
        return 0
    }

    function pageCount() {
        const [[x, y] = [0, 0]] = rectsOf(document.getElementById('J_OC') ?? document.body)
        // Near the top of a page, the end may stand behind nothing but a margin.
        const isBlank = y < highestMargin && pageAt(x) > lastFilledPage()
        return pageAt(x) + (isBlank ? 0 : 1)
    }

    // ---- Paper

    let isPaperSeen = false
    let areLinesDimmed = false

    const channelsOf = colour => colour.match(/[\d.]+/g).map(Number)
    const isFaint = ([red, green, blue]) => 0.3 * red + 0.6 * green + 0.1 * blue > faintest

    // Setting a property would write the whole attribute anew, without what the engine doesn't know.
    function declare(element, property, value) {
        element.setAttribute('style', `${element.getAttribute('style') ?? ''};${property}:${value}`)
    }

    // A book means white for the paper and a pale colour for a tint of it. Each becomes what would look the same on
    // white. Inside a dark box they stay, or their text would be dark on dark. Text that is pale itself was meant for a
    // dark page, which gives way to the paper.
    function letPaperThrough() {
        if (isPaperSeen) return
        isPaperSeen = true
        const tints = []
        const faint = []
        const visit = (element, isOnPicture) => {
            const style = getComputedStyle(element)
            const [red, green, blue, alpha = 1] = channelsOf(style.backgroundColor)
            const least = Math.min(red, green, blue)
            if (element.matches('svg, img, mark, [data-highlight]') || (alpha > 0.5 && least < palest)) return
            const cover = Math.max(255 - least, 1)
            if (alpha === 1)
                tints.push([element, `rgba(${[red, green, blue].map(one => (one - least) * 255 / cover)}, ${1 - least / 255})`])
            isOnPicture ||= style.backgroundImage !== 'none'
            if (!isOnPicture && isFaint(channelsOf(style.color))) faint.push(element)
            for (const child of element.children) visit(child, isOnPicture)
        }
        visit(document.body, false)
        for (const [element, tint] of tints) declare(element, '--tint', tint)
        for (const element of faint) element.dataset.faint = ''
    }

    // Formulas and drawings are dark ink on a transparent ground, and at night need a light one. It has the shape of the
    // picture, which may be smaller than its box: a photograph must hide it.
    function layGrounds() {
        for (const picture of document.querySelectorAll('img, svg:not(svg svg)')) {
            const { width, height } = picture.viewBox?.baseVal ??
                { width: picture.naturalWidth, height: picture.naturalHeight }
            if (!width || !height) continue
            const shape = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">` +
                `<rect width="${width}" height="${height}" fill="#B8B2A8"/></svg>`
            picture.style.setProperty('--ground', `url("data:image/svg+xml,${encodeURIComponent(shape)}")`)
        }
    }

    // At night a pale line would glare and a black one vanish, so all become as bright as a note, each in its own hue.
    // Comes before the theme, which takes away the grounds that some books use as lines.
    function dimLines() {
        if (areLinesDimmed) return
        areLinesDimmed = true
        const dimmed = colour => {
            const [red, green, blue, alpha = 1] = channelsOf(colour)
            const grey = 0.3 * red + 0.6 * green + 0.1 * blue
            return `rgba(${[red, green, blue].map(one => Math.round(103 + (one - grey) / 2))},${alpha})`
        }
        const lines = []
        for (const element of document.querySelectorAll('.chapter :not(svg *, [style*="--borders"], [style*="--rule"])')) {
            const style = getComputedStyle(element)
            const sides = [style.borderTopColor, style.borderRightColor, style.borderBottomColor, style.borderLeftColor]
            if (style.borderWidth !== '0px') lines.push([element, '--borders', sides.map(dimmed).join(' ')])
            if (element.localName === 'hr') lines.push([element, '--rule', dimmed(style.backgroundColor)])
        }
        for (const line of lines) declare(...line)
    }

    // A rule for all of them would lay out every paragraph anew, at each change between day and night.
    function markColouredInitials() {
        for (const block of document.querySelectorAll('p, div, h1, h2, h3, h4, li, blockquote')) {
            if (getComputedStyle(block, '::first-letter').color !== getComputedStyle(block).color)
                block.dataset.initial = ''
        }
    }

    // ---- Links

    // A bare number on the line is none: some books number their paragraphs so.
    function isFootnoteSign(link) {
        const role = `${link.getAttribute('epub:type')} ${link.getAttribute('role')}`
        return role.includes('noteref') || link.closest('sup') || link.querySelector('sup') ||
            /^([[(（〔【](\d{1,3}|注\d*)[\])）〕】]|注\d*|[*†‡①-⑳])$/.test(link.textContent.trim())
    }

    function footnoteOf(link) {
        if (!link.hash || !isFootnoteSign(link)) return ''
        const selector = `[id=${quoted(unescapeAddress(link.hash.slice(1)))}]`
        // Page files that were joined may use the same ids.
        const target = link.closest('.chapter')?.querySelector(selector) ?? document.querySelector(selector)
        // The way back from a note leads into the running text before it.
        if (!target || !(link.compareDocumentPosition(target) & Node.DOCUMENT_POSITION_FOLLOWING)) return ''
        const text = (target.closest('p, li, dd, aside, div:not(.chapter, .m-content)') ?? target).textContent
        return text.length > longestFootnote ? '' : text.replace(/\s+/g, ' ').trim()
    }

    function unescapeAddress(text) {
        try { return decodeURIComponent(text) } catch { return text }
    }

    function describe(element) {
        if (element.localName === 'img')
            return { kind: 'picture', value: unescapeAddress(new URL(element.src).pathname), title: element.alt }
        const address = element.getAttribute('href') ?? ''
        const highlight = element.dataset.highlight ?? (address.startsWith(highlightPrefix) && address)
        if (highlight) return { kind: 'highlight', value: highlight.replaceAll('%20', ' ') }
        if (address.startsWith('rosk:nextload;')) return { kind: 'readOn', value: address.split(';').pop() }
        if (address.startsWith('rosk:DownloadSection;')) return { kind: 'download', value: address.split(';').pop() }
        if (/^https?:/i.test(address)) return { kind: 'web', value: address }
        const footnote = footnoteOf(element)
        return footnote ? { kind: 'footnote', value: footnote } : { kind: 'inside' }
    }

    function links() {
        const left = origin()
        const all = document.querySelectorAll('a[href], [data-highlight], img[src]:not([src^="data:"], [src=""])')
        return Array.from(all, element => ({ ...describe(element), rects: rectsOf(element, left) }))
    }

    // ---- Marks

    // One range serves all: each living one slows every change of the page.
    const scratch = new Range()

    function wrap(node, from, to, wrapper) {
        scratch.setStart(node, from)
        scratch.setEnd(node, to)
        scratch.surroundContents(wrapper)
    }

    function unwrap(elements) {
        for (const element of elements) element.replaceWith(...element.childNodes)
        if (elements.length) document.body.normalize()
    }

    const hits = () => document.querySelectorAll('mark[data-hit]')
    const piecesOf = tag => document.querySelectorAll(
        `[data-highlight=${quoted(tag)}], a[id=${quoted(tag)}], a[id=${quoted(tag.replaceAll(' ', '%20'))}]`)

    // Links do not nest, so inside one of the book's a highlight is a mark.
    function highlightPiece(node, tag, colour) {
        const piece = document.createElement(node.parentElement.closest('a') ? 'mark' : 'a')
        if (piece.localName === 'a') piece.setAttribute('href', tag)
        piece.dataset.highlight = tag
        piece.style.backgroundColor = colour
        return piece
    }

    // What a change of highlights answers: the page as it is to be kept, and where things stand now.
    // The marks of a search go only now: taking them out moves the ends of a selection.
    function changed() {
        unwrap(hits())
        return { blocks: document.body.innerHTML, links: links() }
    }

    // ---- Selection

    // A point beside the text would mean the start of the section, so it is moved into the text.
    function caretAt([x, y]) {
        const style = getComputedStyle(document.body)
        const within = (value, size, before, after) =>
            Math.min(Math.max(value, parseFloat(before) + 1), size - parseFloat(after) - 2)
        x = within(x, pageWidth, style.paddingLeft, style.paddingRight)
        y = within(y, document.body.offsetHeight, style.paddingTop, style.paddingBottom)
        const range = document.caretRangeFromPoint(x, y)
        return range?.startContainer.nodeType === Node.TEXT_NODE ? [range.startContainer, range.startOffset] : null
    }

    // The word under a point. The nearest caret may stand behind the character that was meant.
    function wordAt([x, y]) {
        const [node, caret] = caretAt([x, y]) ?? []
        if (!node?.length) return null
        const covers = at => {
            scratch.setStart(node, at)
            scratch.setEnd(node, at + 1)
            return Array.from(scratch.getClientRects())
                .some(rect => rect.left <= x && x <= rect.right && rect.top - 8 <= y && y <= rect.bottom + 8)
        }
        const at = [caret, caret - 1].find(at => at >= 0 && at < node.length && covers(at))
        if (at === undefined) return null
        const word = new Intl.Segmenter('zh', { granularity: 'word' }).segment(node.data).containing(at)
        return /\S/.test(word.segment) ? [node, word.index, word.index + word.segment.length] : null
    }

    function selected() {
        const selection = getSelection()
        return { text: selection.toString(), rects: selection.isCollapsed ? [] : rectsOf(selection.getRangeAt(0)) }
    }

    // ---- Places in the text

    // Texts and pictures, in order. A picture counts as one character, so that a page without words has a place too.
    function contents() {
        const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
        const nodes = []
        for (let node; (node = walker.nextNode());) {
            if (node.nodeType === Node.TEXT_NODE || node.matches('img, svg, [ispagebreakalready]')) nodes.push(node)
        }
        return nodes
    }

    function rangeOf(node, from = 0) {
        if (node.nodeType !== Node.TEXT_NODE) return node
        scratch.setStart(node, Math.max(from, 0))
        scratch.setEnd(node, node.length)
        return scratch
    }

    // The first character of `node` that is drawn on `page` or later; its length when there is none.
    function firstCharacterFrom(node, page, left) {
        let low = 0, high = node.length ?? 0
        while (low < high) {
            const middle = (low + high) >> 1
            scratch.setStart(node, 0)
            scratch.setEnd(node, middle + 1)
            const last = rectsOf(scratch, left).filter(rect => rect[2] > 0).pop()
            if (last && pageAt(last[0]) >= page) high = middle
            else low = middle + 1
        }
        return low
    }

    return {
        setLook({ theme, fontSize, face }) {
            if (theme === 'night') dimLines()
            Object.assign(document.documentElement.dataset, { theme, fontSize, face })
            if (theme !== 'night') return letPaperThrough()
            layGrounds()
            markColouredInitials()
        },

        // The page count, the page on which each of `ids` begins, and all that can be tapped.
        measure(ids) {
            pageWidth = document.body.offsetWidth
            return { pages: pageCount(), starts: ids.map(id => pageOf(elementOf(id))), links: links() }
        },

        // A book's own fonts are fetched only once its text has been laid out.
        tellWhenSettled() {
            document.body.offsetHeight
            document.fonts.ready.then(() => host.tell('settled'))
        },

        moveTo(x) {
            document.body.style.transform = `translateX(${-x}px)`
        },

        placeOfPage(page) {
            const left = origin()
            let place = 0
            for (const node of contents()) {
                const last = rectsOf(rangeOf(node), left).pop()
                if (last && pageAt(last[0]) >= page) return place + firstCharacterFrom(node, page, left)
                place += node.length ?? 1
            }
            return place
        },

        pageOfPlace(place) {
            const left = origin()
            for (const node of contents()) {
                const length = node.length ?? 1
                const first = place < length && rectsOf(rangeOf(node, place), left).find(rect => rect[2] > 0)
                if (first) return pageAt(first[0])
                place -= length
            }
            return pageCount() - 1
        },

        // Where the words stand now with which pages of other sizes began. Each is given as its size and as so many
        // pages from an id on.
        pagesNow(formerPages) {
            const { dataset } = document.documentElement
            const { fontSize } = dataset
            const places = formerPages.map(([size, id, page]) => {
                dataset.fontSize = size
                return this.placeOfPage(pageOf(elementOf(id)) + page)
            })
            dataset.fontSize = fontSize
            return places.map(place => this.pageOfPlace(place))
        },

        // Hits count from 0, in the order of the text.
        pageOfHit(order) {
            const all = hits()
            return pageOf(all[Math.min(order, all.length - 1)])
        },

        // What the regular expression `pattern` finds, if it is not empty: no more than the first `most`.
        markKeyword(pattern, most) {
            unwrap(hits())
            if (!pattern) return
            const search = new RegExp(pattern, 'g')
            for (const node of textNodes()) {
                if (!most) return
                const found = Array.from(node.data.matchAll(search), hit => [hit.index, hit.index + hit[0].length])
                if (!found.length || node.parentElement.closest(unsearched)) continue
                found.length = Math.min(found.length, most)
                most -= found.length
                for (const [from, to] of found.reverse()) {
                    const mark = document.createElement('mark')
                    mark.dataset.hit = ''
                    wrap(node, from, to, mark)
                }
            }
        },

        // From one point to another. `byWords` takes in the whole words under them.
        select(from, to, byWords) {
            const ends = [from, to].flatMap(point => {
                const [node, start, end] = (byWords && wordAt(point)) || []
                if (node) return [[node, start], [node, end]]
                const caret = caretAt(point)
                return caret ? [caret] : []
            })
            if (ends.length) {
                const range = new Range()
                range.setStart(...ends[0])
                for (const end of ends) {
                    const side = range.comparePoint(...end)
                    if (side < 0) range.setStart(...end)
                    if (side > 0) range.setEnd(...end)
                }
                getSelection().removeAllRanges()
                getSelection().addRange(range)
            }
            return selected()
        },

        // Makes one end of the selection the one that `moveEnd` moves.
        takeEnd(isStart) {
            const selection = getSelection()
            if (selection.isCollapsed) return
            const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0)
            const ends = [[startContainer, startOffset], [endContainer, endOffset]]
            selection.setBaseAndExtent(...(isStart ? ends.reverse() : ends).flat())
        },

        // It may pass the other end, but not come to rest on it.
        moveEnd(point) {
            const selection = getSelection()
            const [node, offset] = caretAt(point) ?? []
            if (node && selection.rangeCount && (node !== selection.anchorNode || offset !== selection.anchorOffset))
                selection.extend(node, offset)
            return selected()
        },

        clearSelection() {
            getSelection().removeAllRanges()
        },

        // Answers the tag as well: that of the highlight which holds the selection already, or none without one.
        setHighlightAt(tag, colour) {
            const selection = getSelection()
            if (selection.isCollapsed) return {}
            const range = selection.getRangeAt(0)
            const pieces = textNodes().filter(node => range.intersectsNode(node)).map(node => ({
                node,
                from: node === range.startContainer ? range.startOffset : 0,
                to: node === range.endContainer ? range.endOffset : node.length,
                holder: node.parentElement.closest(`[data-highlight], a[href^="${highlightPrefix}"]`),
            })).filter(({ node, from, to }) => !node.parentElement.closest(unsearched) &&
                // The blanks between two words, but not those between two paragraphs.
                (/\S/.test(node.data.slice(from, to)) || (from < to && node.parentElement.closest('p'))))
            selection.removeAllRanges()

            const fresh = pieces.filter(piece => !piece.holder)
            if (!fresh.length) return pieces.length ? { tag: describe(pieces[0].holder).value } : {}
            const wrappers = fresh.map(({ node, from, to }) => {
                const wrapper = highlightPiece(node, tag, colour)
                wrap(node, from, to, wrapper)
                return wrapper
            })
            ;(wrappers.find(wrapper => wrapper.localName === 'a') ?? wrappers[0]).id = tag
            return { tag, ...changed() }
        },

        removeHighlightAt(tag) {
            unwrap(piecesOf(tag))
            return changed()
        },

        changeHighlightAt(tag, colour) {
            for (const piece of piecesOf(tag)) piece.style.backgroundColor = colour
            return changed()
        },
    }
})()
