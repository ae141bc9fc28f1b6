import { type ReactNode, useMemo, useState } from 'react';
import type { EditableTranscript } from '#records/transcripts/editableTranscript.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { conferenceCaptionCues } from '../captions.ts';
import { CaptionContext } from './captionState.ts';

interface ConferenceCaptionProviderProps {
  transcript: EditableTranscript | null;
  transcriptVisible: boolean;
  children: ReactNode;
}

const noSegments: EditableTranscript['segments'] = [];

/** Gives the video below it subtitles. They begin by themselves on phones, where the transcript is out of sight. */
export function ConferenceCaptionProvider({
  transcript,
  transcriptVisible,
  children,
}: ConferenceCaptionProviderProps) {
  const segments = transcript?.segments ?? noSegments;
  const cues = useMemo(() => conferenceCaptionCues(segments), [segments]);
  const [chosen, choose] = useState<boolean>();
  const isWide = useTabletOrWider();
  const enabled = chosen ?? (!isWide && !transcriptVisible);
  const captions = useMemo(
    () => ({ cues, enabled, toggle: () => choose(!enabled) }),
    [cues, enabled],
  );
  return <CaptionContext value={captions}>{children}</CaptionContext>;
}
