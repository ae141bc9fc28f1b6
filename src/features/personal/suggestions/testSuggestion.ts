import type { Suggestion } from './suggestion.ts';

/** Returns a suggestion for tests, with default values for all members that aren't given. */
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
