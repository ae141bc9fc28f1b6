/*
 * Runs short lists of events through the reducer and checks the live state that comes out. The
 * small builders make one event each, and `follow` wraps them in messages and folds them over a
 * state. A test can hand the result of one `follow` call to the next as `from`, which is how
 * corrections, run changes and ignored events are checked against a state that already has
 * content.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { create } from '#schema/runtime.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { type ConferenceLiveState, EMPTY_CONFERENCE_LIVE_STATE } from './liveState.ts';
import { reduceConferenceLiveState } from './reduceLiveState.ts';

type Event = MessageInitShape<typeof RunEventSchema>['event'];

/**
 * Shared by all tests here and never reset, so a later event has a higher sequence even when a
 * state passes from one `follow` call to another.
 */
let sequence = 0n;
/**
 * With `runId: ''` the events carry no run id, which the test about changing runs needs.
 */
const follow = (events: Event[], { from = EMPTY_CONFERENCE_LIVE_STATE, runId = 'run' } = {}) =>
  events.reduce<ConferenceLiveState>((state, event) => {
    const message = create(RunEventSchema, { runId, sequence: (sequence += 1n), event });
    return reduceConferenceLiveState(state, message);
  }, from);

/**
 * The speaker has an id but no display name, so the line shows `one` until a speaker map supplies
 * a name.
 */
const final = (segmentId: string, text: string): Event => ({
  case: 'asrFinal',
  value: { segmentId, text, speaker: { speakerId: 'one' } },
});
const speakers = (revision: bigint, displayName: string): Event => ({
  case: 'speakerMapUpdated',
  value: {
    speakerMapRevision: revision,
    speakers: [{ speakerId: 'one', displayName }],
    confirmedSpeakerIds: ['one'],
  },
});
const recording = (stateRevision: bigint, generation: bigint, state: RecordingState): Event => ({
  case: 'recordingState',
  value: { recording: { recordingId: 'r' }, stateRevision, generation, state },
});
/**
 * `segmentId` becomes the source of the block, which ties the summary to a transcript line that a
 * later correction can replace.
 */
const summary = (revision: bigint, segmentId: string): Event => ({
  case: 'liveSummary',
  value: {
    revision,
    change: {
      case: 'blocks',
      value: {
        full: true,
        upserts: [
          {
            blockId: 'b',
            markdown: 'A point',
            sources: [{ locator: { case: 'transcriptRange', value: { segmentId } } }],
          },
        ],
      },
    },
  },
});

const textsOf = ({ segments }: ConferenceLiveState) => segments.map(({ text }) => text);

test('shows a line while it is spoken, when it is finished, and after a correction', () => {
  const spoken = follow([final('a', 'Hello'), { case: 'asrPartial', value: { text: 'How ar' } }]);
  expect(spoken.partial).toMatchObject({ text: 'How ar', partial: true });
  // The text of `c` starts with the question mark that belongs to `b`. The expected texts have it
  // at the end of `b`, and `c` keeps only `Fine`.
  const finished = follow([final('b', 'How are you'), final('c', '? Fine')], { from: spoken });
  expect(finished.partial).toBeUndefined();
  expect(textsOf(finished)).toEqual(['Hello', 'How are you?', 'Fine']);

  // One new segment takes the place of both `a` and `b`. The block had `a` as its only source, so
  // its list of segments must end up empty instead of pointing to a removed line.
  const corrected = follow(
    [
      summary(1n, 'a'),
      { case: 'asrRevision', value: { replaces: ['a', 'b'], segments: [{ text: 'Hi, you' }] } },
    ],
    { from: finished },
  );
  expect(textsOf(corrected)).toEqual(['Hi, you', 'Fine']);
  expect(corrected.summary.blocks[0]!.segment_ids).toEqual([]);
});

test('uses the names of the newest speaker map in earlier lines, too', () => {
  const state = follow([final('a', 'Hello'), speakers(5n, 'Agnes'), final('b', 'Bye')]);
  expect(state.segments.map(({ speaker }) => speaker)).toEqual(['Agnes', 'Agnes']);
});

test('keeps a growing summary when an empty one arrives', () => {
  const empty: Event = {
    case: 'liveSummary',
    value: { revision: 2n, change: { case: 'blocks', value: { full: true } } },
  };
  const state = follow([summary(1n, 'a'), empty]);
  expect(state.summary).toMatchObject({ blocks: [{ markdown: 'A point' }], desynced: true });
});

test('removes the lines of an earlier run, but keeps those that came before the id of the run was known', () => {
  // The first state has a line but no run id. The event of `run` therefore adopts that line,
  // whereas the event of `next` meets a state that already belongs to `run` and starts from empty.
  const unnamed = follow([final('a', 'Hello')], { runId: '' });
  const first = follow([final('b', 'there')], { from: unnamed });
  expect(textsOf(first)).toEqual(['Hello', 'there']);
  const next = follow([final('c', 'Again')], { from: first, runId: 'next' });
  expect(next).toMatchObject({ runId: 'next' });
  expect(textsOf(next)).toEqual(['Again']);
});

const { ACTIVE, PAUSED, UNSPECIFIED } = RecordingState;

// Each event fails a different check. For the recording, revision 4 with generation 2 is refused
// because the revision must exceed the known 4, revision 9 with generation 0 because a generation
// must be positive, and the last one because `UNSPECIFIED` is outside the range of known states.
test.each<[string, Event]>([
  ['an older speaker map', speakers(3n, 'Bert')],
  [
    'a correction of unknown lines',
    { case: 'asrRevision', value: { replaces: ['z'], segments: [{ text: 'New' }] } },
  ],
  ['a summary that is already known', summary(2n, 'a')],
  ['an older state of the recording', recording(4n, 2n, PAUSED)],
  ['the state of a device that no longer records', recording(9n, 0n, PAUSED)],
  ['an unknown state', recording(9n, 1n, UNSPECIFIED)],
  ['the end of the run', { case: 'sessionCompleted', value: {} }],
])('%s changes nothing', (_, event) => {
  const before = follow([
    final('a', 'Hello'),
    speakers(5n, 'Agnes'),
    summary(2n, 'a'),
    recording(4n, 1n, ACTIVE),
  ]);
  // `toBe` compares identity, so a copy with equal content would fail too.
  expect(follow([event], { from: before })).toBe(before);
});

test('shows a pause, even after another device has taken over the recording', () => {
  // Both numbers rise here, the revision from 4 to 5 and the generation from 1 to 2, so the pause
  // is accepted. The run id in the result comes from the message, as the snapshot is built without
  // one.
  const state = follow([recording(4n, 1n, ACTIVE), recording(5n, 2n, PAUSED)]);
  expect(state.recording).toMatchObject({ id: 'r', runId: 'run', state: PAUSED });
});
