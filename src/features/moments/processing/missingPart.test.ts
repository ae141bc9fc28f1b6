/*
 * Checks which part missingPart still expects of a moment. Each case changes a finished
 * conversation that has neither a transcript nor a recording, and may add a run or a number of
 * polls.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { missingPart } from './missingPart.ts';

const moment = { type: 'conversation', status: 'done' };
const noSpeech = { code: 'MOMENT_TRANSCRIPTION_EMPTY' };
const failed = { ...moment, status: 'failed' };
const recording = {};
const cancelled = { run: { status: 'cancelled' } };
const transcript_text = 'Hello';

// Five and six polls lie on both sides of the limit: at 5 the recording is still expected, at 6 it
// is not. The incomplete recording also has 6 polls, but its warning is looked at before the
// limit.
test.each([
  ['summary', 'is being processed', { moment: { ...moment, status: 'processing' } }, {}],
  ['summary', 'gets a new summary', { recording, transcript_text }, { run: { status: 'running' } }],
  [undefined, 'was cancelled', { moment: { ...moment, status: 'pending' } }, cancelled],
  ['transcript', 'has only a recording', { recording }, {}],
  ['recording', 'has only a transcript', { transcript_text }, { run: { status: 'completed' } }],
  ['recording', 'was polled five times', { transcript_text }, { pollsSinceEnd: 5 }],
  [undefined, 'was polled six times', { transcript_text }, { pollsSinceEnd: 6 }],
  [
    'recording',
    'has an incomplete recording',
    { transcript_text, recording, warnings: [{ code: 'VORLANE_RECORDING_INCOMPLETE' }] },
    { pollsSinceEnd: 6 },
  ],
  [undefined, 'has both', { recording, transcript_text }, {}],
  [undefined, 'is a note', { moment: { ...moment, type: 'note' } }, {}],
  [undefined, 'contains no speech', { moment: { ...failed, processing_error: noSpeech } }, {}],
])('the missing part is %s if a moment %s', (part, _state, detail, look) => {
  // The case is spread last, so that it can replace the default moment.
  const whole = { moment, sources: [], ...detail } as unknown as MomentDetail;
  const { run, ...rest } = look as { run?: SummaryRun; pollsSinceEnd?: number };
  expect(missingPart({ detail: whole, run, pollsSinceEnd: 0, ...rest })).toBe(part);
});
