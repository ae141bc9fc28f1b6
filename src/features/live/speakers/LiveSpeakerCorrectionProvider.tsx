import { type ReactNode, useEffect, useMemo, useState } from 'react';
import {
  type SpeakerMapApi,
  useSpeakerCorrectionStore,
} from '#features/speakers/speakerCorrectionStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { LiveSpeakerMapContext } from '#features/summary/liveView/speakerMapContext.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { LiveSpeakerCorrectionDialog } from './LiveSpeakerCorrectionDialog.tsx';
import { LiveSpeakerRenameDialog } from './LiveSpeakerRenameDialog.tsx';
import { SpeakerCorrectionStatus } from './SpeakerCorrectionStatus.tsx';

interface LiveSpeakerCorrectionProviderProps {
  momentId?: number;
  runId?: string;
  /**
   * Replaces the default calls for the speaker map, in views that may not use them. Such a view must also keep the map
   * up to date.
   */
  speakerMapApi?: SpeakerMapApi;
  children: ReactNode;
}

/** The dialog that names the speaker of a line. The service can also learn the speaker's voice from a moment. */
type SpeakerDialogState = { segment: LiveTranscriptSegment; runId: string; open: boolean } & (
  | { kind: 'rename' }
  | { kind: 'learnVoice'; momentId: number }
);

function openDialogFor(
  segment: LiveTranscriptSegment,
  runId: string,
  momentId?: number,
): SpeakerDialogState {
  const speaker = { segment, runId, open: true };
  const canLearn = useSpeakerCorrectionStore.getState().capabilities?.enabled;
  return canLearn && momentId !== undefined
    ? { ...speaker, kind: 'learnVoice', momentId }
    : { ...speaker, kind: 'rename' };
}

/** Lets the user name the speakers in a live view. */
export function LiveSpeakerCorrectionProvider({
  momentId,
  runId,
  speakerMapApi,
  children,
}: LiveSpeakerCorrectionProviderProps) {
  const map = useSpeakerCorrectionStore(({ maps }) => (runId ? maps[runId] : undefined));
  const entry = useSpeakerCorrectionStore(({ entries }) =>
    Object.values(entries).findLast(({ run_id }) => run_id === runId),
  );
  const [dialog, setDialog] = useState<SpeakerDialogState>();

  useEffect(() => {
    const { activate, loadCapabilities } = useSpeakerCorrectionStore.getState();
    activate();
    if (momentId === undefined || !runId) return;
    void loadCapabilities();
    // The dialog needs the voices as soon as it opens.
    void useVoiceprintStore.getState().load();
  }, [momentId, runId]);

  useEffect(() => {
    if (!runId || speakerMapApi) return;
    useSpeakerCorrectionStore
      .getState()
      .loadMap(runId)
      .catch(() => {});
  }, [runId, speakerMapApi]);

  const speakers = useMemo(
    () => ({
      edit: runId
        ? // This chooses the kind of dialog once, because a later change would discard the typed name.
          (segment: LiveTranscriptSegment) => setDialog(openDialogFor(segment, runId, momentId))
        : undefined,
      map,
      runId: runId ?? '',
      entry,
      status: <SpeakerCorrectionStatus entry={entry} />,
    }),
    [momentId, runId, map, entry],
  );

  function renderDialog(state: SpeakerDialogState) {
    const { segment, open } = state;
    const speakerId = segment.source_speaker_id || segment.speaker_id;
    const shared = {
      segment,
      runId: state.runId,
      open,
      onClose: () => setDialog({ ...state, open: false }),
    };
    return state.kind === 'rename' ? (
      <LiveSpeakerRenameDialog
        key={`${state.runId} ${speakerId}`}
        {...shared}
        speakerMapApi={speakerMapApi}
      />
    ) : (
      <LiveSpeakerCorrectionDialog key={speakerId} {...shared} momentId={state.momentId} />
    );
  }

  return (
    <LiveSpeakerMapContext value={speakers}>
      {children}
      {dialog && dialog.runId === runId && renderDialog(dialog)}
    </LiveSpeakerMapContext>
  );
}
