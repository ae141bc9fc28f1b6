import type { Ref } from 'react';
import { activeSegmentAt } from '#features/moments/playback/activeSegment.ts';
import {
  RecordingPlayer,
  type RecordingPlayerHandle,
} from '#features/moments/playback/RecordingPlayer.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { SharedRecordingStandIn } from './SharedRecordingStandIn.tsx';
import { type SharedRecordingSource, useShareRecording } from './useShareRecording.ts';

interface SharedRecordingProps extends SharedRecordingSource {
  ref: Ref<RecordingPlayerHandle>;
  /** Called with the id of the transcript segment that is being played. */
  onSegmentChange: (segmentId?: string) => void;
}

/** Loads and plays the recording of a shared moment. */
export function SharedRecording({ ref, onSegmentChange, ...source }: SharedRecordingProps) {
  const { t } = useTranslation();
  const { moment, transcript } = source.share;
  // `renew` is split off because the player needs it to replace its recording, while `LoadedView`
  // takes just the loading state.
  const { renew, ...loaded } = useShareRecording(source);
  return (
    <LoadedView
      loaded={loaded}
      variant="inline"
      message={t('share.recordingFailed')}
      placeholder={<SharedRecordingStandIn />}
    >
      {(recording) => (
        <RecordingPlayer
          ref={ref}
          momentId={moment.id}
          recording={recording}
          renewRecording={renew}
          onTimeChange={(time) =>
            onSegmentChange(activeSegmentAt(transcript?.segments ?? [], time))
          }
        />
      )}
    </LoadedView>
  );
}
