/** The rows of a text of comma-separated values, each a list of its fields. */
export function* csvRows(text) {
  const field = /("(?:[^"]|"")*"|[^,\r\n]*)(,|\r?\n|$)/y
  let row = []
  while (field.lastIndex < text.length) {
    const [, value, end] = field.exec(text)
    row.push(value[0] === '"' ? value.slice(1, -1).replaceAll('""', '"') : value)
    if (end === ',') continue
    yield row
    row = []
  }
}
