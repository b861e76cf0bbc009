// Usage: node zip-folder.mjs FOLDER ARCHIVE
//
// Zips the files of the folder's sub-folders. The archive holds no dates or owners: the same files make the same bytes.

import fs from 'node:fs'
import path from 'node:path'
import zlib from 'node:zlib'

const [folder, archive] = process.argv.slice(2)
const names = fs.readdirSync(folder).flatMap(pair => fs.readdirSync(`${folder}/${pair}`).map(name => `${pair}/${name}`)).sort()

const u16 = (...values) => Buffer.from(Uint16Array.from(values).buffer)
const u32 = (...values) => Buffer.from(Uint32Array.from(values).buffer)
const [version, deflated, firstDay] = [20, 8, 0x21]

const entries = []
const directory = []
let offset = 0
for (const name of names) {
  // A gzip stream is a header of ten bytes, the deflated data, its checksum and its length.
  const stream = zlib.gzipSync(fs.readFileSync(`${folder}/${name}`))
  const [data, checksum, length] = [stream.subarray(10, -8), stream.subarray(-8, -4), stream.subarray(-4)]
  const common = [u16(version, 0, deflated, 0, firstDay), checksum, u32(data.length), length, u16(Buffer.byteLength(name), 0)]
  entries.push(Buffer.concat([u32(0x04034b50), ...common, Buffer.from(name), data]))
  directory.push(u32(0x02014b50), u16(version), ...common, u16(0, 0, 0), u32(0, offset), Buffer.from(name))
  offset += entries.at(-1).length
}
const listing = Buffer.concat(directory)
const end = [u32(0x06054b50), u16(0, 0, names.length, names.length), u32(listing.length, offset), u16(0)]

fs.mkdirSync(path.dirname(archive), { recursive: true })
fs.writeFileSync(`${archive}.part`, Buffer.concat([...entries, listing, ...end]))
fs.renameSync(`${archive}.part`, archive)
