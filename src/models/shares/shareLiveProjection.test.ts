/*
 * These tests fold live events into a view, as a page that follows a link would, and check what is
 * left at the end. The events pass through the generated schema first, so fields left out in a
 * test get their protobuf defaults.
 */
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import {
  type SharedRecordingLiveEvent,
  SharedRecordingLiveEventSchema,
  SharedRecordingState as State,
} from '#schema/vorlane/sharing/v1/live_pb.ts';
import { applyLiveEvent, type SharedLiveView } from './shareLiveProjection.ts';

const line = (text: string) => ({ segmentId: text, text });
const event = (content: object) =>
  create(SharedRecordingLiveEventSchema, { event: content as SharedRecordingLiveEvent['event'] });
/**
 * The explicit undefined is the starting view. Without it, reduce would take the first event
 * itself as the view and never apply it.
 */
const show = (...events: object[]) =>
  events.reduce<SharedLiveView | undefined>(
    (view, content) => applyLiveEvent(view, event(content), 1),
    undefined,
  );

const snapshot = {
  case: 'snapshot',
  value: {
    state: State.RECORDING,
    transcript: { segments: [line('one'), line('two')] },
    summary: { markdown: 'whole', blocks: [{ markdown: '# A' }, { markdown: 'b' }] },
  },
};

test('replaces the previous content with each update', () => {
  const first = show(snapshot);
  expect(first).toMatchObject({ state: 'recording', markdown: '# A\n\nb' });
  const last = show(
    snapshot,
    { case: 'transcriptUpdate', value: { segments: [line('two')] } },
    { case: 'summaryUpdate', value: { markdown: 'c' } },
    { case: 'stateChanged', value: 42 },
  );
  // 42 has no name in the enum, so the state falls back to "waiting" instead of keeping
  // "recording".
  expect(last).toMatchObject({ state: 'waiting', markdown: 'c' });
  expect(last?.transcript?.segments.map(({ text }) => text)).toEqual(['two']);
});

test('shows nothing before the first snapshot, and nothing after the link has ended', () => {
  expect(show({ case: 'stateChanged', value: State.PAUSED })).toBeUndefined();
  expect(show(snapshot, { case: 'accessEnded', value: true })).toBeUndefined();
});
