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

/** Tells over the picture how the broadcast is doing, and turns its sources on and off. */
export function PublisherBar({ media, status }: { media: PublisherMedia; status: string }) {
  const { t } = useTranslation();
  const { cameraEnabled, microphoneEnabled, screenShareEnabled, controlBusy, isLive } = media;
  const sources = [
    {
      isOn: cameraEnabled,
      label: t(cameraEnabled ? 'conference.media.cameraOn' : 'conference.media.cameraOff'),
      Icon: cameraEnabled ? VideoIcon : VideoOffIcon,
      turn: media.setCameraEnabled,
    },
    {
      isOn: microphoneEnabled,
      label: t(
        microphoneEnabled ? 'conference.media.microphoneOn' : 'conference.media.microphoneOff',
      ),
      Icon: microphoneEnabled ? MicIcon : MicOffIcon,
      turn: media.setMicrophoneEnabled,
    },
    {
      isOn: screenShareEnabled,
      label: t(
        screenShareEnabled ? 'conference.media.stopScreenShare' : 'conference.media.shareScreen',
      ),
      Icon: screenShareEnabled ? MonitorOffIcon : MonitorUpIcon,
      turn: media.setScreenShareEnabled,
    },
  ].slice(0, canShareScreen() ? 3 : 2);
  return (
    <div className="vl-publisher-bar">
      {isLive &&
        sources.map(({ isOn, label, Icon, turn }, place) => (
          <IconButton
            key={place}
            aria-label={label}
            aria-pressed={isOn}
            disabled={controlBusy}
            onClick={() => void turn(!isOn)}
          >
            <Icon size={16} />
          </IconButton>
        ))}
      <output
        data-live={isLive || undefined}
        className="ml-1 min-w-0 flex-1 truncate data-live:text-right data-live:font-medium"
      >
        {status}
      </output>
    </div>
  );
}
