import type { Ref } from 'react';
import {
  RecordingPlayer,
  type RecordingPlayerHandle,
} from '#features/moments/playback/RecordingPlayer.tsx';
import type { SharedMoment } from '#records/shares/shareMappers.ts';
import { useTranslation } from '#texts/texts.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { SharedRecordingStandIn } from './SharedRecordingStandIn.tsx';
import { useShareRecording } from './useShareRecording.ts';

interface SharedRecordingProps {
  ref: Ref<RecordingPlayerHandle>;
  token: string;
  moment: SharedMoment;
}

/** Plays the recording of a shared moment. */
export function SharedRecording({ ref, token, moment }: SharedRecordingProps) {
  const { t } = useTranslation();
  const { renew, ...loaded } = useShareRecording(token, moment.title);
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
        />
      )}
    </LoadedView>
  );
}
