/*
 * Runs exports against the test service and judges them by the requests that arrived there: how
 * many files were created, and with which bodies. The service is reset before each test, but
 * unfinished exports stay in the memory of the tested module. A test must therefore complete an
 * export whose key a later test uses again.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { authorizeExport } from './authorizeExport.ts';

let momentId: number;
beforeAll(async () => {
  storeTokens(await service.signIn());
  momentId = (await momentsApi.listMoments()).moments[0]!.id;
});
beforeEach(() => service.reset());

const bodiesOf = async (requested: string) =>
  (await service.requests()).filter(({ call }) => call === requested).map(({ body }) => body);
const created = async () => (await bodiesOf('POST /exports')).length;
const exportPdf = (state?: string) => authorizeExport(momentId, 'summary', 'pdf', state);

test('creates a file only once until its download has begun', async () => {
  // The second call starts while the first is still running, so both get the very same object.
  const [one, other] = await Promise.all([exportPdf(), exportPdf()]);
  expect(other).toBe(one);
  // The shared run has ended by now. This call finds the unfinished export and asks only for its
  // download, so the count stays at 1.
  await exportPdf();
  expect(await created()).toBe(1);
  one.complete();
  // After `complete` the same parameters create a second file. Completing that one too lets the
  // next test start without an unfinished export.
  (await exportPdf()).complete();
  expect(await created()).toBe(2);
});

test('creates a new file after the moment was edited', async () => {
  // This export stays unfinished on purpose: the state is part of the key, so the next call must
  // not continue it.
  await exportPdf('before');
  (await exportPdf('after')).complete();
  expect(await created()).toBe(2);
});

test('creates a new file if the service has lost the old one, but not if the service has an error', async () => {
  const { download } = await exportPdf();
  const address = `GET /exports/${download.artifact.export_id}/download`;
  // An error 500 says nothing about the file, so its id is kept and the next call uses it again.
  // The 404 below makes the module forget the file. That attempt still fails, and only the one
  // after it creates a new file.
  await service.script(address, { status: 500 });
  await expect(exportPdf()).rejects.toThrow();
  await exportPdf();
  expect(await created()).toBe(1);
  await service.script(address, { status: 404 });
  await expect(exportPdf()).rejects.toThrow();
  (await exportPdf()).complete();
  expect(await created()).toBe(2);
});

test('repeats a failed request with the same key, and reports the failure for a PDF, but not for Markdown', async () => {
  const exportMarkdown = () => authorizeExport(momentId, 'transcript', 'markdown');
  for (const exportFile of [exportMarkdown, exportPdf]) {
    await service.reset();
    await service.script('POST /exports', { status: 500 });
    await expect(exportFile()).rejects.toThrow();
    (await exportFile()).complete();
    const [first, second] = await bodiesOf('POST /exports');
    // The bodies contain the idempotency key, so equality shows that the retry did not make up a
    // new one.
    expect(second).toEqual(first);
  }
  // The list must match in length as well, so a second event, such as one for Markdown, would fail
  // here.
  await expect
    .poll(() => bodiesOf('POST /analytics/behavior-events:batch'))
    .toMatchObject([{ events: [{ contentAction: { action: 'CONTENT_ACTION_EXPORT' } }] }]);
});

test('exports the text of a moment that has no summary yet', async () => {
  const sources = [{ type: 'text', text: 'High water at nine' } as const];
  const about = {
    title: 'Tides',
    type: 'conversation',
    occurred_at: '2026-03-05T10:00:00Z',
  } as const;
  const { id } = await momentsApi.createMoment({ ...about, sources });
  const { download } = await authorizeExport(id, 'transcript', 'markdown');
  expect(await (await fetch(download.download_url)).text()).toContain('High water at nine');
});
