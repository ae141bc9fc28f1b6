/*
 * Checks the display text for a speaker label on its own and for labels inside a longer text.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import { replaceSpeakerLabels, speakerLabel } from './speakerLabel.ts';

const speaker = (id: string) => t('recorder.speakerN', { id });

test.each([
  ['speaker_3', speaker('3')],
  [' Speaker 3 ', speaker('3')],
  ['SPEAKER3', speaker('3')],
  ['03', speaker('03')],
  ['Speaker A', 'Speaker A'],
  [' Alice ', 'Alice'],
  [undefined, ''],
])('shows %s as %s', (label, text) => {
  expect(speakerLabel(label)).toBe(text);
});

// The pattern accepts at most one separator and needs a word boundary, so "speaker  5" with two
// spaces and "loudspeaker 5" stay.
test('replaces speaker labels inside a text only if they are whole words', () => {
  expect(replaceSpeakerLabels('speaker_2 thanks Speaker 10, loudspeaker 5 and speaker  5')).toBe(
    `${speaker('2')} thanks ${speaker('10')}, loudspeaker 5 and speaker  5`,
  );
});
