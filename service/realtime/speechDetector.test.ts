/*
 * Feeds strings of sound to the detector one frame at a time and compares the finished spans,
 * counted in frames, with the expected ones. A span ends after three quiet frames (600 ms), after
 * 40 frames (8000 ms), at a gap or when the sound ends.
 */
import { expect, test } from 'vitest';
import { SpeechDetector } from './speechDetector.ts';
import { frameMs, framesOf, sampleRate } from './testSound.ts';

/** Stands for a frame that never arrives. */
const missing = ' ';

function speechIn(sound: string) {
  const detector = new SpeechDetector();
  // A missing frame still uses up its index, so the next `endMs` jumps and the detector sees a
  // gap.
  const heard = framesOf(sound).map((frame, index) =>
    sound[index] === missing
      ? undefined
      : detector.detect(frame, sampleRate, (index + 1) * frameMs),
  );
  return [...heard, detector.end()].flatMap((each) =>
    each?.isOver ? [[each.startMs / frameMs, each.endMs / frameMs]] : [],
  );
}

test.each([
  ['silence', '.'.repeat(50), []],
  [
    'two sentences, the first with a short pause in it',
    '.xx..xx...xx...',
    [
      [1, 7],
      [10, 12],
    ],
  ],
  ['a sentence that is cut off', '..xxx', [[2, 5]]],
  [
    'a sentence in which some sound is missing',
    'xxx      xx',
    [
      [0, 3],
      [9, 11],
    ],
  ],
  [
    'a long speech without any pause',
    'x'.repeat(50),
    [
      [0, 40],
      [40, 50],
    ],
  ],
])('finds speech in %s', (_, sound, expected) => {
  expect(speechIn(sound)).toEqual(expected);
});

// The first samples are never compared with the earlier end, so the 4400 ms between them don't
// split the line.
test('continues an unfinished line after a restart of the service', () => {
  // After the restart, only the end of the words that were already sent is known.
  const detector = new SpeechDetector({ startMs: 0, endMs: 1600 });
  const [speech] = framesOf('x');
  const line = { startMs: 0, endMs: 6200, isOver: false };
  expect(detector.detect(speech!, sampleRate, 6200)).toEqual(line);
});
