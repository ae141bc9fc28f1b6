import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { create } from '#schema/runtime.ts';
import {
  type MomentTranscript,
  MomentTranscriptSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import type { Store } from '../store.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { reviewed, templatesOf, translationKey } from '../summary/results.ts';
import { summarize } from '../summary/summarize.ts';
import { summaryForGuests } from '../summary/summaryForGuests.ts';
import { type AiredStretch, airedOf, type Stretch, wordsOf } from './airedStretches.ts';
import { summaryUntil } from './summaryUntil.ts';

/** Whether the minutes (the summaries) of all recordings are finished. Recordings without words need no minutes. */
export function areWritten(store: Store, stretches: Stretch[]): boolean {
  const { COMPLETED, FAILED, CANCELLED } = RunStatus;
  const ends = airedOf(store, stretches).map((aired) => {
    if (aired.cutMs !== undefined) return wordsOf(store, aired).length > 0 ? COMPLETED : FAILED;
    return store.collections.runs.find(aired.uid, aired.runId)?.status;
  });
  return (
    ends.includes(COMPLETED) && ends.every((end) => [COMPLETED, FAILED, CANCELLED].includes(end!))
  );
}

/** Summarizes only those lines of a recording that the audience has heard. */
function summarizeAired(store: Store, aired: AiredStretch): SummarizeDocument | undefined {
  const words = wordsOf(store, { ...aired, offsetMs: 0 });
  const run = store.collections.runs.find(aired.uid, aired.runId);
  if (!run || words.length === 0) return undefined;
  const { title, documentId } = run;
  const templates = templatesOf(summarize(words, [], DetailLevel.STANDARD));
  const about = { documentId, title: title || words[0]?.text, templates };
  return create(SummarizeDocumentSchema, about);
}

/** Returns the minutes of the public part of a recording, in their original language or in another one. */
function minutesOf(
  store: Store,
  aired: AiredStretch,
  language?: string,
): SummarizeDocument | undefined {
  const { uid, runId, momentId, cutMs } = aired;
  const { documents, moments, runs, speakerMaps } = store.collections;
  const { documentId = '', outputLanguages = [], title = '' } = runs.find(uid, runId) ?? {};
  const isOriginal = language === undefined || language === outputLanguages[0];
  const isCut = cutMs !== undefined;
  const written = documents.find(
    uid,
    isOriginal ? documentId : translationKey(documentId, language),
  );
  const whole = written && reviewed(store.collections, uid, written);
  const told = whole && isCut ? summaryUntil(whole, cutMs) : whole;
  // If no part of the existing summary may be shown, summarize only the public lines.
  const minutes = told ?? (isCut && isOriginal ? summarizeAired(store, aired) : undefined);
  if (!minutes) return undefined;
  const name = moments.find(uid, momentId)?.moment?.title ?? title;
  return summaryForGuests(minutes, {
    // A translation has its own title, which is used until the user renames the moment.
    title: name === title ? minutes.title : nameOfMoment(name, minutes.title),
    segments: wordsOf(store, aired),
    speakers: speakerMaps.find(uid, runId),
  });
}

/** Joins the minutes of all recordings of a broadcast. */
export function joinMinutes(
  store: Store,
  stretches: AiredStretch[],
  language?: string,
): SummarizeDocument | undefined {
  const [first, ...later] = stretches.flatMap((aired) => minutesOf(store, aired, language) ?? []);
  if (!first) return undefined;
  const templates = later.flatMap((minutes, place) =>
    minutes.templates.map((template) => ({
      ...template,
      templateId: `${place + 2}-${template.templateId}`,
    })),
  );
  return { ...first, templates: [...first.templates, ...templates] };
}

/** Joins the transcripts of all recordings of a broadcast, as far as they exist. */
export function joinTranscripts(
  store: Store,
  stretches: AiredStretch[],
): MomentTranscript | undefined {
  const written = stretches.flatMap((aired) => {
    const { uid, runId, momentId, cutMs } = aired;
    const filed = store.collections.transcripts.find(uid, momentId);
    // The transcript is stored only after the end of the recording. If the recording has left the air before, show the
    // lines that were certainly on the air. More lines may follow.
    if (!filed && cutMs === undefined) return [];
    const about = filed ?? create(MomentTranscriptSchema, { runId, momentId });
    return { ...about, segments: wordsOf(store, aired) };
  });
  const [first] = written;
  if (!first) return undefined;
  const segments = written.flatMap((transcript) => transcript.segments);
  return redactForGuests(MomentTranscriptSchema, { ...first, segments });
}
