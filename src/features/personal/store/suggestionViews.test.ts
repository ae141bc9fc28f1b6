/*
 * Checks which lists a suggestion ends up in when it is new or when the service has searched
 * again. The lists are plain values under the keys of `suggestionViewKey`, so no store or service
 * is needed. Most cases start with every list loaded and holding only "old", which shows whether a
 * list was added to, replaced or left alone.
 */
import { expect, test } from 'vitest';
import type { Suggestion } from '../suggestions/suggestion.ts';
import { testSuggestion } from '../suggestions/testSuggestion.ts';
import { emptyView, type ListViews } from '#transport/calls/pagedList.ts';
import { suggestionViewKey, withNewSuggestions, withRefreshed } from './suggestionViews.ts';

const suggestion = (suggestion_id: string, about: Partial<Suggestion>) =>
  testSuggestion({ suggestion_id, ...about });

/**
 * Ties the person and the voice to moment 42, so the list of moment 4 must stay as it is.
 */
const evidence = [{ source: 'vorlane_moment' as const, external_id: '42' }];
const person = suggestion('person', { kind: 'profile_relation', evidence });
const voice = suggestion('voice', { kind: 'voiceprint', evidence });
const word = suggestion('word', {
  kind: 'user_hotword',
  hotword: { phrase: 'Mill Lane', sources: ['chat', 'transcript'] },
});

const view = { ...emptyView, ids: ['old'], loaded: true };
const keys = {
  all: suggestionViewKey(),
  people: suggestionViewKey('profile_relation'),
  words: suggestionViewKey('user_hotword'),
  moment: suggestionViewKey(undefined, 42),
  peopleOfMoment: suggestionViewKey('profile_relation', 42),
  otherMoment: suggestionViewKey(undefined, 4),
  chatWords: suggestionViewKey('user_hotword', undefined, 'chat'),
  spokenWords: suggestionViewKey('user_hotword', undefined, 'transcript'),
};
const loaded: ListViews = Object.fromEntries(Object.values(keys).map((key) => [key, view]));

/**
 * Gives the names of the lists that start with the id, in the order of `keys`. An empty array
 * drops a name from the result.
 */
const listsWith = (views: ListViews, id: string) =>
  Object.entries(keys).flatMap(([name, key]) => (views[key]?.ids[0] === id ? name : []));

// The voice has the same evidence as the person, yet is not expected in the moment's list. The
// word has two sources, but goes only to the list of the first, "chat".
test.each([
  [person, ['all', 'people', 'moment', 'peopleOfMoment']],
  [voice, ['all']],
  [word, ['all', 'words', 'chatWords']],
])('puts a new suggestion first in each list that it belongs to: $kind', (item, names) => {
  const { suggestionViews } = withNewSuggestions({ suggestions: {}, suggestionViews: loaded }, [
    item,
  ]);
  expect(listsWith(suggestionViews, item.suggestion_id)).toEqual(names);
});

test('adds a new suggestion to a list that is still loading, but not to a list that was never loaded', () => {
  const views = {
    [keys.all]: { ...emptyView, loading: true },
    [keys.people]: emptyView,
  };
  const { suggestionViews } = withNewSuggestions({ suggestions: {}, suggestionViews: views }, [
    person,
  ]);
  expect(suggestionViews[keys.all]?.ids).toEqual(['person']);
  expect(suggestionViews[keys.people]?.ids).toEqual([]);
});

// With only hotwords refreshed, the list of people keeps "old". With no kinds given, all kinds
// count as refreshed, so that list becomes empty. The moment's list keeps "old" both times.
test.each([
  [['user_hotword'] as const, { all: ['word'], people: ['old'], words: ['word'], moment: ['old'] }],
  [[], { all: ['word'], people: [], words: ['word'], moment: ['old'] }],
])('replaces the lists of the refreshed kinds: %j', (kinds, ids) => {
  const state = withRefreshed({ suggestions: {}, suggestionViews: loaded }, [word], kinds);
  for (const [name, listed] of Object.entries(ids))
    expect(state.suggestionViews[keys[name as keyof typeof keys]]?.ids).toEqual(listed);
});
