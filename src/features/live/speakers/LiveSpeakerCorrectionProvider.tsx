import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { LiveSpeakerMapContext } from '#features/summary/liveView/speakerMapContext.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import {
  type SpeakerMapApi,
  useSpeakerCorrectionStore,
} from '#features/speakers/speakerCorrectionStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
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

/** The line whose speaker the user wants to name. */
interface EditedSpeaker {
  segment: LiveTranscriptSegment;
  runId: string;
  /** Set if the service can also learn the speaker's voice. */
  momentId?: number;
  open: boolean;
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
  const [edited, setEdited] = useState<EditedSpeaker>();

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
        ? (segment: LiveTranscriptSegment) => {
            // Decide now which dialog to open, because a later change would discard the typed name.
            const canLearn = useSpeakerCorrectionStore.getState().capabilities?.enabled;
            const learnsFrom = canLearn ? momentId : undefined;
            setEdited({ segment, runId, momentId: learnsFrom, open: true });
          }
        : undefined,
      map,
      runId: runId ?? '',
      entry,
      status: <SpeakerCorrectionStatus entry={entry} />,
    }),
    [momentId, runId, map, entry],
  );

  function dialog({ momentId: learnsFrom, ...speaker }: EditedSpeaker) {
    const { segment, runId: run } = speaker;
    const speakerId = segment.source_speaker_id || segment.speaker_id;
    const shared = { ...speaker, onClose: () => setEdited({ ...edited!, open: false }) };
    return learnsFrom === undefined ? (
      <LiveSpeakerRenameDialog
        key={`${run} ${speakerId}`}
        {...shared}
        speakerMapApi={speakerMapApi}
      />
    ) : (
      <LiveSpeakerCorrectionDialog key={speakerId} {...shared} momentId={learnsFrom} />
    );
  }

  return (
    <LiveSpeakerMapContext value={speakers}>
      {children}
      {edited && edited.runId === runId && dialog(edited)}
    </LiveSpeakerMapContext>
  );
}
