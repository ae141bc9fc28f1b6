import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useChatStore } from '../chatStore.ts';
import { watchThreadTitles } from './threadTitles.ts';

test('updates the titles of new threads, even if the first answer came before the watch began', async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  const chat = useChatStore.getState;
  const titles = () => chat().threads.map(({ title }) => title);
  await chat().ask('Who spoke about tides and boats?');
  onTestFinished(watchThreadTitles());
  chat().beginThread();
  await chat().ask('Who carries the lathe on Friday?');
  expect(titles()).toEqual(['Who carries the', 'Who spoke about']);
  await expect
    .poll(titles)
    .toEqual(
      expect.arrayContaining([
        'Who carries the lathe on Friday?',
        'Who spoke about tides and boats?',
      ]),
    );
});
