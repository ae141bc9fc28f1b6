import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useChatStore } from '../chatStore.ts';
import { watchThreadTitles } from './threadTitles.ts';

test('new threads soon have the titles that the service finds, however early their first answer came', async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  const chat = useChatStore.getState;
  const titles = () => chat().threads.map(({ title }) => title);
  const early = 'Who spoke about the tides and the boats in the harbour?';
  const late = 'Who carries the lathe to Mill Lane on Friday morning?';
  await chat().ask(early);
  onTestFinished(watchThreadTitles());
  chat().beginThread();
  await chat().ask(late);
  expect(titles()).toEqual([late, early]);
  const found = [late, early].map((question) => `${question.slice(0, 39)}…`);
  await expect.poll(titles).toEqual(expect.arrayContaining(found));
});
