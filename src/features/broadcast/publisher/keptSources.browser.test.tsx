/*
 * Runs the real panel and its connection against a fake push library and a fake answer from the
 * service. `open` prepares the recorder and the take, then starts the broadcast through the
 * panel's handle. From there the tests change the recorder store or the clock and read the result
 * from the buttons.
 */
import { createRef } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { RecordingCapture } from '#features/microphone/captureShapes.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTake } from '#features/recorderState/testTake.ts';
import { loadPushLibrary } from '../push/loadPushLibrary.ts';
import { testPushLibrary } from '../push/testPushLibrary.ts';
import { ConferencePublisherPanel } from './ConferencePublisherPanel.tsx';
import type { ConferencePublisherHandle } from './publisherHandle.ts';

// There is no factory here, so `open` has to supply the library before the broadcast starts.
vi.mock('../push/loadPushLibrary.ts');

const target = {
  conference_id: 1,
  conference_slug: 'days',
  conference_name: 'Days',
  session_id: 2,
  session_title: 'Tides',
  broadcast_id: 3,
};
const expires_at = '2030-01-01T00:00:00.000Z';
const endpoints = [{ protocol: 'webtransport', url: 'https://push.example' }];
const cdn_live = {
  provider: 'volcengine',
  stream_name: 'stage',
  push_endpoints: endpoints,
  play_endpoints: endpoints,
  expires_at,
};

// Vitest moves this call above the constants. That works because `cdn_live` and `expires_at` are
// read only when the panel joins, long after they have been set.
vi.mock('#models/conferences/ownBroadcastCalls.ts', () => ({
  joinOrganizerConferenceSessionMedia: async () => ({ cdn_live, can_publish: true, expires_at }),
}));

// Both tests use broadcast 3, so sources stored by the first would count as its own in the second.
beforeEach(() => localStorage.clear());

const button = (name: string) => page.getByRole('button', { name });

/** Shows the panel of a page that records, and starts its broadcast. */
async function open({ controlled = true } = {}) {
  vi.mocked(loadPushLibrary).mockResolvedValue(testPushLibrary().library);
  writeRecorder({ phase: 'recording', isMicrophoneOff: false, conferenceTarget: target });
  // The microphone button appears only if the take has this function.
  const inputs: Partial<RecordingCapture> = { muteMicrophone() {} };
  testTake({ inputs: inputs as RecordingCapture });
  const panel = createRef<ConferencePublisherHandle>();
  renderElement(<ConferencePublisherPanel ref={panel} target={target} controlled={controlled} />);
  await expect.poll(() => panel.current).toBeTruthy();
  const microphone = new AudioContext().createMediaStreamDestination().stream;
  // The inputs above contain no stream, so the sound must be passed in; otherwise `start` would
  // throw.
  await panel.current!.start(target.broadcast_id, microphone);
}

test('tells a paused organizer that nobody sees the camera, and shows when a headset is muted', async () => {
  await open();
  await button('Camera off').click();
  const note = page.getByText('the audience neither sees nor hears you');
  await expect.element(button('Camera on')).toBeVisible();
  expect(note.query()).toBeNull();
  // The broadcast stays connected, so the pause alone brings up the note.
  writeRecorder({ phase: 'paused', isMuted: true });
  await expect.element(note).toBeVisible();
  await button('Your microphone is muted').click();
  // The click only asks for the microphone. The label changes once the recorder no longer reports
  // it as muted.
  writeRecorder({ isMuted: false });
  await expect.element(button('Microphone on')).toBeVisible();
});

test('ends a broadcast that was started in the panel when the device has slept for long', async () => {
  await open({ controlled: false });
  await button('Camera off').click();
  await expect.element(button('Camera on')).toBeVisible();
  // Moves the clock 11 minutes ahead in one step, which looks like sleep to `watchSleep`. Only a
  // panel that isn't controlled watches for this.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000);
  await expect.element(button('Start broadcast')).toBeVisible();
  clock.mockRestore();
});
