// Two short rattles, as a WAV file.
import { writeFileSync } from "node:fs";

const rate = 22050, rattle = 0.18;
let seed = 1;
const noise = () => (seed = (seed * 16807) % 2147483647) / 2 ** 30 - 1;

const samples = Int16Array.from({ length: 2 * rattle * rate }, (_, index) => {
    const time = (index / rate) % rattle;
    return 12000 * noise() * Math.min(time / 0.02, 1) * Math.exp(-time / 0.035);
});

const text = (letters) => Buffer.from(letters, "ascii");
const long = (...numbers) => Buffer.from(Uint32Array.from(numbers).buffer);
const short = (...numbers) => Buffer.from(Uint16Array.from(numbers).buffer);
writeFileSync(process.argv[2], Buffer.concat([
    text("RIFF"), long(36 + samples.byteLength), text("WAVE"),
    text("fmt "), long(16), short(1, 1), long(rate, 2 * rate), short(2, 16),
    text("data"), long(samples.byteLength), Buffer.from(samples.buffer),
]));
