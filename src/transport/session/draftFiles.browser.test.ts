import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { forgetDraftFiles, keepDraftFiles, readDraftFiles } from './draftFiles.ts';
import { accessTokenUserId, storeTokens } from './tokens.ts';

const words = async (draft: string) =>
  Promise.all((await readDraftFiles(draft)).map(async (file) => [file.name, await file.text()]));

test('the files of a draft wait for their user, and for nobody else', async () => {
  const sam = await service.signIn();
  storeTokens(sam);
  const userId = accessTokenUserId()!;
  const files = ['b.txt', 'a.txt'].map((name) => new File([`in ${name}`], name));
  await keepDraftFiles('note', files);
  expect(await words('note')).toEqual([
    ['b.txt', 'in b.txt'],
    ['a.txt', 'in a.txt'],
  ]);
  expect(await words('question')).toEqual([]);

  storeTokens(await service.signIn('maud@example.com'));
  expect(await words('note')).toEqual([]);
  storeTokens(sam);
  await keepDraftFiles('note', files.slice(1));
  expect(await words('note')).toEqual([['a.txt', 'in a.txt']]);
  await forgetDraftFiles(userId);
  expect(await words('note')).toEqual([]);
});
