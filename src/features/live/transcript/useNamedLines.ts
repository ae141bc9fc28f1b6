import { useMemo } from 'react';
import type { LiveSpeakers } from '#features/summary/liveView/speakerMapContext.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { lineReader } from './shownLines.ts';

/** Gives the lines the current names of their speakers, and each speaker the name that chooses the colour. */
export function useNamedLines(
  segments: readonly LiveTranscriptSegment[],
  partialSegment: LiveTranscriptSegment | undefined,
  speakers: LiveSpeakers | undefined,
) {
  const { t } = useTranslation();
  const { map, runId } = speakers ?? {};
  // The names of unknown speakers depend on the language, so a new `t` needs a new reader.
  // oxlint-disable-next-line react/exhaustive-deps
  const reader = useMemo(() => lineReader(map, runId), [map, runId, t]);
  const toneNames = useMemo(() => reader.toneNames(segments), [segments, reader]);
  const partial = partialSegment && reader.read(partialSegment);
  const partialTone = partial?.toneName ?? '';
  const toneRoster = useMemo(() => [...toneNames, partialTone], [toneNames, partialTone]);
  return { reader, partial, toneNames, toneRoster };
}
