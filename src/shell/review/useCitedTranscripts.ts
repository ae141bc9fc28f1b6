import { useEffect, useState } from 'react';
import { citationMomentReference } from '#routing/intents.ts';
import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { CitedTranscripts } from './citedSource.ts';

async function loadSegments(momentId: number) {
  const detail = await withMomentTranscript(await momentsApi.getMoment(momentId, ['transcript']));
  const segments = detail.editable_transcript?.segments ?? [];
  return new Map(segments.map((segment) => [segment.segment_id, segment]));
}

/** The transcripts that the references cite, each asked for once. One that fails is left out. */
export function useCitedTranscripts(references: ProfileChatReference[]): CitedTranscripts {
  const [transcripts, setTranscripts] = useState<CitedTranscripts>(new Map());
  useEffect(() => {
    let current = true;
    const cited = references
      .map(citationMomentReference)
      .flatMap((moment) => (moment && moment.segmentIds.length > 0 ? [moment.momentId] : []));
    for (const momentId of new Set(cited)) {
      loadSegments(momentId).then(
        (segments) => {
          if (current) setTranscripts((known) => new Map(known).set(momentId, segments));
        },
        () => undefined,
      );
    }
    return () => {
      current = false;
    };
  }, [references]);
  return transcripts;
}
