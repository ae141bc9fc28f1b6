import {
  annotateSpeakerText,
  byteLength,
  mentionsOf,
  rewriteSpeakerMentionsSafely,
  type SpeakerMentionIdentity,
  speakerTextField,
} from '#models/speakers/speakerMentions.ts';
import { type SpeakerNameMap, speakerNameOf } from '#models/speakers/speakerNames.ts';
import type { AnnotatedText } from '#schema/agent/summary/v1/annotated_text_pb.ts';
import type { SourceRef } from '#schema/agent/summary/v1/evidence_pb.ts';
import type { TranscriptSpeaker } from '#schema/agent/summary/v1/speaker_pb.ts';
import { annotationOf } from './annotationOf.ts';
import type { EvidenceSource, SourceLocator, AnnotatedTexts } from './records.ts';

/** A text with the current names of speakers, and the places that mention them. */
interface TextWithMentions<Text = string> {
  text: Text;
  identity?: SpeakerMentionIdentity;
}

/** A message with a text field and its annotated version, such as `title` and `annotatedTitle`. */
type WithText<Field extends string> = Record<Field, string> & {
  [Each in Field as `annotated${Capitalize<Each>}`]?: AnnotatedText;
};

export const annotateText = (
  text: string,
  annotated: AnnotatedText | undefined,
  names: SpeakerNameMap,
): TextWithMentions => {
  const mentions = mentionsOf(text, annotated);
  return {
    text: rewriteSpeakerMentionsSafely(text, mentions, names),
    identity: annotateSpeakerText(text, mentions, names),
  };
};

function mapSourceLocator({ locator }: SourceRef): SourceLocator | undefined {
  if (locator.case === 'textRange') {
    const { startOffset, length } = locator.value;
    return { kind: 'text', start_offset: Number(startOffset), length: Number(length) };
  }
  if (!locator.case) return undefined;
  const { segmentId, startMs, durationMs } = locator.value;
  return {
    kind: 'transcript',
    segment_id: segmentId,
    start_ms: Number(startMs),
    duration_ms: Number(durationMs),
  };
}

/** Returns functions that read the texts of a summary and insert the current names of the speakers. */
export function textReader(names: SpeakerNameMap) {
  const textOf = <Field extends string>(
    message: WithText<Field>,
    field: Field,
  ): TextWithMentions => {
    const annotated = (message as Record<string, unknown>)[annotationOf(field)] as
      | AnnotatedText
      | undefined;
    return annotateText(message[field], annotated, names);
  };

  const textsOf = (
    texts: readonly string[],
    annotated: readonly AnnotatedText[],
  ): TextWithMentions[] => texts.map((text, index) => annotateText(text, annotated[index], names));

  /** Returns the name of a speaker. The whole text is marked as a mention, so that the name can be updated later. */
  const nameOf = (speaker: TranscriptSpeaker | undefined, fallback = ''): TextWithMentions => {
    const name = speaker && (speakerNameOf(speaker, names) || speaker.displayName);
    if (!name) return { text: fallback };
    const { speakerId, sourceSpeakerId } = speaker;
    const whole = { startOffset: 0, length: byteLength(name), speakerId };
    const mention = { ...whole, sourceSpeakerId: sourceSpeakerId || undefined };
    return { text: name, identity: annotateSpeakerText(name, [mention], names) };
  };

  const evidence = (source: SourceRef): EvidenceSource => ({
    text: source.text,
    speaker: nameOf(source.speaker).text,
    locator: mapSourceLocator(source),
  });

  return { textOf, textsOf, nameOf, evidence };
}

export const ifAny = ({
  text,
  identity,
}: TextWithMentions): TextWithMentions<string | undefined> => ({
  text: text || undefined,
  identity,
});

type Texts<Fields> = {
  [Field in keyof Fields]: Fields[Field] extends TextWithMentions<infer Text> ? Text : string[];
};

/**
 * Returns a record with plain texts. `speaker_text` contains the annotations by field, such as "title" or "steps/0".
 */
export function annotatedRecord<
  Fields extends Record<string, TextWithMentions<string | undefined> | readonly TextWithMentions[]>,
>(fields: Fields): Texts<Fields> & AnnotatedTexts {
  const texts: Record<string, unknown> = {};
  const identities: Record<string, SpeakerMentionIdentity | undefined> = {};
  for (const [field, value] of Object.entries(fields)) {
    if ('text' in value) {
      texts[field] = value.text;
      identities[field] = value.identity;
    } else {
      texts[field] = value.map(({ text }) => text);
      value.forEach(({ identity }, index) => (identities[`${field}/${index}`] = identity));
    }
  }
  return { ...(texts as Texts<Fields>), ...speakerTextField(identities) };
}
