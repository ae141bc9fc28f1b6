import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRemoteRecordingSessions } from './useRemoteRecordingSessions.ts';

function Home() {
  const { session } = useRemoteRecordingSessions({ enabled: true, userId: 1 });
  return <p>{session ? 'Recording elsewhere' : 'Ready'}</p>;
}

test('no longer shows a recording after its device was closed', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  const device = new TestDevice();
  await device.connect();
  await device.record(3);
  await device.send();
  device.socket!.close();
  device.managed.dispose();
  // Without this entry, the recording belongs to another browser.
  localStorage.removeItem(device.managed.key);
  renderElement(<Home />);
  await expect.element(page.getByText('Recording elsewhere')).toBeVisible();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  window.dispatchEvent(new Event('focus'));
  // The home page must also become ready if the service couldn't answer for a while.
  await service.script('GET /realtime/recording-sessions', { status: 503 }, 3);
  await service.script('GET /realtime/recording-sessions', { body: {} }, 99);
  const look = async () => {
    await vi.advanceTimersByTimeAsync(15_000);
    return page.getByText('Ready').query();
  };
  await expect.poll(look).not.toBeNull();
  vi.useRealTimers();
});
