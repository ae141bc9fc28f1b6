import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { hearAlone } from '#base/hearAlone.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { t } from '#i18n/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';

interface RecoveryInput {
  video: HTMLVideoElement | null;
  partNumber: number | undefined;
  buffering: boolean;
  playing: boolean;
  localSeconds: number;
  loading: boolean;
  error: string;
  /** Requests new addresses, and continues at the same position. */
  renew: (wantsPlay: boolean) => Promise<boolean>;
  fail: (message: string) => void;
  setBuffering: (buffering: boolean) => void;
  setPlaying: (playing: boolean) => void;
  /** Stores the position for the next file, and whether to play that file. */
  savePosition: (wantsPlay: boolean) => void;
  onPauseRequested: () => void;
}

/** If a video makes no progress for this time, it gets a new address. */
const stallMs = 12_000;

/** Plays a video, and requests a new address once for each part that fails. After that, the user has to retry. */
export function useVideoReplayRecovery(input: RecoveryInput) {
  const latest = useLatest(input);
  const isUnmounted = useRef(false);
  useEffect(() => {
    isUnmounted.current = false;
    return () => void (isUnmounted.current = true);
  }, []);

  const wantsPlay = useRef(false);
  const isRetrying = useRef(false);
  const hasRetried = useRef(false);
  const [playbackNotice, setNotice] = useState('');
  const [resuming, setResuming] = useState(false);
  const { video, partNumber, buffering, playing, localSeconds, loading, error } = input;
  useEffect(() => void (hasRetried.current = false), [partNumber]);

  const isStill = (element: HTMLVideoElement) =>
    !isUnmounted.current && latest.current.video === element;

  function stop(): void {
    latest.current.setBuffering(false);
    latest.current.setPlaying(false);
  }

  async function play(): Promise<void> {
    const { video: element } = latest.current;
    if (!element) return;
    wantsPlay.current = true;
    setNotice('');
    const { src } = element;
    try {
      await element.play();
    } catch (failure) {
      if (!isStill(element) || element.src !== src || isAbortError(failure)) return;
      stop();
      if ((failure as Error).name === 'NotAllowedError')
        setNotice(t('conference.replay.playbackBlocked'));
      else mediaError();
    }
  }

  function pause(): void {
    wantsPlay.current = false;
    setResuming(false);
    latest.current.onPauseRequested();
    stop();
    latest.current.video?.pause();
  }

  function mediaError(): void {
    if (isRetrying.current) return;
    const { MEDIA_ERR_ABORTED, MEDIA_ERR_DECODE, MEDIA_ERR_SRC_NOT_SUPPORTED } = MediaError;
    const code = latest.current.video?.error?.code;
    if (code === MEDIA_ERR_ABORTED) return stop();
    const isUnplayable = code === MEDIA_ERR_DECODE || code === MEDIA_ERR_SRC_NOT_SUPPORTED;
    if (isUnplayable || hasRetried.current) {
      latest.current.savePosition(wantsPlay.current);
      stop();
      latest.current.fail(t('conference.replay.videoLoadFailed'));
      return;
    }
    hasRetried.current = true;
    void retry();
  }

  /** Continues at the same position with new addresses. */
  async function retry(wantsToPlay = wantsPlay.current): Promise<void> {
    if (isRetrying.current) return;
    isRetrying.current = true;
    wantsPlay.current = wantsToPlay;
    latest.current.setBuffering(true);
    setResuming(wantsToPlay);
    setNotice('');
    const isRenewed = await latest.current.renew(wantsToPlay);
    isRetrying.current = false;
    if (isUnmounted.current) return;
    setResuming(false);
    if (!isRenewed) latest.current.setBuffering(false);
  }

  const onStall = useEffectEvent((element: HTMLVideoElement, time: number) => {
    const isWaiting = !element.paused && element.currentTime === time;
    if (document.visibilityState === 'visible' && isWaiting) mediaError();
  });
  useEffect(() => {
    if (!video || !buffering || !playing || loading || error) return undefined;
    const { currentTime } = video;
    const timer = setTimeout(() => onStall(video, currentTime), stallMs);
    return () => clearTimeout(timer);
  }, [video, buffering, playing, loading, error, localSeconds]);

  return {
    play,
    pause,
    retry,
    mediaError,
    playbackNotice,
    resuming,
    onPlay(): void {
      if (latest.current.video) hearAlone(latest.current.video);
      wantsPlay.current = true;
      latest.current.setPlaying(true);
    },
  };
}
