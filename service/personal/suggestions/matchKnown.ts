import {
  SuggestionAction,
  SuggestionResolutionReason,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { State } from '../../core/state.ts';
import { relationsOf } from '../../profile/people.ts';
import { hotwordsOf } from '../hotwords.ts';
import type { Payload } from './hints.ts';

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/** What people say behind a name in Japanese and Korean. */
const formOfAddress = /(?<=.)\s*(?:さん|様|部長|님|씨)$/u;

/** Whether two names may be those of one person. The user decides. */
export const mayBeSame = (one: string, other: string) =>
  one.startsWith(`${other} `) ||
  other.startsWith(`${one} `) ||
  one.replace(formOfAddress, '') === other.replace(formOfAddress, '');

/** Whom the user knows by that name. */
export const personCalled = (state: State, uid: number, name: string) =>
  relationsOf(state)
    .of(uid)
    .find(({ personName, aliases }) => [personName, ...aliases].some((each) => isSame(each, name)));

/** How a hint fits what the user has already. */
export function matchKnown(state: State, uid: number, { case: kind, value }: Payload) {
  const isKnownWord = (word: string) =>
    hotwordsOf(state)
      .of(uid)
      .some(({ phrase }) => isSame(phrase, word));
  if (kind === 'hotword' && isKnownWord(value.phrase!)) return 'known';
  if (kind !== 'relation') return { action: SuggestionAction.CREATE };
  const called = value.personName!;
  if (personCalled(state, uid, called)) return 'known';
  const target = relationsOf(state)
    .of(uid)
    .find(({ personName }) => mayBeSame(personName, called));
  if (!target) return { action: SuggestionAction.CREATE };
  return {
    action: SuggestionAction.MERGE_INTO_RESOURCE,
    targetResourceId: target.relationId,
    resolutionReason: SuggestionResolutionReason.ALIAS,
  };
}
