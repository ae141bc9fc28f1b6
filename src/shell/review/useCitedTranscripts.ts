/*
 * Collects the moments that chat references cite, loads their transcripts and returns them as maps
 * from segment id to segment, grouped by moment id. Requests run in parallel, and each failure is
 * handled on its own, so one failing moment doesn't spoil the others.
 */
import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { citationMomentReference } from '#routing/intents.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { CitedTranscripts } from './citedSource.ts';

async function loadSegments(momentId: number) {
  const detail = await withMomentTranscript(await momentsApi.getMoment(momentId, ['transcript']));
  const segments = detail.editable_transcript?.segments ?? [];
  return new Map(segments.map((segment) => [segment.segment_id, segment]));
}

/**
 * One shared instance, because `useCitedTranscripts` compares with it by identity to tell whether
 * anything has loaded.
 */
const none: CitedTranscripts = new Map();

/** Loads each transcript once. If a request fails, the transcript from the previous load is kept. */
async function loadTranscripts(momentIds: number[], before = none): Promise<CitedTranscripts> {
  const load = async (id: number) => {
    // On a first load that fails there is nothing to keep, so the moment gets an empty map.
    const loadedBefore = before.get(id) ?? new Map<string, EditableTranscriptSegment>();
    return [id, await loadSegments(id).catch(() => loadedBefore)] as const;
  };
  return new Map(await Promise.all(momentIds.map(load)));
}

/** Returns the transcripts that the references cite, and keeps them up to date. */
export function useCitedTranscripts(references: ProfileChatReference[]): CitedTranscripts {
  const cited = references
    .map(citationMomentReference)
    .flatMap((moment) => (moment && moment.segmentIds.length > 0 ? [moment.momentId] : []));
  // Citations of moments 7, 3 and 7 give [7, 3] and the key "7,3". If nothing is cited, the key is
  // undefined.
  const momentIds = [...new Set(cited)];
  const { value = none, refresh } = useLoaded<CitedTranscripts>(
    momentIds.join() || undefined,
    (_, before) => loadTranscripts(momentIds, before),
  );
  // Allows a refresh only once a load has delivered a value.
  useRevalidation(refresh, { canRefresh: () => value !== none });
  return value;
}
