import { useState } from 'react';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { findLongPause } from './findLongPause.ts';
import { ResumeSheet } from './ResumeSheet.tsx';
import { useRecordingOffer } from './useRecordingOffer.ts';

/**
 * Says who reads along before the user continues a shared recording after a long pause. Otherwise, yesterday's readers
 * could read today's conversation.
 */
export function LongPauseNotice() {
  const isPaused = useRecorderStore(
    ({ phase, resuming, conferenceTarget }) =>
      phase === 'paused' && !resuming && conferenceTarget === undefined,
  );
  const { value: found } = useRecordingOffer(isPaused ? 'paused' : undefined, findLongPause);
  /** The pause for which the user has closed the sheet. */
  const [closedFor, setClosedFor] = useState<number>();
  const offer = found?.leftAt === closedFor ? undefined : found;
  const mayOpen = useDialogTurn(offer !== undefined, { urgent: true });
  const { resumeRecording, stopRecording } = useRecorderStore.getState();
  const close = () => setClosedFor(offer?.leftAt);
  const closeAnd = (act: () => unknown) => () => {
    close();
    void act();
  };
  return (
    <ResumeSheet
      offer={mayOpen ? offer : undefined}
      onClose={close}
      onFinish={closeAnd(stopRecording)}
      onResume={closeAnd(resumeRecording)}
    />
  );
}
