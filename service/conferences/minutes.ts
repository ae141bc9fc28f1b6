import { nameOfMoment } from '#models/moments/momentTitle.ts';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import {
  type MomentTranscript,
  MomentTranscriptSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import type { Store } from '../store.ts';
import { redactForGuests } from '../summary/redactForGuests.ts';
import { withCorrections, templatesOf, translationKey } from '../summary/results.ts';
import { summarize } from '../summary/summarize.ts';
import { summaryForGuests } from '../summary/summaryForGuests.ts';
import type { BroadcastRef } from './broadcastRecording.ts';
import { linesInRecording, linesInReplay, type PublicPart, publicPartsOf } from './publicParts.ts';
import { summaryUntil } from './summaryUntil.ts';

/** Whether the minutes (the summaries) of all recordings are finished. Recordings without words need no minutes. */
export function areWritten(store: Store, broadcast: BroadcastRef): boolean {
  const { COMPLETED, FAILED, CANCELLED } = RunStatus;
  const ends = publicPartsOf(store, broadcast).map((part) => {
    if (part.publicUntilMs !== undefined)
      return linesInRecording(store, part).length > 0 ? COMPLETED : FAILED;
    return store.collections.runs.find(part.uid, part.runId)?.status;
  });
  return (
    ends.includes(COMPLETED) && ends.every((end) => [COMPLETED, FAILED, CANCELLED].includes(end!))
  );
}

/** Summarizes only those lines of a recording that the audience has heard. */
function summarizePublicLines(store: Store, part: PublicPart): SummarizeDocument | undefined {
  const lines = linesInRecording(store, part);
  const run = store.collections.runs.find(part.uid, part.runId);
  if (!run || lines.length === 0) return undefined;
  const { title, documentId } = run;
  const templates = templatesOf(summarize(lines, [], DetailLevel.STANDARD));
  const fields = { documentId, title: title || lines[0]?.text, templates };
  return create(SummarizeDocumentSchema, fields);
}

/** Returns the public part of a recording's summary, in its original language or in another one. */
function publicSummaryOf(
  store: Store,
  part: PublicPart,
  language?: string,
): SummarizeDocument | undefined {
  const { uid, runId, publicUntilMs } = part;
  const { documentId = '', outputLanguages = [] } = store.collections.runs.find(uid, runId) ?? {};
  const isOriginal = language === undefined || language === outputLanguages[0];
  const key = isOriginal ? documentId : translationKey(documentId, language);
  const stored = store.collections.documents.find(uid, key);
  const summary = stored && withCorrections(store.collections, uid, stored);
  if (publicUntilMs === undefined) return summary;
  const publicSummary = summary && summaryUntil(summary, publicUntilMs);
  if (publicSummary || !isOriginal) return publicSummary;
  // No part of the existing summary may be shown, so summarize only the public lines.
  return summarizePublicLines(store, part);
}

/** Returns the minutes of the public part of a recording, as guests may see them. */
function minutesOf(
  store: Store,
  part: PublicPart,
  language?: string,
): SummarizeDocument | undefined {
  const summary = publicSummaryOf(store, part, language);
  if (!summary) return undefined;
  const { uid, runId, momentId } = part;
  const { moments, runs, speakerMaps } = store.collections;
  const { title = '' } = runs.find(uid, runId) ?? {};
  const name = moments.find(uid, momentId)?.moment?.title ?? title;
  return summaryForGuests(summary, {
    // A translation has its own title, which is used until the user renames the moment.
    title: name === title ? summary.title : nameOfMoment(name, summary.title),
    segments: linesInReplay(store, part),
    speakers: speakerMaps.find(uid, runId),
  });
}

/** Joins the minutes of all recordings of a broadcast. */
export function joinMinutes(
  store: Store,
  parts: PublicPart[],
  language?: string,
): SummarizeDocument | undefined {
  const [first, ...later] = parts.flatMap((part) => minutesOf(store, part, language) ?? []);
  if (!first) return undefined;
  const templates = later.flatMap((minutes, index) =>
    minutes.templates.map((template) => ({
      ...template,
      templateId: `${index + 2}-${template.templateId}`,
    })),
  );
  return { ...first, templates: [...first.templates, ...templates] };
}

/** Joins the transcripts of all recordings of a broadcast, as far as they exist. */
export function joinTranscripts(store: Store, parts: PublicPart[]): MomentTranscript | undefined {
  const written = parts.flatMap((part) => {
    const { uid, runId, momentId, publicUntilMs } = part;
    const filed = store.collections.transcripts.find(uid, momentId);
    // The transcript is stored only after the end of the recording. If the recording has left the air before, show the
    // lines that were certainly on the air. More lines may follow.
    if (!filed && publicUntilMs === undefined) return [];
    const transcript = filed ?? create(MomentTranscriptSchema, { runId, momentId });
    return { ...transcript, segments: linesInReplay(store, part) };
  });
  const [first] = written;
  if (!first) return undefined;
  const segments = written.flatMap((transcript) => transcript.segments);
  return redactForGuests(MomentTranscriptSchema, { ...first, segments });
}
