import { spawn } from 'node:child_process'
import { once } from 'node:events'

/** Hands `rows`, each a list of fields, to the program that writes the app's files. */
export async function pack(program, kind, target, rows) {
  const child = spawn(program, [kind, target], { stdio: ['pipe', 'inherit', 'inherit'] })
  const closed = once(child, 'close')
  let chunk = ''
  for (const row of rows) {
    chunk += row.join('\t') + '\n'
    if (chunk.length < 1 << 18) continue
    if (!child.stdin.write(chunk)) await once(child.stdin, 'drain')
    chunk = ''
  }
  child.stdin.end(chunk + '\n')
  const [status] = await closed
  if (status !== 0) throw new Error(`could not make ${target}`)
}

/** The object without its empty values. */
export function compact(object) {
  const kept = {}
  for (const key in object) {
    const value = object[key]
    if (value && value.length !== 0) kept[key] = value
  }
  return kept
}
