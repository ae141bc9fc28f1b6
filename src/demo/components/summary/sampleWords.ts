import { byteLength } from '#models/speakers/speakerMentions.ts';
import { annotationOf } from '#models/summary/annotationOf.ts';

const speakers = {
  a: { speakerId: 'a', displayName: '林予安' },
  b: { speakerId: 'b', displayName: '周启明' },
  c: { speakerId: 'c', displayName: 'speaker_3' },
};

export type SampleSpeaker = keyof typeof speakers;

export const who = (id: SampleSpeaker) => speakers[id];

/** Returns a sentence from the transcript, as evidence for a part of the summary. */
export const said = (id: SampleSpeaker, seconds: number, text: string) => ({
  text,
  speaker: who(id),
  transcriptRange: { segmentId: `segment-${seconds}`, startMs: seconds * 1000, durationMs: 6000 },
});

/** Returns a text field together with the positions of the speakers' names in the text. */
export function naming<Field extends string>(field: Field, text: string) {
  const speakerMentions = Object.values(speakers).flatMap(({ speakerId, displayName }) => {
    const start = text.indexOf(displayName);
    if (start < 0) return [];
    const range = {
      startOffset: byteLength(text.slice(0, start)),
      length: byteLength(displayName),
    };
    return [{ speakerId, range }];
  });
  return { [field]: text, [annotationOf(field)]: { text, speakerMentions } };
}
