import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { TestDevice, newTestRecording } from '#features/continuity/testDevice.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import { markLocalRecordingOwnership } from '#features/upload/copies/localMarks.ts';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRemoteRecordingSessions } from './useRemoteRecordingSessions.ts';

function Home() {
  const { session } = useRemoteRecordingSessions({ enabled: true, userId: 1 });
  return <p title={session?.moment.title}>{session ? 'Recording elsewhere' : 'Ready'}</p>;
}

async function recordElsewhere(): Promise<TestDevice> {
  // This browser stores the recording for another user, so the page doesn't take it for its own.
  const device = new TestDevice(newTestRecording(2));
  await device.connect();
  await device.record(3);
  await device.send();
  return device;
}

// An API has its calls only after their first use, and a spy needs an existing call.
void activeRecordingsApi.listActiveRecordingSessions;
const list = vi.spyOn(activeRecordingsApi, 'listActiveRecordingSessions');
const answers = () => list.mock.settledResults.filter(({ type }) => type !== 'incomplete').length;

/** Lets the page look for recordings again. Waits for a running request first, which would otherwise time out. */
async function passTime(): Promise<void> {
  if (answers() === list.mock.calls.length) await vi.advanceTimersByTimeAsync(15_000);
}

test('no longer shows a recording after its device was closed', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  const device = await recordElsewhere();
  device.socket!.close();
  device.managed.dispose();
  renderElement(<Home />);
  await expect.element(page.getByText('Recording elsewhere')).toBeVisible();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  window.dispatchEvent(new Event('focus'));
  // The home page must also become ready if the service couldn't answer for a while.
  await service.script('GET /realtime/recording-sessions', { status: 503 }, 3);
  await service.script('GET /realtime/recording-sessions', { body: {} }, 99);
  const look = async () => {
    await passTime();
    return page.getByText('Ready').query();
  };
  await expect.poll(look).not.toBeNull();
  vi.useRealTimers();
});

test('shows what another device begins to record only when the user comes back', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  // A recording that was interrupted on this device keeps the page looking for changes.
  await recordElsewhere();
  const sessions = await activeRecordingsApi.listActiveRecordingSessions();
  const own = sessions.map(({ moment }) => moment.id);
  markLocalRecordingOwnership(1, own);
  renderElement(<Home />);
  const looks = async () => {
    await passTime();
    return answers();
  };
  await expect.poll(looks).toBeGreaterThan(answers() + 1);
  await recordElsewhere();
  await expect.poll(looks).toBeGreaterThan(answers() + 2);
  await expect.element(page.getByText('Ready')).toBeVisible();
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByText('Recording elsewhere')).toBeVisible();
});

test('shows the new title of a recording that was renamed while it ran', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  await recordElsewhere();
  renderElement(<Home />);
  await expect.element(page.getByText('Recording elsewhere')).toBeVisible();
  for (const { moment } of await activeRecordingsApi.listActiveRecordingSessions())
    await momentsApi.updateMoment(moment.id, { title: 'Board meeting' });
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByTitle('Board meeting')).toBeVisible();
});
