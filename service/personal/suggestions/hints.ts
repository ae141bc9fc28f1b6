import type { MessageInitShape } from '@bufbuild/protobuf';
import { VorlaneProfileRelationType } from '#schema/common/v1/relation_pb.ts';
import {
  HotwordSuggestionSource,
  type SuggestionSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { capitalized, parseTime } from '../../assistant/parseTime.ts';
import { timestampOf } from '../../core/days.ts';

export type Payload = NonNullable<MessageInitShape<typeof SuggestionSchema>['payload']>;

const { COLLEAGUE, FRIEND, FAMILY, MENTOR, SPOUSE } = VorlaneProfileRelationType;

const roles: Record<string, VorlaneProfileRelationType> = {
  colleague: COLLEAGUE,
  friend: FRIEND,
  mentor: MENTOR,
  ...Object.fromEntries(['wife', 'husband'].map((word) => [word, SPOUSE])),
  ...Object.fromEntries(
    ['sister', 'brother', 'mother', 'father', 'daughter', 'son', 'cousin'].map((word) => [
      word,
      FAMILY,
    ]),
  ),
};
const role = Object.keys(roles).join('|');
const name = String.raw`\p{Lu}\p{L}+(?: \p{Lu}\p{L}+)?`;

const person = new RegExp(`\\b[Mm]y (${role}) (${name})`, 'u');
const kinship = new RegExp(`(${name}) is (${name})['’]s (${role})\\b`, 'u');
const promise = /\b(?:I will|I['’]ll|[Ll]et us (?=meet)|[Ll]et['’]s (?=meet)) ?(.+)/u;
const goal = /\b[Mm]y goal is to (.+)/u;
/** Matches the end of a sentence. A full stop in "Dr. Brown" or "3 p.m. on Friday" doesn't count. */
const sentenceEnd = /(?<!\b(?:Dr|Mrs?|Ms|Prof|St|[ap]\.m))[.!?](?:\s+|$)|\n/i;
const term = new RegExp(`(?<=[\\p{Ll},] )${name}(?: and Sons)?`, 'gu');
const noTerm =
  /^(?:(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|January|February|March|April|May|June|July|August|September|October|November|December|Dr|Mrs?|Ms)$/;

/**
 * Returns an appointment for a promise with an hour, or a to-do for a promise without one. Returns an empty list if the
 * appointment has already begun.
 */
function promised(text: string, saidAt: number, timeZone: string): Payload[] {
  const { title, dueAt, startAt, endAt } = parseTime(text, timeZone, saidAt);
  if (!startAt)
    return [
      {
        case: 'todo',
        value: { content: { title, dueAt: dueAt ? timestampOf(dueAt) : undefined } },
      },
    ];
  if (Date.parse(startAt) < Date.now()) return [];
  const times = { startAt: timestampOf(startAt), endAt: timestampOf(endAt!), timeZone };
  const value = { content: { title, ...times }, remindBeforeMinutes: [15] };
  return [{ case: 'scheduleEvent', value }];
}

/**
 * Returns what could be suggested to the user because of this line. The search looks for a few English phrases, as
 * there is no language model.
 */
export function hintsIn(
  line: string,
  saidAt: number,
  timeZone: string,
  isOwn: boolean,
  speakers: string[] = [],
): Payload[] {
  const found: Payload[] = [];
  const [, word = '', personName = ''] = person.exec(line) ?? [];
  if (personName)
    found.push({ case: 'relation', value: { personName, roles: [{ type: roles[word] }] } });
  const [, toPersonName = '', fromPersonName = '', kin = ''] = kinship.exec(line) ?? [];
  if (kin) {
    const between = { fromPersonName, toPersonName, roles: [{ type: roles[kin] }] };
    found.push({ case: 'relationEdge', value: { ...between, description: line } });
  }
  const [intent] = promise.exec(line)?.[1]!.split(sentenceEnd) ?? [];
  if (intent && isOwn) found.push(...promised(intent, saidAt, timeZone));
  const [aim] = goal.exec(line)?.[1]!.split(sentenceEnd) ?? [];
  if (aim && isOwn) found.push({ case: 'goal', value: { content: { title: capitalized(aim) } } });
  const people = [personName, toPersonName, fromPersonName, ...speakers];
  for (const [phrase] of line.matchAll(term)) {
    if (noTerm.test(phrase) || people.includes(phrase)) continue;
    const sources = [HotwordSuggestionSource.TRANSCRIPT];
    found.push({ case: 'hotword', value: { phrase, sources } });
  }
  return found;
}
