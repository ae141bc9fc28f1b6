/*
 * Derives subtitles from the transcript and shares them through a context, together with the
 * switch that turns them on and off.
 */
import { type ReactNode, useMemo, useState } from 'react';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { type CaptionCue, conferenceCaptionCues, isCaptionable } from '../captions.ts';
import { CaptionContext } from './captionState.ts';

interface ConferenceCaptionProviderProps {
  transcript: EditableTranscript | null;
  transcriptVisible: boolean;
  children: ReactNode;
}

/**
 * One shared array keeps the memos below from running again on each render without a transcript.
 */
const noSegments: EditableTranscript['segments'] = [];

/** Provides subtitles to the video inside. On phones, subtitles are on at first, unless the transcript is visible. */
export function ConferenceCaptionProvider({
  transcript,
  transcriptVisible,
  children,
}: ConferenceCaptionProviderProps) {
  const segments = transcript?.segments ?? noSegments;
  // The cues are built on the first call and kept until the segments change, so nothing is
  // computed while nobody reads them.
  const readCues = useMemo(() => {
    let cues: readonly CaptionCue[] | undefined;
    return () => (cues ??= conferenceCaptionCues(segments));
  }, [segments]);
  const available = useMemo(() => segments.some(isCaptionable), [segments]);
  const [chosen, choose] = useState<boolean>();
  const isWide = useTabletOrWider();
  // Once the user has chosen, neither the screen width nor the visible tab changes the setting.
  const enabled = chosen ?? (!isWide && !transcriptVisible);
  const captions = useMemo(
    () => ({ available, enabled, readCues, toggle: () => choose(!enabled) }),
    [available, enabled, readCues],
  );
  return <CaptionContext value={captions}>{children}</CaptionContext>;
}
