import { type Ref, useRef } from 'react';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LiveTranscriptColumn } from '../transcript/LiveTranscriptColumn.tsx';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';
import { Listening } from './Listening.tsx';
import { RecordingFooter } from './RecordingFooter.tsx';
import { TranscriptionStatusNote } from './TranscriptionStatusNote.tsx';

/** What the running recording hears. */
export function RecorderTranscript({ ref }: { ref: Ref<LiveTranscriptHandle> }) {
  const segments = useRecorderStore((recorder) => recorder.segments);
  const partialSegment = useRecorderStore((recorder) => recorder.partialSegment);
  const language = useRecorderStore((recorder) => recorder.transcriptLanguage);
  const audioDropped = useRecorderStore((recorder) => recorder.transcribeAudioDropped);
  const isHearing = useRecorderStore(
    ({ recording, paused, stopping }) => recording && !paused && !stopping,
  );
  const isHalted = useRecorderStore(({ paused, stopping }) => paused || stopping);
  const scrollRef = useRef<HTMLDivElement>(null);
  const follow = useScrollFollow(scrollRef, segments.length === 0 && !partialSegment);
  return (
    <LiveTranscriptColumn
      ref={ref}
      segments={segments}
      partialSegment={partialSegment}
      live={isHearing}
      scrollRef={scrollRef}
      follow={follow}
      audioDropped={audioDropped}
      language={language}
      notice={<TranscriptionStatusNote />}
      empty={<Listening />}
      footer={isHalted && <RecordingFooter />}
    />
  );
}
