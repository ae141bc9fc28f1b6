/*
 * Runs a table of cases through `keepFresherRecording`, each pairing a shown moment whose
 * recording has the URL `shown` with a reloaded response, and compares the URL that comes out.
 * Both sides have the same moment id, so the outcome depends on the recording, its remaining time,
 * the warnings and the moment type.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { MomentWarningCode } from '../display/warnings.ts';
import { keepFresherRecording } from './keepFresherRecording.ts';

const recording = (url: string, assetId: number, secondsLeft: number) => ({
  download_url: url,
  asset: { id: assetId },
  expires_at: new Date(Date.now() + secondsLeft * 1000).toISOString(),
});
const warnings = (code: string) => [{ code, metadata: {} }];
const next = recording('next', 1, 900);
const { INCLUDE_NOT_APPLICABLE, INCLUDE_NOT_READY, RECORDING_UNAVAILABLE } = MomentWarningCode;

// The remaining time counts only when both recordings have the same asset id: 40 seconds keeps the
// shown URL, 20 gives it up.
test.each([
  ['shown', 'the shown URL is valid', 40, 'note', { recording: next }],
  ['next', 'the shown URL expires soon', 20, 'note', { recording: next }],
  ['next', 'there is another recording', 40, 'note', { recording: recording('next', 2, 900) }],
  ['shown', 'the response lacks the recording', 40, 'note', {}],
  ['shown', 'the recording is not ready', 40, 'note', { warnings: warnings(INCLUDE_NOT_READY) }],
  [undefined, 'it is gone', 40, 'conversation', { warnings: warnings(RECORDING_UNAVAILABLE) }],
  [undefined, 'a note has none', 40, 'note', { warnings: warnings(INCLUDE_NOT_APPLICABLE) }],
  [
    'shown',
    'a conversation seems to have none',
    40,
    'conversation',
    { warnings: warnings(INCLUDE_NOT_APPLICABLE) },
  ],
])('the player gets the %s recording if %s', (url, _reason, secondsLeft, type, response) => {
  // Without a duration or sources, the type alone decides whether `isAudioLikeDetail` is true: it
  // is for `conversation`, but not for `note`.
  const moment = { id: 7, type };
  const shown = { moment, sources: [], recording: recording('shown', 1, secondsLeft) };
  // `response` comes last so that its warnings replace the empty list.
  const reloaded = { moment, sources: [], warnings: [], ...response };
  const kept = keepFresherRecording(
    reloaded as unknown as MomentDetail,
    shown as unknown as MomentDetail,
  );
  expect(kept.recording?.download_url).toBe(url);
});
