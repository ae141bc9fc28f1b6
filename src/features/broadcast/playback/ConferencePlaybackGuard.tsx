/*
 * Wraps live media in a container with one toolbar for pausing, muting and fullscreen. A media
 * group created once per mounted component reports its state through `setState`, and that state
 * chooses the icons, labels and hint. The context hands the group's `register` and `play` down to
 * the media elements inside, along with the muted and paused flags. Clicks go back to the group,
 * which gets `startAudio` when the sound is toggled.
 */
import './playback.css';
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import {
  MaximizeIcon,
  MinimizeIcon,
  PauseIcon,
  PlayIcon,
  Volume2Icon,
  VolumeXIcon,
} from '#ui/icons/icons.ts';
import { mediaGroup, type MediaGroupState, startState } from './mediaGroup.ts';
import { LivePlaybackContext } from './playbackControl.ts';
import { useFullscreen } from './useFullscreen.ts';

/**
 * The order of the checks decides which hint wins if several flags are set. With `blocked` and
 * `muted` both true, the viewer reads the hint about playing, not the one about the sound.
 */
function hintKey({ blocked, paused, muted }: MediaGroupState) {
  if (blocked) return 'conference.viewer.playHint';
  if (paused) return 'conference.viewer.paused';
  return muted ? 'conference.viewer.mutedHint' : 'conference.liveBadge';
}

interface ConferencePlaybackGuardProps {
  /** Whether there is a picture or sound to control. */
  active: boolean;
  /** Starts the sound of the media room. Browsers allow this only after the viewer has clicked. */
  startAudio: () => Promise<void>;
  /**
   * Rendered even while `active` is false; only the toolbar depends on that flag.
   */
  children: ReactNode;
}

/** Shows a live view with buttons that control all its pictures and sounds together. */
export function ConferencePlaybackGuard({
  active,
  startAudio,
  children,
}: ConferencePlaybackGuardProps) {
  const { t } = useTranslation();
  const container = useRef<HTMLDivElement>(null);
  const [state, setState] = useState(startState);
  // The initializer runs once per mount, so registered elements stay with the same group across
  // renders.
  const [group] = useState(() => mediaGroup(setState));
  const [isFullscreen, toggleFullscreen] = useFullscreen(container);
  const { muted, paused, blocked } = state;
  // Keeps the context value identical until `muted` or `paused` changes, so that other renders,
  // such as a fullscreen switch, don't update its consumers. `useAttachedTrack` has `play` among
  // its effect's dependencies, so passing a new function on each render would detach and attach
  // the tracks again.
  const control = useMemo(
    () => ({ muted, paused, register: group.register, play: group.play }),
    [muted, paused, group],
  );
  // Blocked playback counts as stopped, so with `paused` false and `blocked` true the button still
  // offers to resume.
  const isStopped = paused || blocked;
  return (
    <LivePlaybackContext value={control}>
      <div
        ref={container}
        className="vl-live-view"
        data-active={active || undefined}
        data-fullscreen={isFullscreen || undefined}
      >
        {children}
        {active && (
          <div className="vl-live-toolbar">
            <IconButton
              aria-label={t(isStopped ? 'conference.viewer.resume' : 'conference.viewer.pause')}
              onClick={group.togglePaused}
            >
              {isStopped ? <PlayIcon size={18} /> : <PauseIcon size={18} />}
            </IconButton>
            <IconButton
              aria-pressed={muted}
              aria-label={t(
                muted ? 'conference.media.videoReplayUnmute' : 'conference.media.videoReplayMute',
              )}
              onClick={() => void group.toggleMuted(startAudio)}
            >
              {muted ? <VolumeXIcon size={18} /> : <Volume2Icon size={18} />}
            </IconButton>
            <output className="min-w-0 flex-1 truncate text-sm">{t(hintKey(state))}</output>
            <IconButton
              aria-label={t(
                isFullscreen
                  ? 'conference.media.videoReplayExitFullscreen'
                  : 'conference.media.videoReplayFullscreen',
              )}
              onClick={() => void toggleFullscreen()}
            >
              {isFullscreen ? <MinimizeIcon size={18} /> : <MaximizeIcon size={18} />}
            </IconButton>
          </div>
        )}
      </div>
    </LivePlaybackContext>
  );
}
