import type { Suggestion } from './suggestion.ts';

/** A suggestion about which only that counts what a test says. */
export const testSuggestion = (about: Partial<Suggestion>): Suggestion => ({
  suggestion_id: 'suggestion',
  kind: 'user_todo',
  dedupe_key: '',
  score: 0,
  mention_count: 1,
  producers: [],
  evidence: [],
  etag: '1',
  ...about,
});
