import { expect, test } from 'vitest';
import { SpeechDetector } from './speechDetector.ts';
import { frameMs, framesOf, sampleRate } from './testSound.ts';

/** Sound that never came. */
const missing = ' ';

function stretchesIn(sound: string) {
  const hearing = new SpeechDetector();
  const heard = framesOf(sound).map((frame, index) =>
    sound[index] === missing ? undefined : hearing.hear(frame, sampleRate, (index + 1) * frameMs),
  );
  return [...heard, hearing.end()].flatMap((each) =>
    each?.isOver ? [[each.startMs / frameMs, each.endMs / frameMs]] : [],
  );
}

test.each([
  ['silence', '.'.repeat(50), []],
  [
    'a sentence with a breath in it, and another after a pause',
    '.xx..xx...xx...',
    [
      [1, 7],
      [10, 12],
    ],
  ],
  ['somebody who is cut off', '..xxx', [[2, 5]]],
  [
    'somebody who speaks on where sound is missing',
    'xxx      xx',
    [
      [0, 3],
      [9, 11],
    ],
  ],
  [
    'somebody who never pauses',
    'x'.repeat(50),
    [
      [0, 40],
      [40, 50],
    ],
  ],
])('hears %s', (_, sound, stretches) => {
  expect(stretchesIn(sound)).toEqual(stretches);
});

test('who spoke when the service was stopped has gone on since', () => {
  // Only the end of the words that were shown is known.
  const hearing = new SpeechDetector({ startMs: 0, endMs: 1600 });
  const [speech] = framesOf('x');
  const line = { startMs: 0, endMs: 6200, isOver: false };
  expect(hearing.hear(speech!, sampleRate, 6200)).toEqual(line);
});
