import { service } from '#base/testing/service.ts';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { momentsApi } from '#features/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { authorizeExport } from './authorizeExport.ts';

let momentId: number;
beforeAll(async () => {
  storeTokens(await service.signIn());
  momentId = (await momentsApi.listMoments()).moments[0]!.id;
});
beforeEach(() => service.reset());

const created = async () =>
  (await service.requests()).filter(({ call }) => call.endsWith('POST /exports')).length;
const exportPdf = () => authorizeExport(momentId, 'summary', 'pdf');

test('a file is made once, until its download has begun', async () => {
  const [one, other] = await Promise.all([exportPdf(), exportPdf()]);
  expect(other).toBe(one);
  await exportPdf();
  expect(await created()).toBe(1);
  one.complete();
  (await exportPdf()).complete();
  expect(await created()).toBe(2);
});

test('a file that the service has lost is made anew, one that is only out of reach is not', async () => {
  const { download } = await exportPdf();
  const address = `GET /exports/${download.artifact.export_id}/download`;
  await service.script(address, { status: 500 });
  await expect(exportPdf()).rejects.toThrow();
  await exportPdf();
  expect(await created()).toBe(1);
  await service.script(address, { status: 404 });
  await expect(exportPdf()).rejects.toThrow();
  (await exportPdf()).complete();
  expect(await created()).toBe(2);
});
