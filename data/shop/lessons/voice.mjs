// Speaks a lesson's lines into one MP3 file.
import { execFileSync } from 'node:child_process'

const [rate, waveHeader] = [22050, 44]
const voices = { A: 'en-gb', B: 'en-gb+f3' }
const silence = seconds => Buffer.alloc(2 * Math.round(seconds * rate))

/** Answers when each line begins and ends, in milliseconds. */
export function record(lines, file) {
  const samples = []
  const now = () => 10 * Math.round(samples.reduce((bytes, part) => bytes + part.length, 0) / 2 / rate * 100)
  const spans = lines.map(([text, , speaker = 'A']) => {
    const start = now()
    const wave = execFileSync('espeak-ng', ['-v', voices[speaker], '-s', '140', '--stdout', text])
    // The pause before it keeps a player that lands a little late from cutting off the first word.
    samples.push(silence(0.25), wave.subarray(waveHeader), silence(0.55))
    return { start, end: now() }
  })
  execFileSync('lame', ['--quiet', '-r', '-s', `${rate / 1000}`, '-m', 'm', '-b', '48', '-', file], { input: Buffer.concat(samples), stdio: 'pipe' })
  return spans
}
