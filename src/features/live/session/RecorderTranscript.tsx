import { type Ref, useRef } from 'react';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useSeenRecorder } from '#features/recorder/useSeenRecorder.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LiveTranscriptColumn } from '../transcript/LiveTranscriptColumn.tsx';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';
import { TranscriptionStatusNote } from './TranscriptionStatusNote.tsx';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { useTranslation } from '#texts/texts.ts';
import { LiveEmptyState } from '../panes/LiveEmptyState.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { PauseIcon } from '#ui/icons/icons.ts';

/** Says under the last line why no other follows. */
function RecordingFooter() {
  const { t } = useTranslation();
  const isStopping = useRecorderStore((recorder) => recorder.stopping);
  if (isStopping) {
    return (
      <>
        <Spinner size={14} />
        {t('record.stoppingRecording')}
      </>
    );
  }
  return (
    <>
      <PauseIcon size={14} />
      {t('microphone.paused')}
    </>
  );
}

function Level() {
  const levels = useSeenRecorder((recorder) => recorder.waveformLevels);
  const paused = useRecorderStore((recorder) => recorder.paused);
  return <RecordingLevelMeter levels={levels} paused={paused} bars={5} />;
}

/** Shows before the first words that somebody listens. */
function Listening() {
  const { t } = useTranslation();
  const isConnecting = useRecorderStore(
    ({ transcribeStatus }) => transcribeStatus === 'idle' || transcribeStatus === 'connecting',
  );
  const paused = useRecorderStore((recorder) => recorder.paused);
  if (paused) return <LiveEmptyState glyph={<Level />} title={t('microphone.paused')} />;
  return (
    <LiveEmptyState
      glyph={<Level />}
      title={t(isConnecting ? 'record.statusConnecting' : 'ui2.live.listening')}
      hint={t('ui2.live.listeningHint')}
    />
  );
}

/** What the running recording hears. */
export function RecorderTranscript({ ref }: { ref: Ref<LiveTranscriptHandle> }) {
  const segments = useSeenRecorder((recorder) => recorder.segments);
  const partialSegment = useSeenRecorder((recorder) => recorder.partialSegment);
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
