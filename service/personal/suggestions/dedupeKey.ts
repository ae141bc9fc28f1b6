import type { Payload } from './hints.ts';

/** Returns the subject of a payload: the person, the word, the promise and so on. */
function subjectOf({ case: kind, value }: Payload): string {
  switch (kind) {
    case 'relation':
      return value.personName!;
    case 'hotword':
      return value.phrase!;
    case 'relationEdge':
      return `${value.fromPersonName} ${value.toPersonName}`;
    case 'voiceprint':
      return `${value.occurrences![0]!.momentId} ${value.occurrences![0]!.speakerId}`;
    default:
      return value!.content!.title!;
  }
}

/** Returns a key that is the same for all payloads of the same kind and subject, whatever their wording. */
export const dedupeKeyOf = (payload: Payload) =>
  `${payload.case} ${subjectOf(payload).toLowerCase()}`;
