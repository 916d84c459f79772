const RATE = 11_025;
const HEADER = 44;
const SYLLABLE = 0.21;

/**
 * Something like speech, as a sound file: syllables whose melody and vowels differ with the given pitch, so that
 * two voices are told apart by ear and by content.
 */
export function voice(seconds: number, pitch: number): Buffer {
  const length = Math.round(seconds * RATE);
  const file = Buffer.alloc(HEADER + length * 2);
  writeHeader(file, length * 2);
  let phase = 0;
  for (let index = 0; index < length; index++) {
    const time = index / RATE;
    const syllable = Math.floor(time / SYLLABLE);
    const within = (time % SYLLABLE) / SYLLABLE;
    const isPause = syllable % 7 === 6;
    phase += (pitch * (1 + 0.12 * Math.sin(syllable * 1.7) - 0.08 * within)) / RATE;
    const vowel = 2 + ((syllable * 5 + Math.round(pitch)) % 5);
    let sample = 0;
    for (let overtone = 1; overtone <= 9; overtone++) {
      sample += Math.sin(2 * Math.PI * phase * overtone) / (1 + (overtone - vowel) ** 2);
    }
    const loudness = isPause ? 0 : Math.sin(Math.PI * within) ** 0.7;
    file.writeInt16LE(Math.round(sample * loudness * 9000), HEADER + index * 2);
  }
  return file;
}

/** One channel of 16-bit samples. */
function writeHeader(file: Buffer, size: number) {
  file.write('RIFF', 0);
  file.writeUInt32LE(HEADER - 8 + size, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(RATE * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(size, 40);
}
