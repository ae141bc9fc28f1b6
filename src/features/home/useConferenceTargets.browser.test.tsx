/*
 * Checks that a conference session doesn't stay the target once its recording has ended, whether
 * or not the URL names it. The page shows its query string as text, so the test can also see that
 * the request has left the URL.
 */
import { MemoryRouter, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { appRoutes } from '#routing/paths.ts';
import { useConferenceTargets } from './useConferenceTargets.ts';

function Home() {
  useConferenceTargets(1);
  return useLocation().search;
}

test.each([
  ['that was begun elsewhere', appRoutes.record],
  ['that the URL requests', `${appRoutes.record}?conference=days&session=2`],
])("the next recording is the user's own after a session %s", async (_, address) => {
  await service.reset();
  // The list of conferences stays unanswered until the end, so the target has to be cleared
  // without it.
  await service.script('GET */organizer/conferences', { held: true });
  writeRecorder({ phase: 'recording', conferenceTarget: testTarget });
  const home = renderElement(
    <MemoryRouter initialEntries={[address]}>
      <Home />
    </MemoryRouter>,
  );
  const target = () => useRecorderStore.getState().conferenceTarget;
  expect(target()).toBe(testTarget);
  writeRecorder({ phase: 'idle' });
  await expect.poll(target).toBeUndefined();
  await expect.poll(() => home.textContent).toBe('');
  await service.release();
});
