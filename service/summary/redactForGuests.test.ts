/*
 * Checks which parts of a run event are left for guests, by sending sample events through
 * redactForGuests and comparing the result as JSON.
 */
import { expect, test } from 'vitest';
import { RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { create, toJson } from '#schema/runtime.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { redactForGuests } from './redactForGuests.ts';

// Each row pairs an event that has both public and private fields with the JSON that should
// remain. The fields to be removed lie at different depths, directly in the event or inside its
// speaker.
test.each([
  {
    what: 'the state of a recording, but not its device',
    event: {
      case: 'recordingState' as const,
      value: {
        state: RecordingState.PAUSED,
        capturePresence: { deviceLabel: "Sam's laptop", inputLabel: 'Headset' },
      },
    },
    shown: { recordingState: { state: 'RECORDING_STATE_PAUSED' } },
  },
  {
    what: 'the name of a speaker, but no other data about the person',
    event: {
      case: 'asrFinal' as const,
      value: {
        text: 'Good morning',
        speaker: {
          speakerId: 'speaker-1',
          displayName: 'Ada',
          subject: SpeakerSubject.SELF,
          relationId: '7',
          personId: '8',
          voiceprint: { featureId: '9' },
        },
      },
    },
    shown: {
      asrFinal: { text: 'Good morning', speaker: { speakerId: 'speaker-1', displayName: 'Ada' } },
    },
  },
])('shows guests $what', ({ event, shown }) => {
  const message = create(RunEventSchema, { event });
  // The whole message is compared, so a private field that is still there fails the test just as a
  // missing public one does.
  expect(toJson(RunEventSchema, redactForGuests(RunEventSchema, message))).toEqual(shown);
});
