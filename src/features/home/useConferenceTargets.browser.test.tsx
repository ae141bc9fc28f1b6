import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useRecorderStore, writeRecorder } from '#features/recorder/recorderStore.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { appRoutes } from '#routing/paths.ts';
import { useConferenceTargets } from './useConferenceTargets.ts';

function Home() {
  useConferenceTargets(1);
  return null;
}

test('what is recorded after a talk belongs to the user alone', async () => {
  await service.reset();
  writeRecorder({ phase: 'recording', conferenceTarget: testTarget });
  renderElement(
    <MemoryRouter initialEntries={[appRoutes.record]}>
      <Home />
    </MemoryRouter>,
  );
  const target = () => useRecorderStore.getState().conferenceTarget;
  expect(target()).toBe(testTarget);
  writeRecorder({ phase: 'idle' });
  await expect.poll(target).toBeUndefined();
});
