/*
 * Checks the cleaning, order and limit of the output languages.
 */
import { expect, test } from 'vitest';
import { realtimeOutputLanguages } from './outputLanguages.ts';

test('translates into the first five languages that were chosen, without duplicates', () => {
  // Trimming, merging and dropping the blank leave six, so the limit cuts "de".
  const chosen = [' en ', 'en', '', 'ja', 'ko', 'fr', 'es', 'de'];
  expect(realtimeOutputLanguages(chosen)).toEqual(['en', 'ja', 'ko', 'fr', 'es']);
  expect(realtimeOutputLanguages(['ja'], 'en')).toEqual(['ja', 'en']);
});
