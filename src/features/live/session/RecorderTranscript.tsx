/*
 * Feeds the live transcript pane from the recorder store and supplies what surrounds the lines: a
 * note about transcription trouble, a placeholder before the first words and a footer when the
 * recording halts. Each of these parts reads the store itself, so the level meter or a lost
 * connection can change without rendering the list of lines. The phase decides whether the pane
 * counts as live and whether the footer is present. The scroll container is created here, because
 * the pane and the scroll following must share it.
 */
import { type Ref, useRef } from 'react';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useConnectionLoss } from '#features/recorderState/useConnectionLoss.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AlertIcon, PauseIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LiveEmptyState } from '../panes/LiveEmptyState.tsx';
import { LiveNote } from '../panes/LiveNote.tsx';
import { LiveTranscriptPane } from '../transcript/LiveTranscriptPane.tsx';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';

/** Shows why new lines are late or missing although the recording continues. */
function TranscriptionStatusNote() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.transcribeStatus);
  const paused = useRecorderStore(isPaused);
  // Either undefined or the key of the text that describes the loss, which is why it can be passed
  // to `t` below.
  const loss = useConnectionLoss();
  const { retryRealtimeTranscription } = useRecorderStore.getState();
  // Comes before the connection loss, so a degraded transcription shows its own text without a
  // button to reconnect, even if a loss is reported too.
  if (status === 'degraded') {
    // Show nothing during a pause, because the text says that the recording continues.
    if (paused) return null;
    return (
      <LiveNote tone="warning" icon={<AlertIcon size={14} />}>
        {t('record.statusDegraded')}
      </LiveNote>
    );
  }
  // Unlike the note above, the note about a lost connection is shown during a pause as well.
  if (!loss) return null;
  return (
    <LiveNote tone="warning" icon={<Spinner size={14} />}>
      <span className="min-w-0 flex-1 basis-32">{t(loss)}</span>
      <Button variant="ghost" size="sm" className="-my-1" onClick={retryRealtimeTranscription}>
        {t('record.transcribeReconnectNow')}
      </Button>
    </LiveNote>
  );
}

/** Shown below the last line while the recording is paused or ending. */
function RecordingFooter() {
  const { t } = useTranslation();
  // The footer is mounted just for the phases `paused` and `stopping`, so if this is false, the
  // recording is paused. Another phase that shows the footer would need its own branch here.
  const isStopping = useRecorderStore(({ phase }) => phase === 'stopping');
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

/**
 * Keeps the subscription to the levels in the smallest component, because they change far more
 * often than the texts beside them.
 */
function Level() {
  const levels = useRecorderStore((recorder) => recorder.waveformLevels);
  const paused = useRecorderStore(isPaused);
  return <RecordingLevelMeter levels={levels} paused={paused} bars={5} />;
}

/** Shown until the first words are transcribed. */
function Listening() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.transcribeStatus);
  const paused = useRecorderStore(isPaused);
  // A status other than these two reads as listening, including `degraded`, which then loses its
  // hint.
  const isConnecting = status === 'idle' || status === 'connecting';
  if (paused) return <LiveEmptyState glyph={<Level />} title={t('microphone.paused')} />;
  return (
    <LiveEmptyState
      glyph={<Level />}
      title={t(isConnecting ? 'record.statusConnecting' : 'ui2.live.listening')}
      // After live transcription has stopped, no words will appear.
      hint={status === 'degraded' ? undefined : t('ui2.live.listeningHint')}
    />
  );
}

/**
 * Passes `ref` on to the pane, so that a parent can control the transcript through its handle.
 */
export function RecorderTranscript({ ref }: { ref: Ref<LiveTranscriptHandle> }) {
  // Fields are selected one by one, so a change elsewhere in the store, such as the elapsed time,
  // doesn't render the transcript.
  const segments = useRecorderStore((recorder) => recorder.segments);
  const partialSegment = useRecorderStore((recorder) => recorder.partialSegment);
  const language = useRecorderStore((recorder) => recorder.transcriptLanguage);
  const audioDropped = useRecorderStore((recorder) => recorder.transcribeAudioDropped);
  const isHearing = useRecorderStore(({ phase }) => phase === 'recording');
  // Not the opposite of `isHearing`: in a phase such as `idle` both are false, so the pane is
  // neither live nor has a footer.
  const isHalted = useRecorderStore(({ phase }) => phase === 'paused' || phase === 'stopping');
  const scrollRef = useRef<HTMLDivElement>(null);
  // The second argument is true while there is nothing to scroll. A partial segment already counts
  // as content, so it turns false with the first words and not with the first finished segment.
  const scrollFollow = useScrollFollow(scrollRef, segments.length === 0 && !partialSegment);
  return (
    <LiveTranscriptPane
      ref={ref}
      segments={segments}
      partialSegment={partialSegment}
      live={isHearing}
      heardHere
      scrollRef={scrollRef}
      follow={scrollFollow}
      audioDropped={audioDropped}
      language={language}
      notice={<TranscriptionStatusNote />}
      empty={<Listening />}
      footer={isHalted && <RecordingFooter />}
    />
  );
}
