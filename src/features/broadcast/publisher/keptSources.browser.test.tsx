import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { loadPushLibrary } from '../push/loadPushLibrary.ts';
import { testPushLibrary } from '../push/testPushLibrary.ts';
import { ConferencePublisherPanel } from './ConferencePublisherPanel.tsx';
import type { ConferencePublisherHandle } from './publisherHandle.ts';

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

vi.mock('#models/conferences/ownBroadcastCalls.ts', () => ({
  joinOrganizerConferenceSessionMedia: async () => ({ cdn_live, can_publish: true, expires_at }),
}));

test('a microphone that could not be turned on again is still off after a reload', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  const microphone = new AudioContext().createMediaStreamDestination().stream;
  const isOn = page.getByRole('button', { name: 'Microphone on' });
  const isOff = page.getByRole('button', { name: 'Microphone off' });

  async function open(): Promise<void> {
    const panel = createRef<ConferencePublisherHandle>();
    renderElement(
      <ConferencePublisherPanel ref={panel} target={target} controlled ended={false} />,
    );
    await expect.poll(() => panel.current).toBeTruthy();
    await panel.current!.start(target.broadcast_id, microphone);
  }

  await open();
  await isOn.click();
  clients[0]!.startCustomAudio = () => Promise.reject(new Error('in use'));
  await isOff.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  undraw();
  await open();
  await expect.element(isOff).toBeVisible();
});
