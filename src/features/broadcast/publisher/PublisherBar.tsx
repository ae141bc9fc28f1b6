/*
 * Lays the controls of a broadcast over its picture. The two halves depend on different things:
 * camera and screen need a live connection, whereas the microphone belongs to the recording and is
 * read from the recorder store. The microphone can therefore be switched before the broadcast
 * starts or after it has ended, as long as the recording goes on.
 */
import { useShallow } from 'zustand/react/shallow';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isSilent } from '#features/recorderState/recordingStatus.ts';
import { canTurnMicrophone, turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import {
  MicIcon,
  MicOffIcon,
  MonitorOffIcon,
  MonitorUpIcon,
  VideoIcon,
  VideoOffIcon,
} from '#ui/icons/icons.ts';
import { canShareScreen } from '../openScreen.ts';
import type { PublisherMedia } from './usePublisherMedia.ts';

/**
 * Turns the microphone of the recording on and off. The button also shows when the system or a headset has muted the
 * microphone.
 */
function MicrophoneButton() {
  const { t } = useTranslation();
  // The selector builds a new object on each call. `useShallow` compares its two fields, so other
  // changes in the recorder don't render the button again.
  const { isOff, isHeard } = useRecorderStore(
    useShallow((recorder) => ({ isOff: recorder.isMicrophoneOff, isHeard: !isSilent(recorder) })),
  );
  // Used only while nothing is heard. If `isOff` is false at that point, something other than this
  // switch has muted the microphone, and the label says so. A click then still asks for it to be
  // turned on.
  const muted = isOff ? 'conference.media.microphoneOff' : 'microphone.muted';
  return (
    <IconButton
      aria-label={t(isHeard ? 'conference.media.microphoneOn' : muted)}
      aria-pressed={isHeard}
      onClick={() => turnMicrophone(!isHeard)}
    >
      {isHeard ? <MicIcon size={16} /> : <MicOffIcon size={16} />}
    </IconButton>
  );
}

/** Shows the status of the broadcast over its picture, with buttons for camera, screen and microphone. */
export function PublisherBar({ media, status }: { media: PublisherMedia; status?: string }) {
  const { t } = useTranslation();
  // `canTurnMicrophone` reads the current take, not the store, so its answer is renewed only when
  // the bar renders.
  const hasMicrophone = useRecorderStore(isRecording) && canTurnMicrophone();
  // With `waiting` holding just `camera`, a camera that is off can't be clicked, but the screen
  // button still works. While reconnecting, both are blocked unless their source is already on.
  const { cameraEnabled, screenShareEnabled, waiting, isLive } = media;
  /** Whether a source can't be turned on at the moment. Turning a source off is always possible. */
  const isOpening = (source: 'camera' | 'screen') =>
    waiting.includes(source) || media.status === 'reconnecting';
  // This return has to stay below the hooks, which React must call in the same order at every
  // render.
  if (!status && !hasMicrophone) return null;
  return (
    <div className="vl-publisher-bar">
      {isLive && (
        <IconButton
          aria-label={t(cameraEnabled ? 'conference.media.cameraOn' : 'conference.media.cameraOff')}
          aria-pressed={cameraEnabled}
          disabled={!cameraEnabled && isOpening('camera')}
          onClick={() => void media.setCameraEnabled(!cameraEnabled)}
        >
          {cameraEnabled ? <VideoIcon size={16} /> : <VideoOffIcon size={16} />}
        </IconButton>
      )}
      {hasMicrophone && <MicrophoneButton />}
      {isLive && canShareScreen() && (
        <IconButton
          aria-label={t(
            screenShareEnabled
              ? 'conference.media.stopScreenShare'
              : 'conference.media.shareScreen',
          )}
          aria-pressed={screenShareEnabled}
          disabled={!screenShareEnabled && isOpening('screen')}
          onClick={() => void media.setScreenShareEnabled(!screenShareEnabled)}
        >
          {screenShareEnabled ? <MonitorOffIcon size={16} /> : <MonitorUpIcon size={16} />}
        </IconButton>
      )}
      <output
        data-live={isLive || undefined}
        className="ml-1 min-w-0 flex-1 truncate data-live:text-right data-live:font-medium"
      >
        {status}
      </output>
    </div>
  );
}
