import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { firstTexts } from '#i18n/languages.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { requestSummary, sumUpLeftMoments } from './requestSummary.ts';

test('a note that was saved before an outage is summed up after it, and once', async () => {
  await firstTexts;
  await service.reset();
  storeTokens(await service.signIn());
  const sources = [{ type: 'text' as const, text: 'The first swallow came today.' }];
  const { id } = await momentsApi.createMoment({ title: '', sources });
  const asking = `POST /moments/${id}/processing-jobs`;
  await service.script(asking, { status: 503 }, 99);
  await requestSummary(id);
  expect(pendingSummaries()).toEqual([id]);

  await service.reset();
  await sumUpLeftMoments();
  expect((await momentsApi.getMoment(id)).moment.status).toBe('done');
  expect(pendingSummaries()).toEqual([]);
  await sumUpLeftMoments();
  const asked = (await service.requests()).filter(({ call }) => call === asking);
  expect(asked).toHaveLength(1);
});
