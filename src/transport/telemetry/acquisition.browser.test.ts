/*
 * Runs the acquisition report three times against a scripted service and checks the requests that
 * arrive, to show what is repeated after a failure and what is never sent twice.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';

const shell = { target: 'shell', apiOrigin: location.origin, siteOrigin: location.origin };
const page = globalThis as { vorlaneBuild?: object };
// Static imports run before this assignment, so `acquisition.ts` is imported dynamically after it.
page.vorlaneBuild = { ...page.vorlaneBuild, ...shell };
const { runAcquisition } = await import('./acquisition.ts');

const events = async () =>
  (await service.requests()).map(({ body }) => body as Record<string, string>);

test('reports an install once, and repeats a failed report with the same event id', async () => {
  const address = 'POST /analytics/acquisition-events';
  history.replaceState(null, '', '?utm_source=%20spring%20');
  await service.script(address, { status: 503 });
  await runAcquisition();
  // Without the query, the second run can only get "spring" from storage.
  history.replaceState(null, '', '?');
  await service.script(address, { status: 200 }, 9);
  await runAcquisition();
  await runAcquisition();

  // The first run stops at its failed install, the second sends both events, and the third sends
  // nothing.
  const [failed, installed, opened, ...more] = await events();
  expect(installed).toMatchObject({ event_type: 'install_succeeded', source: 'spring' });
  expect(installed!.event_id).toBe(failed!.event_id);
  expect(opened).toMatchObject({ event_type: 'first_open', install_id: installed!.install_id });
  expect(more).toEqual([]);
});
